/*
 * Runs a dice voyage over islands and the resting places between them. SetOut stores a seed and
 * resets the avatar's position; Throw then gives steps, Move spends them, and a fight is due
 * wherever the point reached is not cleared. Prepare checks the team and builds the battle, the
 * fight runs on copied values, and End stores wounds, progress and rewards. Describe rebuilds the
 * opponents of a point from the seed whenever they are needed, so its random draws must keep their
 * order.
 */
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using EResult = Shared.Net.Packets.GCEnterYuanZhengLevelResult.EResult;

namespace Server.Commands;

/// <summary>
/// A voyage from island to island by dice, with heroes who keep their wounds. Its opponents follow from a seed, so that only
/// the player's own doings are stored; it may last for days.
/// </summary>
static class ExpeditionCommands
{
    /// <summary>
    /// Islands are numbered from 0, where the voyage begins, to Islands - 1, whose clearing
    /// completes it.
    /// </summary>
    const int Islands = InitValueDefs.YuanZhengInfoCount;

    /// <summary>
    /// Multiplied by the difficulty, so the three difficulties bring 2, 4 and 6.
    /// </summary>
    const int CoinsForWin = 2;
    const int PassPoints = 10;

    // Every second resting place is guarded.
    const int Guarded = 2;

    // How strong opponents are against the player in percent, on the first and on the last island.
    static readonly (int First, int Last)[] Strengths = [(30, 50), (40, 65), (50, 85)];

    /// <summary>Counts only for the voyage and the point that it was begun for.</summary>
    sealed record Fight(long Voyage, int Point, GCPVPBattleResult Result);

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGRequestYuanZhengInfoRequest, GCRequestYuanZhengInfoResult>((player, request, answer) => RequestYuanZhengInfo(world, player, request, answer));
        // A dice id of 0 tells that no throw was made.
        on.On<CGYuanzhengDiceRequest, GCYuanzhengDiceResult>((player, _, answer) => answer.dice = Throw(world, player)?.ID ?? 0);
        on.On<CGRefreshYuanzhengDiceCountRequest, GCRefreshYuanzhengDiceCountResult>((player, _, _) => RefreshYuanzhengDiceCount(world, player));
        on.On<CGYuanzhengMoveRequest, GCYuanzhengMoveResult>((player, request, answer) => YuanzhengMove(world, player, request, answer));
        on.On<CGEnterYuanZhengLevelRequest, GCEnterYuanZhengLevelResult, Fight>(
            (player, request, answer) =>
            {
                answer.eResult = Prepare(world, player, request, out var battle);
                if (answer.eResult != EResult.Success)
                    return null;
                // Everything the fight needs is taken out here: the returned function touches
                // neither the player nor the world, just these locals and the battle that Prepare
                // built.
                var (tables, seed) = (world.Rules.Tables, world.Random.NextInt64());
                var (voyage, point) = (player.Voyages[0]!.seed, player.Avatar.YuanzhengCurPoint);
                return () => new(voyage, point, Fights.Run(tables, battle!, seed));
            },
            (player, _, answer, fight) =>
            {
                // Meanwhile another voyage may have begun.
                if (player.Voyages[0]?.seed != fight.Voyage || player.Avatar.YuanzhengCurPoint != fight.Point || IsCleared(player, fight.Point))
                {
                    // The result is dropped as a whole, so neither wounds nor rewards reach a
                    // voyage or point that the fight was not for.
                    answer.eResult = EResult.Finished;
                    return;
                }

                answer.result = fight.Result;
                answer.lRewards = End(player, fight.Result);
            });
        on.On<CGReceiveYuanZhengRewardRequest, GCReceiveYuanZhengRewardResult>(ReceiveYuanZhengReward);
    }

    static void RequestYuanZhengInfo(GameWorld world, Player player, CGRequestYuanZhengInfoRequest request, GCRequestYuanZhengInfoResult answer)
    {
        answer.avatarID = player.Id;
        // SetOut replaces the voyage under way, so without the flag the present one is merely
        // described.
        if (request.bForceRefresh)
            answer.eResult = SetOut(world, player, request.difficulty);
        if (answer.eResult != GCRequestYuanZhengInfoResult.EResult.Success || player.Voyages[0] is not { } voyage)
            return;
        answer.lYuanZhengs = [.. Enumerable.Range(0, Islands).Select(island => Describe(world, player, voyage, island))];
        answer.heroLastHps = [.. player.Avatar.dYuanZhengHeroLastHps.Select(hero => new IntIntPair { Left = hero.Key, Right = hero.Value })];
        // The list above holds islands only. Somebody waiting at a resting place would be missing
        // from it, so that opponent is pushed separately.
        if (!ExpeditionRoads.IsIsland(player.Avatar.YuanzhengCurPoint) && !IsCleared(player, player.Avatar.YuanzhengCurPoint))
            world.FindOnline(player.Id)?.Push(Describe(world, player, voyage, player.Avatar.YuanzhengCurPoint));
    }

    static void RefreshYuanzhengDiceCount(GameWorld world, Player player)
    {
        // The count is that of throws already made. At 0 no ticket is taken, and if fewer throws
        // were made than a ticket gives back, the count ends at 0.
        if (player.Avatar.YuanzhengDiceCount > 0 && player.Pay(world.Rules.Items.GetRefreshTicketID(), 1))
            player.Avatar.YuanzhengDiceCount = Math.Max(player.Avatar.YuanzhengDiceCount - InitValueDefs.RefreshYuanzhengDiceCount, 0);
    }

    static void YuanzhengMove(GameWorld world, Player player, CGYuanzhengMoveRequest request, GCYuanzhengMoveResult answer)
    {
        // Nobody throws the dice when the way is found by itself, so no wheel shows the presents.
        while (request.bAuto && player.Avatar.YuanzhengLastStep < 1 && Throw(world, player) is { } thrown)
            if (player.Avatar.YuanzhengLastStep < 1)
                foreach (var present in thrown.reward)
                    player.Announce(present.field1, present.field2);

        // Taken before Move, which lowers the stored steps by those walked; the client is told the
        // full throw.
        var dice = player.Avatar.YuanzhengLastStep;
        var steps = Move(world, player, request.nextRoot);
        answer.data = new() { curPoint = player.Avatar.YuanzhengCurPoint, nextRoot = player.Avatar.YuanzhengNextRoot, dice = dice, moveCount = steps };
    }

    static void ReceiveYuanZhengReward(Player player, CGReceiveYuanZhengRewardRequest request, GCReceiveYuanZhengRewardResult answer)
    {
        var island = answer.YuanZhengSlot = request.YuanZhengSlot;
        // Island 0 has no reward. The others give theirs once, after being cleared, and opened
        // remembers which have been received.
        if (player.Voyages[0] is not { } voyage || island is < 1 or >= Islands || !IsCleared(player, island) || voyage.opened.Contains(island) || Row(player, island) is not { } row)
            return;
        // Marked and stored before the reward is granted, so that a repeated request stops at the
        // check above.
        voyage.opened.Add(island);
        player.Voyages.Put(voyage);
        answer.lRewards = Rewards.List(row.drops);
        player.Grant(answer.lRewards);
    }

    /// <summary>Begins a new voyage, for some of the day's points.</summary>
    static GCRequestYuanZhengInfoResult.EResult SetOut(GameWorld world, Player player, int difficulty)
    {
        var avatar = player.Avatar;
        var (points, bracket) = Openings.ExpeditionTerms(player.Tables, (ExpeditionDifficulty)difficulty);
        // Strengths has one entry for each difficulty, so 1 to 3 are valid. Too few points, no
        // wharf and closed hours share the same result.
        if (difficulty < 1 || difficulty > Strengths.Length || avatar.LastYuanZhengPoints < points
            || !avatar.IsBuilt(BuildingType.Wharf) || !Openings.Expeditions(player.Tables).IsOpen(world.Rules.Clock.Now))
            return GCRequestYuanZhengInfoResult.EResult.NotEnoughCount;
        if (avatar.Bracket < bracket)
            return GCRequestYuanZhengInfoResult.EResult.LowBracket;
        avatar.YuanZhengPoints += points;
        // The averages of the highest heroes are fixed for the whole voyage, so opponents do not
        // grow when the player does. Fractions are cut off: levels 50, 50 and 49 give 49.
        var best = player.Heroes.Values.OrderByDescending(hero => hero.Level).Take(InitValueDefs.TeamHeroCount).ToList();
        player.Voyages.Put(new()
        {
            seed = world.Random.NextInt64(),
            level = (int)best.Average(hero => hero.Level),
            star = (int)best.Average(hero => hero.Star),
            quality = (int)best.Average(hero => hero.HeroQuality),
        });
        (avatar.YuanZhengDifficulty, avatar.YuanzhengCurPoint, avatar.YuanzhengLastRoot, avatar.YuanzhengNextRoot, avatar.YuanzhengLastStep) = (difficulty, 0, 0, 0, 0);
        avatar.SetParamValue(ParamNameDefs.YuanzhengPaths, ExpeditionRoads.All, false);
        // Point 0 counts as cleared from the start. Without it Throw and Move would both refuse,
        // and the voyage could not leave its first island.
        avatar.SetParamValue(ParamNameDefs.YuanzhengClearedEnemies, "0", false);
        // Wounds belong to one voyage; the next begins without them.
        avatar.ClearTraingingHeroLastHp();
        return GCRequestYuanZhengInfoResult.EResult.Success;
    }

    /// <summary>Whoever stands free, without steps to go, may throw. A face with a present brings that, the others bring steps.</summary>
    static ZOR_Data_YuanZhengDice? Throw(GameWorld world, Player player)
    {
        var avatar = player.Avatar;
        var faces = player.Tables.YuanZhengDice.Where(face => face.Difficulty == avatar.YuanZhengDifficulty).ToList();
        // Throwing needs a voyage, no steps left over, a cleared point and a last island still to
        // be won. Limit stands last, so it is reached only when a throw is otherwise allowed.
        if (player.Voyages[0] is null || faces.Count == 0 || avatar.YuanzhengLastStep > 0 || !IsCleared(player, avatar.YuanzhengCurPoint) || IsCleared(player, Islands - 1)
            || !player.Limit(ParamNameDefs.YuanzhengDiceCount, avatar.vipData.yuanzhengMoveCount))
            return null;
        // Picks a face by weight: with weights 5, 3 and 2, a draw of 6 falls to 1 after the first
        // face and to -2 after the second, which is taken.
        var draw = world.Random.Next(faces.Sum(face => face.Weight));
        var thrown = faces.First(face => (draw -= face.Weight) < 0);
        // A present leaves the steps at 0, so the player may throw again at once.
        if (TABLE.IsInvalid(thrown.move) || thrown.move < 1)
            player.Grant(thrown.reward);
        else
            avatar.YuanzhengLastStep = thrown.move;
        return thrown;
    }

    /// <summary>Walks as far as the steps lead, but not past an island or somebody who has not been beaten.</summary>
    /// <param name="next">The island ahead; -1 goes on along the road, or along the straight way.</param>
    static int Move(GameWorld world, Player player, int next)
    {
        var avatar = player.Avatar;
        var (point, steps) = (avatar.YuanzhengCurPoint, avatar.YuanzhengLastStep);
        if (player.Voyages[0] is not { } voyage || steps < 1 || !IsCleared(player, point))
            return 0;
        // A road is chosen on islands alone. Between them the two ends stored earlier still apply,
        // and the requested island is ignored.
        if (ExpeditionRoads.IsIsland(point))
        {
            var path = avatar.lYuanzhengPath;
            // On the planned path this takes the island after the present one, or 0 when the path
            // ends here. Off the path it looks for the last island of the path that has a road to
            // this point.
            if (next < 0)
                next = path.IndexOf(point) is >= 0 and var at ? path.ElementAtOrDefault(at + 1) : path.LastOrDefault(island => avatar.dYuanzhengPaths[island].Contains(point));
            // Whether requested or worked out, the next island must be joined to this one by a
            // road; otherwise nothing has changed yet and no step is spent.
            if (avatar.dYuanzhengPaths.GetValueOrDefault(point)?.Contains(next) != true)
                return 0;
            (avatar.YuanzhengLastRoot, avatar.YuanzhengNextRoot) = (point, next);
        }

        // Steps not walked are kept: 6 thrown and 4 walked leave 2, which bar a new throw and are
        // used once the point is cleared.
        var (end, walked) = ExpeditionRoads.Walk(point, avatar.YuanzhengLastRoot, avatar.YuanzhengNextRoot, steps);
        (avatar.YuanzhengCurPoint, avatar.YuanzhengLastStep) = (end, steps - walked);
        if (ExpeditionRoads.IsIsland(end) || IsCleared(player, end))
            return walked;
        // The point is part of the seed, so a place gives the same outcome whenever it is asked.
        // Of the two values, 0 means nobody is there and clears it at once, 1 means a fight.
        if (new SeededRandom(voyage.seed + end).Next(Guarded) == 0)
            Clear(player, end);
        else
            world.FindOnline(player.Id)?.Push(Describe(world, player, voyage, end));
        return walked;
    }

    static EResult Prepare(GameWorld world, Player player, CGEnterYuanZhengLevelRequest request, out CGPVPBattleRequest? battle)
    {
        battle = null;
        var avatar = player.Avatar;
        var point = avatar.YuanzhengCurPoint;
        // Covers both having no voyage and having nobody left to beat at this point.
        if (player.Voyages[0] is not { } voyage || IsCleared(player, point))
            return EResult.Finished;
        var wounds = avatar.dYuanZhengHeroLastHps;
        // An unowned hero has no level, and comparing null gives false, so such heroes drop out
        // together with those of too low a level.
        var heroes = HeroCommands.Team(request.lHeroes, hero => player.Heroes.GetValueOrDefault(hero)?.Level >= Openings.ExpeditionHeroLevel);
        if (heroes.Count == 0)
            return EResult.EmptyQueue;
        // Heroes without an entry count as unhurt through the default of 1; an entry below 1 means
        // fallen, and one such hero refuses the whole team.
        if (heroes.Exists(hero => wounds.GetValueOrDefault(hero.Id, 1) < 1))
            return EResult.HeroLowHp;

        var opponent = Describe(world, player, voyage, point);
        var row = Row(player, point);
        // These are the start skills on offer. The two that the player asks for are intersected
        // with them below, so a skill that is not offered is left out. Without a row nothing is
        // offered.
        int[] songs = row is null ? [] : [row.SkillBaseGroupA1, row.SkillBaseGroupA2], mischief = row is null ? [] : [row.SkillBaseGroupB1, row.SkillBaseGroupB2];

        // The autopilot plays what was chosen for it on every island that allows any.
        if (request.bAuto && row is not null && !mischief.Any(TABLE.IsInvalid))
            mischief = [.. player.Tables.YuanZhengRewards.Where(other => other.Difficulty == row.Difficulty).SelectMany(static other => new[] { other.SkillBaseGroupB1, other.SkillBaseGroupB2 })];
        // A skill the player does not know becomes 0 instead of refusing the fight.
        var captainSkill = player.Knows(request.SuperSkillID) ? request.SuperSkillID : 0;
        battle = new()
        {
            sceneID = player.Tables.PlaceOnWay(point),
            timeLimit = InitValueDefs.PVPRoundSeconds,
            timeScale = 0.1f,
            avatarIDA = player.Id,
            avatarIDB = opponent.avatarid,
            levelA = avatar.Level,
            levelB = opponent.level,
            teamAHeroList = [.. heroes.Select(hero =>
            {
                var info = player.DescribeForBattle(player.Heroes[hero.Id], hero.Slot);
                // Wounded heroes go in with what they had left, and those without an entry with
                // -1. A 0 cannot occur here, since the fallen were turned away above.
                info.lastHp = wounds.GetValueOrDefault(hero.Id, -1);
                return info;
            })],
            teamBHeroList = opponent.lHeroes.FindAll(hero => hero.lastHp != 0),
            teamAHeroSkillQueues = HeroCommands.SkillQueue(player, request.HeroesSkillsQueue, heroes, captainSkill),
            enableTeamASkillQueue = request.IsHeroesSkillsQueueEnabled,
            superSkillA = captainSkill,
            superSkillALevel = player.UltimateSkills[captainSkill]?.skillLevel ?? 1,
            teamAStartSkills = [.. songs.Intersect([request.startSkillA]).Concat(mischief.Intersect([request.startSkillB])).Where(static skill => skill > 0)],
        };
        // Happens before the fight is run, so the choice of team is remembered even if the result
        // is later dropped.
        Keep(avatar, battle, request.bAuto);
        return EResult.Success;
    }

    /// <summary>The same team is offered for the next fight. Who has fallen keeps the place for the next voyage.</summary>
    static void Keep(AAvatarCommon avatar, CGPVPBattleRequest battle, bool isAutomatic)
    {
        const int queue = InitValueDefs.YuanZhengHeroQueueType;
        var wounds = avatar.dYuanZhengHeroLastHps;
        // A seat that was filled stores its new hero. An empty seat is set to 0 if its former hero
        // is still standing or has moved to another seat. If that hero has fallen and is not in
        // the team, the seat stays reserved.
        foreach (var (slot, before) in avatar.OnGetHeroQueue(queue).Index())
            if (battle.teamAHeroList.Find(hero => hero.loc == slot)?.contentID is { } hero)
                avatar.OnSetHeroContentIDFromSlot(slot, hero, queue);
            else if (wounds.GetValueOrDefault(before, 1) > 0 || battle.teamAHeroList.Exists(other => other.contentID == before))
                avatar.OnSetHeroContentIDFromSlot(slot, 0, queue);
        avatar.SetSuperSkillID(queue, battle.superSkillA);

        // The autopilot does without the plan once somebody has fallen, but the next voyage begins with it again.
        if (!isAutomatic || !avatar.OnGetHeroQueue(queue).Exists(hero => wounds.GetValueOrDefault(hero, 1) < 1))
            avatar.SetHeroesSkillsQueue(queue, AAvatarCommon.HeroSkillQueueToString(battle.teamAHeroSkillQueues));
    }

    /// <summary>Both sides keep their wounds; whoever has won may go on.</summary>
    static List<ItemInfo> End(Player player, GCPVPBattleResult result)
    {
        // Relies on the caller having just checked that the voyage and the point are still those
        // of the fight.
        var (avatar, voyage) = (player.Avatar, player.Voyages[0]!);
        avatar.SetYuanZhengHeroLastHp(result.finalTeamA.Select(hero => KeyValuePair.Create(hero.contentID, hero.lastHp)));
        var point = avatar.YuanzhengCurPoint;
        // After a loss the remaining health of the enemies is stored for this point. Enemies who
        // fell earlier were left out of the battle and are missing from its result, so their
        // entries are carried over; otherwise Describe would bring them back at full health.
        // Entries from another point are discarded.
        if (result.winSide != (int)BATTLE_SIDE.A)
        {
            // Who fell earlier did not fight again.
            var before = voyage.point == point ? voyage.wounds.FindAll(hero => hero.Right < 1) : [];
            (voyage.point, voyage.wounds) = (point, [.. before, .. result.finalTeamB.Select(hero => new IntIntPair { Left = hero.contentID, Right = hero.lastHp })]);
            player.Voyages.Put(voyage);
            return [];
        }

        Clear(player, point);
        // Winning on the last island completes the voyage; Throw refuses from then on.
        if (point == Islands - 1)
            avatar.YuanZhengTotalCompleteCount++;
        List<ItemInfo> rewards = [new() { contentID = InitValueDefs.ID_UltimateSkillItem, num = CoinsForWin * avatar.YuanZhengDifficulty }];
        player.Grant(rewards);
        player.AddPassPoints(InitValueDefs.ID_DoubleTaskScore4, PassPoints);
        return rewards;
    }

    static bool IsCleared(Player player, int point) => player.Avatar.lYuanzhengClearedEnemies.Contains(point);

    /// <summary>
    /// Appends without looking for duplicates; Move and the handler of fights both make sure
    /// beforehand that the point is not yet cleared.
    /// </summary>
    static void Clear(Player player, int point) =>
        player.Avatar.SetParamValue(ParamNameDefs.YuanzhengClearedEnemies, PackedText.Join([.. player.Avatar.lYuanzhengClearedEnemies, point]), false);

    /// <summary>
    /// The table counts slots from 1, so island 0 is found under Slot 1.
    /// </summary>
    static ZOR_Data_YuanZhengRewards? Row(Player player, int island) =>
        player.Tables.YuanZhengRewards.FirstOrDefault(row => row.Difficulty == player.Avatar.YuanZhengDifficulty && row.Slot == island + 1);

    /// <summary>Who waits at a point, with the wounds of earlier fights. Nobody is at home where the voyage begins.</summary>
    static YuanZhengInfo Describe(GameWorld world, Player player, Voyage voyage, int point)
    {
        // Subtracting the point gives every place its own sequence, apart from the one that Move
        // uses to decide whether it is guarded. The neighbour is drawn first and the heroes are
        // shuffled after that; another draw in between would change the opponents of voyages under
        // way.
        var random = new SeededRandom(voyage.seed - point);
        var isIsland = ExpeditionRoads.IsIsland(point);
        var neighbours = Neighbours.Ids(world).ToList();
        // Without any neighbours the player's own name and picture are shown.
        var neighbour = world.Find(neighbours.Count > 0 ? neighbours[random.Next(neighbours.Count)] : player.Id);
        var info = new YuanZhengInfo
        {
            slot = isIsland ? point : -1,
            name = neighbour.Avatar.AvatarName,
            guildName = neighbour.Avatar.CurGuildName,
            level = Math.Max(voyage.level, 1),
            headImage = neighbour.Avatar.HeadImage,
            headImageBorder = neighbour.Avatar.HeadImageBorder,
            avatarid = neighbour.Id,
            bAI = true,
            bracket = (int)neighbour.Avatar.Bracket,
            ReceivedRewards = voyage.opened.Contains(point),
        };
        if (point == 0)
            return info;

        // Resting places are as hard as the island that was left.
        var (first, last) = Strengths[Math.Clamp(player.Avatar.YuanZhengDifficulty, 1, Strengths.Length) - 1];
        // Rises evenly from the first to the last island: for difficulty 1 from 30 to 50 percent,
        // so 40 halfway. Division cuts off fractions.
        var strength = first + (last - first) * (isIsland ? point : player.Avatar.YuanzhengLastRoot) / (Islands - 1);
        var units = new BattleUnits(player.Tables);
        var heroes = player.Tables.HeroBase.Where(hero => hero.Enable == 1).ToArray();
        random.Shuffle(heroes);
        var isCleared = IsCleared(player, point);
        // Seats are numbered separately for front and back. StationType 1 gives at most two
        // heroes, on seats 0 and 1, so the front does not run into the back, which starts at 3.
        var (front, back) = (0, 3);
        foreach (var hero in heroes.GroupBy(hero => hero.StationType).SelectMany(row => row.Take(row.Key == 1 ? 2 : 3)))
        {
            var enemy = units.Hero(hero.Id, hero.StationType == 1 ? front++ : back++, Share(voyage.level), Share(voyage.star), Share(voyage.quality));
            // Set before the line below, which falls back on it for full health.
            enemy.maxHp = (int)BattleUnits.ValueOf(enemy, HeroAttr.MaxHp);
            // Cleared points show everybody fallen. Otherwise a wound counts if it was stored for
            // this very point, and whoever has none stands at full health.
            enemy.lastHp = isCleared ? 0 : voyage.point == point && voyage.wounds.Find(wound => wound.Left == hero.Id) is { } wound ? wound.Right : enemy.maxHp;
            info.lHeroes.Add(enemy);
        }

        // The last blows of a fight can fell both sides. The defence has held then, so somebody is left to be fought.
        if (!isCleared && info.lHeroes.TrueForAll(static enemy => enemy.lastHp < 1))
            info.lHeroes[0].lastHp = 1;
        return info;

        // Takes the percentage but not less than 1: at 30 percent, level 60 becomes 18, while 2
        // stars would come to 0 and are raised to 1.
        int Share(int own) => Math.Max(own * strength / 100, 1);
    }
}
