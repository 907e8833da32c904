/*
 * Answers the requests about exploring: opening a cell by a fight, sending heroes to gather in it,
 * unloading and leaving, and challenging holders of a contested cell. What a player has in a cell
 * stands in player.Explored, while the order of holders stands in world.Ladder, so the rank in a
 * record is a copy that can lag behind. Harvest pays by that copy, so it must run before a new
 * rank is written. A challenge goes through Check, then a fight computed apart from the player's
 * state, then Check again, and only then does End change places, pay and write logs.
 */
using System.Globalization;
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using EResult = Shared.Net.Packets.GCExploreSetHeroesResult.EResult;

namespace Server.Commands;

/// <summary>
/// A grid of cells that are uncovered by fights. Heroes gather in those that hold something: in peace, or among fifteen
/// holders, of whom the better placed get more and can be challenged.
/// </summary>
static class ExploreCommands
{
    /// <summary>
    /// Values of the type in requests and records. Requests treat whatever is not Peaceful as
    /// contested, but records are stored with one of these two.
    /// </summary>
    const int Peaceful = 0, Contested = 1;
    /// <summary>
    /// The limit handed to ExploreLogs.Put for each player's own list of fights.
    /// </summary>
    const int LogsKept = 15;

    /// <summary>The line-ups of contested cells, so there can be three of them. Whoever gathers there fights there, and nobody else.</summary>
    public static readonly int[] Queues = [InitValueDefs.ExplorerPVPHeroQueueType1, InitValueDefs.ExplorerPVPHeroQueueType2, InitValueDefs.ExplorerPVPHeroQueueType3];

    /// <summary>
    /// What a challenge carries from its computation to End. Seed and Battle are also kept in the
    /// logs, because running them again replays the fight.
    /// </summary>
    sealed record Fight(long Seed, CGPVPBattleRequest Battle, GCPVPBattleResult Result);

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGExploreClickRequest, GCExploreClickResult>((player, request, answer) => ExploreClick(world, player, request, answer));
        on.On<CGExploreEnterBattleRequest, GCExploreEnterBattleResult>((player, request, answer) => ExploreEnterBattle(world, player, request, answer));
        on.On<CGExploreEndBattleRequest, GCExploreEndBattleResult>((player, request, answer) => ExploreEndBattle(world, player, request, answer));
        on.On<CGExploreSetHeroesRequest, GCExploreSetHeroesResult, Fight>(
            (player, request, answer) =>
            {
                // Only a contested request that names a place is a challenge. With targetRank 0 it
                // goes to Settle, which asks for no fight. Check relies on this test, since it
                // reads the holder at targetRank - 1.
                if (request.type != Peaceful && request.targetRank > 0)
                    return Challenge(world, player, request, answer);
                answer.eResult = Settle(world, player, request);
                answer.info = player.Explored[request.exploreID] ?? new() { dataID = request.exploreID };
                // Null means that there is nothing to compute, and the answer is already complete.
                return null;
            },
            (player, request, answer, fight) =>
            {
                // Meanwhile somebody else may have taken the place.
                answer.eResult = Check(world, player, request, out var other);
                // The place is still valid but has another holder than the one who was fought, so
                // the result is dropped. End is not called then, so neither the daily count nor
                // the logs change.
                if (answer.eResult == EResult.Success && other!.Id != fight.Battle.avatarIDB)
                    answer.eResult = EResult.InvalidTargetRank;
                if (answer.eResult == EResult.Success)
                    End(world, player, other!, request, fight);
                answer.info = player.Explored[request.exploreID] ?? new() { dataID = request.exploreID };
            });
        on.On<CGExploreGatherResourceRequest, GCExploreGatherResourceResult>((player, request, answer) => ExploreGatherResource(world, player, request, answer));
        on.On<CGAbondonGatherRequest, GCAbondonGatherResult>((player, request, answer) => AbondonGather(world, player, request, answer));
        on.On<CGBuyExplorePointRequest, GCBuyExplorePointResult>((player, _, answer) => BuyExplorePoint(world, player, answer));
        on.On<CGGetExploreRanksRequest, GCGetExploreRanksResult>((player, request, answer) => GetExploreRanks(world, player, request, answer));
        on.On<CGExplorePvpLogsRequest, GCExplorePvpLogsResult>((player, _, answer) =>
        {
            answer.lLogs = [.. player.ExploreLogs.All.Select(log => log.log!)];
            ArenaFights.Renew(world, answer.lLogs.SelectMany(static log => new[] { log.attacker, log.target }));
        });
        on.On<CGGetExplorePvpDetailRequest, GCGetExplorePvpDetailResult, GCPVPBattleResult>(
            (player, request, _) =>
            {
                var tables = world.Rules.Tables;
                // A replay is computed anew from the stored line-ups and seed. An unknown log, or
                // one without a battle, gives null and so no replay.
                return Find(player, request.logID) is { battle: { } battle, seed: var seed } ? () => Fights.Run(tables, battle, seed) : null;
            },
            (player, request, answer, result) =>
            {
                // Looked up again because the answer is built apart from the computation. If the
                // log is gone by now, cell and rank are told as 0.
                var log = Find(player, request.logID)?.log;
                answer.result = new() { pvpResult = result, exploreID = log?.exploreID ?? 0, rank = log?.rank ?? 0, avatarID = player.Id, udid = request.logID };
            },
            isReplay: true);
    }

    static void ExploreClick(GameWorld world, Player player, CGExploreClickRequest request, GCExploreClickResult answer)
    {
        // Somebody ahead may have left. What was gathered at the old place is paid before the new one counts.
        if (player.Explored[request.exploreID] is { type: Contested } record && world.Ladder.Cell(record.dataID).RankOf(player.Id) is var rank && rank != record.rank)
        {
            /// <summary>
            /// Must come before the new rank is stored, because Harvest takes the share from the
            /// rank in the record. Somebody who moved from place 5 to 4 is paid for place 5 up to
            /// now.
            /// </summary>
            foreach (var item in Gather(world, player, record.dataID))
                player.Announce(item.contentID, item.num);
            /// <summary>
            /// Harvest leaves the rank alone when less than one unit was found, so it is set here
            /// in either case.
            /// </summary>
            record.rank = rank;
            player.Explored.Put(record);
        }

        answer.info = player.Explored[request.exploreID] ?? new() { dataID = request.exploreID };
        if (!world.Rules.Tables.ExploreData.Contains(request.exploreID))
            answer.eResult = GCExploreClickResult.EResult.Failed;
    }

    static void ExploreEnterBattle(GameWorld world, Player player, CGExploreEnterBattleRequest request, GCExploreEnterBattleResult answer)
    {
        (answer.lHeroes, answer.exploreID) = (request.lHeroes, request.exploreID);
        var cell = world.Rules.Tables.ExploreData.GetElement(request.exploreID);
        // The cases are tried in order, and Pay stands last because it takes something: a cell
        // that is locked or has no enemies costs no point. When IsOwed holds, Pay is not called at
        // all.
        answer.eResult = cell is null || !player.Avatar.IsBuilt(BuildingType.Airport) || !player.Avatar.CanExplore(cell) ? GCExploreEnterBattleResult.EResult.CannotEnter
            : cell.SceneOneBoosIds.Length + cell.SceneOneEnemyIds.Length == 0 ? GCExploreEnterBattleResult.EResult.NoEnemy
            : !player.IsOwed(BattleMode.Explore) && !player.Pay(InitValueDefs.ID_ExplorePoint, 1) ? GCExploreEnterBattleResult.EResult.NotEnoughExplorePoint
            : GCExploreEnterBattleResult.EResult.Success;
        // The drops are listed now and kept with the running battle, and ExploreEndBattle hands
        // out that list.
        if (answer.eResult == GCExploreEnterBattleResult.EResult.Success)
            player.Begin(BattleMode.Explore, cell!.ID, Rewards.List(cell.dropItem), request.lHeroes);
    }

    static void ExploreEndBattle(GameWorld world, Player player, CGExploreEndBattleRequest request, GCExploreEndBattleResult answer)
    {
        var cell = world.Rules.Tables.ExploreData.GetElement(request.exploreID);
        // An unknown cell counts as not through, because the callback reads the experience from
        // its row.
        player.End(BattleMode.Explore, request.exploreID, request.bThrough && cell is not null, battle =>
        {
            // Stores a fresh record without heroes, which is what Settle needs before it can send
            // any.
            player.Explored.Put(new() { dataID = battle.id, isThrough = 1 });
            player.Win(cell!.SuccExp, cell.SuccHeroExp, battle.heroes, battle.rewards);
        });
        answer.info = player.Explored[request.exploreID] ?? new() { dataID = request.exploreID };
    }

    static void ExploreGatherResource(GameWorld world, Player player, CGExploreGatherResourceRequest request, GCExploreGatherResourceResult answer)
    {
        answer.lResources = Gather(world, player, request.exploreID);
        // Read after Gather, which may have moved the start time and the rank.
        answer.info = player.Explored[request.exploreID];
    }

    static void AbondonGather(GameWorld world, Player player, CGAbondonGatherRequest request, GCAbondonGatherResult answer)
    {
        // Without heroes there is nothing to leave, and a cell that was never opened has no record
        // either.
        if (player.Explored[request.exploreID] is not { lHeroes.Count: > 0 } record)
        {
            answer.eResult = GCAbondonGatherResult.EResult.Failed;
            return;
        }

        // Paid first: once the record is replaced below, the heroes, the start time and the rank
        // that Harvest needs are gone.
        foreach (var item in Gather(world, player, record.dataID))
            player.Announce(item.contentID, item.num);
        world.Ladder.Cell(record.dataID).Remove(player.Id);
        // The cell stays open, so heroes can be sent again without another fight.
        answer.info = new() { dataID = record.dataID, isThrough = 1 };
        player.Explored.Put(answer.info);
    }

    static void BuyExplorePoint(GameWorld world, Player player, GCBuyExplorePointResult answer)
    {
        // Whether the points are full is asked before Pay, so no ticket is spent in vain.
        // NotEnoughMoney here means that the refresh ticket is missing.
        answer.eResult = player.Avatar.ExplorePoint >= player.Avatar.MaxExplorePoint ? GCBuyExplorePointResult.EResult.PointIsFull
            : !player.Pay(world.Rules.Items.GetRefreshTicketID(), 1) ? GCBuyExplorePointResult.EResult.NotEnoughMoney
            : GCBuyExplorePointResult.EResult.Success;
        if (answer.eResult == GCBuyExplorePointResult.EResult.Success)
            player.Avatar.ExplorePoint += InitValueDefs.ExplorePointBuyCount;
    }

    static void GetExploreRanks(GameWorld world, Player player, CGGetExploreRanksRequest request, GCGetExploreRanksResult answer)
    {
        if (world.Rules.Tables.ExploreData.GetElement(request.exploreID) is not { resource1: > 0 })
            return;
        // A copy of the order as this player sees it. Check compares it with the holders of the
        // moment, so it must not follow later changes of the standings.
        player.ShownCell = (request.exploreID, [.. world.Ladder.Cell(request.exploreID).Members]);
        // The index starts at 0 and ranks start at 1, so the first holder gets rank 1.
        answer.lResults = [.. player.ShownCell.Holders.Select((id, place) => Describe(world.Find(id), request.exploreID, place + 1))];
    }

    /// <summary>
    /// The number comes as text, as Keep wrote it. Text that is not a number finds nothing instead
    /// of throwing.
    /// </summary>
    static ExploreLog? Find(Player player, string number) => int.TryParse(number, CultureInfo.InvariantCulture, out var id) ? player.ExploreLogs[id] : null;

    /// <summary>Sends heroes to gather. In a contested cell they take the last place, if one is free.</summary>
    static EResult Settle(GameWorld world, Player player, CGExploreSetHeroesRequest request)
    {
        var team = HeroCommands.Team(request.lHeroes, player.Heroes.ContainsKey);
        // The player's other cells with heroes in them. This list serves four rules below: one
        // cell for each x, no hero in two places, the VIP limit, and the choice of a free line-up.
        var busy = player.Explored.All.Where(record => record.dataID != request.exploreID && record.lHeroes.Count > 0).ToList();
        if (!player.Avatar.IsExplored(request.exploreID))
            return EResult.NotThrough;
        if (world.Rules.Tables.ExploreData.GetElement(request.exploreID) is not { resource1: > 0 } cell)
            return EResult.NoResources;
        if (player.Explored[cell.ID]!.lHeroes.Count > 0 || busy.Exists(record => world.Rules.Tables.ExploreData.GetElement(record.dataID)?.x == cell.x))
            return EResult.Explored;
        // Tested on the whole team before it is cut to size, so a busy hero beyond the cell's
        // limit also leads to a refusal.
        if (team.Count == 0 || team.Exists(hero => busy.Exists(record => record.lHeroes.Contains(hero.Id))))
            return EResult.HeroIsBusy;
        if (busy.Count >= player.Avatar.vipData.maxExploreGatherCount)
            return EResult.LowVipLevel;

        team = [.. team.Take(cell.minerMaxCount)];
        var record = new ExploreInfo { dataID = cell.ID, isThrough = 1, lHeroes = [.. team.Select(static hero => hero.Id)], startTime = world.Rules.Now, type = Peaceful };
        if (request.type != Peaceful)
        {
            // Takes the first line-up that no other cell uses. When all three are in use,
            // FirstOrDefault gives 0, which the pattern rejects; the line-up numbers must
            // therefore be above 0.
            if (Queues.Except(busy.Select(other => other.HeroQueueType)).FirstOrDefault() is not (> 0 and var queue))
                return EResult.LowVipLevel;
            var standings = world.Ladder.Cell(cell.ID);
            // When the cell is full, the player gets no place, yet the heroes are recorded as
            // contested below. That is enough for Check, so a place can still be won by a
            // challenge.
            if (!standings.Contains(player.Id) && standings.Members.Count < InitValueDefs.ExploreRankCount)
                standings.Append(player.Id);
            // Filled from the team as cut above, so heroes over the cell's limit do not get into
            // the line-up that will fight here.
            for (var slot = 0; slot < ParamNameDefs.HeroSlotCount; slot++)
                player.Avatar.OnSetHeroContentIDFromSlot(slot, team.Find(hero => hero.Slot == slot).Id, queue);
            HeroCommands.SetSkills(player, queue, team, request.superSkillID, request.IsHeroesSkillsQueueEnabled ? request.heroesSkillsQueue : "");
            (record.type, record.HeroQueueType, record.rank) = (Contested, queue, standings.RankOf(player.Id));
        }

        player.Explored.Put(record);
        return EResult.Success;
    }

    /// <summary>
    /// Prepares a fight against the holder of a place. The returned function uses only the prepared
    /// battle, the tables and the seed, so it doesn't depend on what happens to the players
    /// meanwhile. Null means refused, with the reason in the answer.
    /// </summary>
    static Func<Fight>? Challenge(GameWorld world, Player player, CGExploreSetHeroesRequest request, GCExploreSetHeroesResult answer)
    {
        answer.eResult = Check(world, player, request, out var other);
        answer.info = player.Explored[request.exploreID] ?? new() { dataID = request.exploreID };
        if (answer.eResult != EResult.Success)
            return null;

        // The holder fights with those who gather here.
        var scene = world.Rules.Tables.ExploreData.GetElement(request.exploreID)!.BattleBackGroundID;
        var battle = Fights.Prepare(player, other!, answer.info.HeroQueueType, scene, other!.Explored[request.exploreID]?.HeroQueueType);
        // The seed is drawn here and not in the function, so that it can be stored beside the
        // battle.
        var (tables, seed) = (world.Rules.Tables, world.Random.NextInt64());
        return () => new(seed, battle, Fights.Run(tables, battle, seed));
    }

    /// <summary>
    /// Decides whether a challenge is allowed, and finds the holder. It changes nothing, so it can
    /// be asked before and after the fight. On Success other is set; on a refusal it may be null.
    /// </summary>
    static EResult Check(GameWorld world, Player player, CGExploreSetHeroesRequest request, out Player? other)
    {
        other = null;
        if (player.Explored[request.exploreID] is not { type: Contested, lHeroes.Count: > 0 })
            return EResult.NotYours;
        var standings = world.Ladder.Cell(request.exploreID);
        var own = standings.RankOf(player.Id);
        // Only places ahead of one's own can be challenged: from place 5 the targets are 1 to 4.
        // Rank 0 means no place, and then every occupied place is open.
        if (request.targetRank > standings.Members.Count || own > 0 && own <= request.targetRank)
            return EResult.InvalidTargetRank;
        other = world.Find(standings.Members[request.targetRank - 1]);

        // Nobody fights a stranger who has come there since.
        if (player.ShownCell.Cell == request.exploreID && player.ShownCell.Holders.ElementAtOrDefault(request.targetRank - 1) is { } shown && shown != other.Id)
            return EResult.InvalidTargetRank;
        // Counts fights already finished, since End raises the count. With a limit of 5, a count
        // of 4 allows one more.
        return player.Avatar.DailyExploreChallengeCount >= player.Avatar.vipData.dailyExplorePvpCount ? EResult.NotEnoughCount : EResult.Success;
    }

    static void End(GameWorld world, Player player, Player other, CGExploreSetHeroesRequest request, Fight fight)
    {
        world.Touch(other.Id);
        // A lost challenge counts as well.
        player.Avatar.DailyExploreChallengeCount++;
        var standings = world.Ladder.Cell(request.exploreID);
        List<ItemInfo> gathered = [];
        // Side A is the challenger, as Challenge passes the player first.
        if (fight.Result.winSide == (int)BATTLE_SIDE.A)
        {
            // A newcomer is put at the end first, so that Swap has two places to exchange. With
            // fifteen holders the newcomer becomes the 16th, beats the 4th and takes that place;
            // the beaten one is then 16th and is removed below. With room left, the beaten one
            // stays at the end.
            if (!standings.Contains(player.Id))
                standings.Append(player.Id);
            standings.Swap(player.Id, other.Id);
            if (standings.Members.Count > InitValueDefs.ExploreRankCount)
                standings.Remove(standings.Members[^1]);

            // What was gathered at the old places is paid before the new ones count. Whoever attacks sees it after the fight, and
            // whoever was attacked may be away.
            foreach (var side in new[] { player, other })
                if (side.Explored[request.exploreID] is { type: Contested } record)
                {
                    var items = Harvest(world, side, record.dataID);
                    if (side == player)
                        player.Grant(gathered = items);
                    else if (items.Count > 0)
                        MailCommands.Send(side, "Mail_Isle_Subject", "Mail_Isle_Content", items.Select(static item => new Int2(item.contentID, item.num)));
                    /// <summary>
                    /// Set after Harvest, which pays by the old rank. A holder who was pushed out
                    /// keeps the record and the heroes, and only the rank changes.
                    /// </summary>
                    record.rank = standings.RankOf(side.Id);
                    side.Explored.Put(record);
                }
        }

        // The place after the fight. The log below names the place that was fought for instead, so
        // the two differ after a defeat.
        var rank = standings.RankOf(player.Id);
        var log = new GCExplorePvpLogInfo
        {
            exploreID = request.exploreID, avatarID = player.Id, rank = request.targetRank, attacker = Describe(player, fight.Battle.teamAHeroList, fight.Result.finalTeamA), target = Describe(other, fight.Battle.teamBHeroList, fight.Result.finalTeamB),
        };
        foreach (var side in new[] { player, other })
            Keep(side, log, fight);
        world.FindOnline(player.Id)?.Push(new GCTryInsertExploreResult
        {
            pvpResult = fight.Result, exploreID = request.exploreID, avatarID = player.Id, rank = rank, heroQueueType = player.Explored[request.exploreID]!.HeroQueueType,
            lResources = gathered,
        });
    }

    static void Keep(Player player, GCExplorePvpLogInfo log, Fight fight)
    {
        // Counts on from the last log and not from the size of the list, so numbers do not repeat
        // when old logs are dropped: after 20 comes 21, though only 15 are kept. The first is 1.
        var number = (player.ExploreLogs.All.LastOrDefault()?.number ?? 0) + 1;
        // Each side gets a copy of its own, because the same fight can have different numbers in
        // the two lists.
        var own = new GCExplorePvpLogInfo
        {
            exploreID = log.exploreID, avatarID = log.avatarID, rank = log.rank, attacker = log.attacker, target = log.target, logID = number.ToString(CultureInfo.InvariantCulture),
        };
        player.ExploreLogs.Put(new() { number = number, log = own, battle = fight.Battle, seed = fight.Seed }, LogsKept);
    }

    /// <summary>Takes what the heroes in a cell have found.</summary>
    static List<ItemInfo> Gather(GameWorld world, Player player, int id)
    {
        var found = Harvest(world, player, id);
        player.Grant(found);
        return found;
    }

    /// <summary>Unloads what the heroes in a cell have found; they go on from here, and further ahead where others have left.</summary>
    static List<ItemInfo> Harvest(GameWorld world, Player player, int id)
    {
        if (player.Explored[id] is not { lHeroes.Count: > 0, startTime: > 0 } record || player.Tables.ExploreData.GetElement(id) is not { resource1: > 0 } cell)
            return [];
        // Multi is a percentage: 150 gives a share of 1.5. A rank without a row counts as 100, the
        // same as in peace.
        var share = record.type == Peaceful ? 1f : (player.Tables.ExploreRankMulti.GetElement(record.rank)?.Multi ?? 100) / 100f;
        var amount = ACommonUtils.Gathered(player.Avatar.Rules.Now - record.startTime, cell.minerMaxCount, cell.resourceMaxCount1, record.lHeroes.Count, share);
        // The start time stays as it is, so time too short for one unit is not lost but counts
        // towards the next harvest.
        if (amount < 1)
            return [];
        record.startTime = player.Avatar.Rules.Now;
        // From the new start time on, the current place counts; the time before was paid by the
        // old one.
        if (record.type == Contested)
            record.rank = world.Ladder.Cell(id).RankOf(player.Id);
        player.Explored.Put(record);
        return [new() { contentID = cell.resource1, num = amount }];
    }

    static ExploreRankInfo Describe(Player player, int cell, int rank)
    {
        // A holder without a record is still listed, with zeros and the usual line-up in place of
        // the one for this cell.
        var record = player.Explored[cell];
        return new()
        {
            exploreID = cell,
            exploreRank = rank,
            avatarName = player.Avatar.AvatarName,
            headerImage = player.Avatar.HeadImage,
            headerImageBorder = player.Avatar.HeadImageBorder,
            exploreStartTime = record?.startTime ?? 0,
            level = player.Avatar.Level,
            lHeroes = player.DescribeTeam(record is { HeroQueueType: > 0 and var queue } ? queue : InitValueDefs.PveHeroQueueType),
            queueType = record?.HeroQueueType ?? 0,
        };
    }

    static AvatarInfo Describe(Player player, List<HeroInfo> team, List<HeroInfo> final)
    {
        var info = AvatarCommands.Describe(player);
        // Shows the heroes as they entered the fight, with the health they had left. One who is
        // missing from the final team gets 0.
        info.heroes = [.. team.Select(hero => new HeroInfo
        {
            contentID = hero.contentID, quality = hero.quality, star = hero.star, level = hero.level, skinID = hero.skinID, fightPower = hero.fightPower, lastHp = final.Find(end => end.contentID == hero.contentID)?.lastHp ?? 0,
        })];
        return info;
    }
}
