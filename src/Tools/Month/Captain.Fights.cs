/*
 * Picks the captain's next activity and carries it out, request by request. PlayOn tries the
 * activities in order and stops at the first that returns true, so earlier ones have first call on
 * time and energy. An activity that fights asks MayTry about the place, sends an enter request,
 * has the battle played by the Fight that takes waves, and reports the result in an end request.
 * That Fight moves the clock on and notes in `resisting` how strong the team must be for another
 * try; MayTry reads the note, and Play clears the notes each day. `strength` and `wanted` are only
 * read here, so they must be up to date before PlayOn runs.
 */
using Client.Battle.Flow;
using Server.Commands;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Tools.Battle;

namespace Tools.Month;

// What the captain does with time and energy.
sealed partial class Captain
{
    /// <summary>
    /// A run starts `fights` at its seed times MostFights, which gives each seed its own range of
    /// battle numbers: seed 2 starts at 200,000 and its first battle is 200,001. Ranges meet if a
    /// run fights more often than that.
    /// </summary>
    const int ThreeStars = 3, MostFights = 100_000;

    /// <summary>With so much more strength the captain comes back on the same day after a defeat, and for missing stars.</summary>
    const float Revenge = 1.02f, Again = 1.005f;

    /// <summary>For the team, the way there and the results; and how fast fights are watched.</summary>
    const float SecondsAround = 12, Speed = 1.5f;

    /// <summary>The later rounds of the story, and the tales.</summary>
    static readonly StageType[] Lines =
        [StageType.Recruit, StageType.Nightmare, StageType.SecondaryLineOneExplore, StageType.SecondaryLineTwoExplore, StageType.SecondaryLineThreeExplore];

    /// <summary>The strength with which places are tried again today.</summary>
    readonly Dictionary<int, int> resisting = [];

    /// <summary>Who alone fell at a place that was won, and stays behind there from then on.</summary>
    readonly HashSet<(int Place, int Hero)> behind = [];

    /// <summary>
    /// `fights` goes up by one before each battle and is handed to the simulator. `strength` is
    /// what Fight and MayTry go by unless a stage asks for a team of its own.
    /// </summary>
    int fights, strength;

    /// <summary>The next thing worth doing.</summary>
    /// <returns>False when nothing is left for now.</returns>
    bool PlayOn() => Advance(StageType.Explore) || Climb() || Duel() || DuelByThrees() || Array.Exists(Lines, Advance) || Farm()
        || Polish() || player.WorldEvents.All.ToList().Exists(Meet) || Remember() || Explore() || Sail() || Gather();

    /// <summary>The next stage of a round.</summary>
    bool Advance(StageType round) =>
        world.Rules.Items.OnGetTypedPveStages((int)round).FirstOrDefault(stage => player.Stages[stage.ID] is null && player.Avatar.IsOpen(stage) && MayTry(stage.ID)) is { } next && Fight(next);

    /// <summary>A stage on which stars are missing.</summary>
    bool Polish() =>
        tables.PVEStage.FirstOrDefault(stage => stage.StageGroup == Chapters.Closing && player.Stages[stage.ID] is { levelStar: < ThreeStars } && player.Avatar.IsOpen(stage) && MayTry(stage.ID)) is { } next && Fight(next);

    /// <summary>
    /// False means that no fight took place, and PlayOn moves on to the next activity. A defeat
    /// still returns true, because time has passed; the note in `resisting` then keeps the same
    /// stage from being picked again at once.
    /// </summary>
    bool Fight(ZOR_Data_PVEStage stage)
    {
        var team = Team(stage);
        if (AsksForTeam(stage))
            Ask(new CGSetHeroQueueRequest { heroes = team, queueType = InitValueDefs.ConditionalPVEQueueType, superSkillID = InitValueDefs.DefaultSuperSkillID });
        // Energy for entering and for winning must both be there beforehand. The check comes first
        // because the enter request is only sent once it succeeds.
        if (!HasEnergy(stage.EnterEnergy + stage.WinEnergy) || Ask(new CGEnterLevelRequest { levelID = stage.ID }).eResult != GCEnterLevelResult.EResult.Success)
            return false;
        // A team chosen for conditions may be weaker than the usual one, so its own strength is
        // the base for the next try. Zero leaves that to `strength`.
        var grade = Fight(stage.ID, team, units.Waves(stage), StarConditions.Of(stage.CompletionConditions, stage.ConditionsParameter), power: AsksForTeam(stage) ? Strength(team) : 0);
        Ask(new CGLevelEndRequest { levelID = stage.ID, star = grade });
        return true;
    }

    /// <summary>
    /// The column holds the points that the chosen conditions must add up to; an invalid value,
    /// zero or less means that the usual team may go.
    /// </summary>
    static bool AsksForTeam(ZOR_Data_PVEStage stage) => !TABLE.IsInvalid(stage.FilterConditions) && stage.FilterConditions > 0;

    /// <summary>The best team that a stage lets in today; one or two conditions are worth enough points.</summary>
    List<int> Team(ZOR_Data_PVEStage stage)
    {
        // A hero who stays behind becomes 0 and is not removed, so the others keep their
        // positions: [11, 12, 13] without 12 is [11, 0, 13].
        if (!AsksForTeam(stage))
            return [.. Team().Select(hero => behind.Contains((stage.ID, hero)) ? 0 : hero)];
        var today = player.Avatar.ConditionsOfToday.ToList();
        // A condition paired with itself stands for that condition alone, and Kind < Kind lets
        // each mixed pair through once. If 5 points are needed, conditions worth 3 and 2 fail
        // alone but pass together. When nothing reaches the points, MaxBy gives null and the usual
        // team is taken.
        return (from one in today
                from other in today
                where one == other ? one.Points >= stage.FilterConditions : one.Kind < other.Kind && one.Points + other.Points >= stage.FilterConditions
                select Team([one, other])).MaxBy(Strength) ?? Team();
    }

    List<int> Team(ZOR_Data_ConditionFilters[] conditions)
    {
        // The tightest limit on the number of heroes wins; conditions of other kinds count as a
        // full team.
        var left = conditions.Min(static condition => condition.Kind == ConditionGroupType.LimitMaxHero ? condition.ParaVariable[0] : InitValueDefs.TeamHeroCount);
        // Each hero must meet all conditions alone. Empty slots do not use up the limit: with two
        // allowed, [7, 0, 8, 9] becomes [7, 0, 8, 0].
        return [.. Team(hero => Array.TrueForAll(conditions, condition => condition.IsMetBy([hero]))).Select(hero => hero > 0 && left-- > 0 ? hero : 0)];
    }

    /// <summary>
    /// Zeros are empty slots and have no entry among the heroes, so they are dropped before the
    /// lookup.
    /// </summary>
    int Strength(List<int> team) => team.Where(static hero => hero > 0).Sum(hero => player.Describe(player.Heroes[hero]).fightPower);

    bool Climb()
    {
        // The floor to fight is the one after the last that was reached; past the top the table
        // has no row and the climb ends.
        if (tables.Tower.GetElement(player.Avatar.TowerFloor + 1) is not { } floor || !player.Avatar.IsBuilt(BuildingType.Tower) || !Openings.IsTowerOpen(time) || !MayTry(floor.ID))
            return false;
        // The inner request goes out first, since its answer supplies the debuff to choose. The
        // answer to the outer one brings the monsters and the debuff that the fight really uses.
        var entry = Ask(new CGEnterTowerRequest { debuff = Ask(new CGGetTowerInfoRequest()).debuffs.FirstOrDefault() });
        var limit = StarConditions.Times(floor.CompletionConditions, floor.ConditionsParameter).FirstOrDefault(static time => time.Stars == ThreeStars).Seconds;
        // Only speed counts here: with a limit of 60 seconds, a win in 59 gives three stars and
        // one in 60 gives none, which puts the floor off like any other place with missing stars.
        var grade = Fight(floor.ID, Team(), units.Waves(Opponents.Arrange(tables, entry.monsters)), outcome => outcome.Seconds < limit ? ThreeStars : 0, entry.debuff);
        Ask(new CGEndTowersRequest { star = grade, costTime = (int)limit });
        return true;
    }

    bool Duel()
    {
        var avatar = player.Avatar;
        if (!avatar.IsBuilt(BuildingType.Fortune) || avatar.ArenaChallengeColdTime > 0 || avatar.ArenaDailyLastChallengeCount < 1)
            return false;
        var rivals = Ask(new CGSelectArenaListRequest());
        // A smaller rank is better, so this takes the nearest rival above: from rank 50, with
        // rivals at 30, 45 and 60, it is 45. Nobody above means no duel.
        if (rivals.lArenaInfo.Where(rival => rival.rank < rivals.myRank).MaxBy(static rival => rival.rank) is not { } rival)
            return false;
        Ask(new CGArenaChallengeRequest { rank = rival.rank, sceneID = tables.SceneList.First().ID });
        // No battle is simulated for a duel, so a fixed 24 seconds pass instead.
        SetTime(time.AddSeconds(SecondsAround * 2));
        return true;
    }

    /// <summary>Three teams against three.</summary>
    bool DuelByThrees()
    {
        var avatar = player.Avatar;
        if (!avatar.IsOpen(FunctionOpenType.PVP3v3) || avatar.Arena3V3ChallengeCount >= avatar.vipData.ThreePVPChallenage)
            return false;
        // A hero may serve in one of the three teams only. The first queue chooses among all
        // heroes, the later ones among those left over.
        var taken = new List<int>();
        foreach (var queue in HeroCommands.Trio)
        {
            var team = Team(hero => !taken.Contains(hero.Id));
            taken.AddRange(team);
            Ask(new CGSetHeroQueueRequest { heroes = team, queueType = queue, superSkillID = InitValueDefs.DefaultSuperSkillID });
        }

        var rivals = Ask(new CGGet3v3ForChallengeRequest()).lCells;
        if (rivals.Where(rival => rival.rank < avatar.Arena3V3Rank).MaxBy(static rival => rival.rank) is not { } rival)
            return false;
        Ask(new CGChallenge3v3BeginRequest { rank = rival.rank, avatarID = rival.avatarID });
        // Again nothing is simulated; three fights are put down as 48 seconds.
        SetTime(time.AddSeconds(SecondsAround * 4));
        return true;
    }

    bool Meet(PktPVEWorldEventInfo guest)
    {
        // The order matters: HasEnergy may use up oil or diamonds, so it is only asked once the
        // place is known to be worth a try, and entering comes last.
        if (tables.PVEWorldEvent.GetElement(guest.eventID) is not { } row || !MayTry(row.ID) || !HasEnergy(row.EnterEnergy + row.WinEnergy)
            || Ask(new CGEnterWorldEventRequest { eventID = row.ID }).eResult != GCEnterWorldEventResult.EResult.Success)
            return false;
        // The fight is played while the request is being built, so it is over, and the clock
        // moved, before the result is sent.
        Ask(new CGEndWorldEventRequest { eventID = row.ID, starCount = Fight(row.ID, Team(), units.Waves(row.SceneOneBoosIds.Concat(row.SceneOneEnemyIds))) });
        return true;
    }

    /// <summary>A memory makes its hero's dreams richer, and with all stars it holds a chest.</summary>
    bool Remember()
    {
        // The star pattern also lets a missing record through, so memories never played count as
        // well as those with stars missing.
        if (!habit.IsThorough || tables.SoulMine.FirstOrDefault(memory => player.Heroes.ContainsKey(memory.HeroID) && player.Stages[memory.ID] is not { levelStar: ThreeStars }
                && player.Avatar.IsReached(memory) && MayTry(memory.ID)) is not { } memory || !HasEnergy(memory.EnterEnergy + memory.WinEnergy))
            return false;
        var team = Team(hero => memory.AllowedHeroes.Contains(hero.Id));
        if (Ask(new CGEnterSoulMineLevelRequest { id = memory.ID, heroes = team }).eResult != GCEnterSoulMineLevelResult.EResult.Success)
            return false;
        var waves = units.Waves(memory.SceneOneBoosIds.Concat(memory.SceneOneEnemyIds), memory.SceneTwoBoosIds.Concat(memory.SceneTwoEnemyIds), memory.SceneThreeBoosIds.Concat(memory.SceneThreeEnemyIds));
        Ask(new CGEndSoulMineLevelRequest { id = memory.ID, star = Fight(memory.ID, team, waves) });
        // The chest is asked for after each fight, whatever the stars, and the answer is not
        // looked at.
        Ask(new CGReceiveSoulMineRewardRequest { id = memory.ID });
        return true;
    }

    bool Explore()
    {
        var avatar = player.Avatar;
        if (!avatar.IsBuilt(BuildingType.Airport) || avatar.ExplorePoint < 1 || tables.ExploreData.FirstOrDefault(cell => MayTry(cell.ID) && avatar.CanExplore(cell)) is not { } cell
            || Ask(new CGExploreEnterBattleRequest { exploreID = cell.ID, lHeroes = Team() }).eResult != GCExploreEnterBattleResult.EResult.Success)
            return false;
        // Both a defeat (-1) and a win without stars (0) count as not getting through.
        Ask(new CGExploreEndBattleRequest { exploreID = cell.ID, bThrough = Fight(cell.ID, Team(), units.Waves(cell.SceneOneBoosIds.Concat(cell.SceneOneEnemyIds))) > 0 });
        return true;
    }

    /// <summary>A leg further on a voyage of the season.</summary>
    bool Sail()
    {
        foreach (var voyage in tables.EndlessDoungon.Where(world.Rules.Items.IsEndlessDoungeonInTime))
        {
            // The number of legs done is also the index of the next one; a voyage not yet begun
            // starts at 0.
            var leg = player.Avatar.dDungeonDatas.GetValueOrDefault(voyage.ID)?.stage ?? 0;
            // With a start at 30 and a cap of 50, the legs are 0 to 19, and a captain of level 35
            // gets as far as leg 5. `resisting` knows the voyage, not the leg. A voyage that fails
            // any test, or brings no monsters, gives way to the next.
            if (leg >= voyage.MaxStageCap - voyage.StartingLvl || voyage.StartingLvl + leg > player.Avatar.Level || !MayTry(voyage.ID) || !HasEnergy(voyage.EnterEnergy + voyage.WinEnergy)
                || Ask(new CGEnterDungeonRequest { dungeonID = voyage.ID, stage = leg }) is not { monsters: { Count: > 0 } monsters, debuff: var burden })
                continue;
            Ask(new CGEndDungeonRequest { dungeonID = voyage.ID, stage = leg, star = Fight(voyage.ID, Team(), units.Waves(Opponents.Arrange(tables, monsters)), burden: burden) });
            return true;
        }

        return false;
    }

    /// <summary>The hardest farm that is open, as long as it pays better.</summary>
    bool Farm()
    {
        var avatar = player.Avatar;
        return avatar.IsBuilt(BuildingType.Pagoda) && tables.PVEStageFarm.Reverse().ToList().Exists(farm =>
        {
            if (avatar.Level < farm.difficulty || !avatar.IsReached(farm) || !MayTry(farm.ID) || !Openings.IsFarmOpen(farm.validTimes, time)
                || avatar.OnGetDailyFarmRewardCount(farm.farmType) >= avatar.MostExtraRewards((FarmType)farm.farmType) || !HasEnergy(farm.EnterEnergy + farm.WinEnergy))
                return false;
            // A farm with all stars is swept without a fight. If the server refuses, the code
            // below fights it by hand.
            if (player.Stages[farm.ID] is { levelStar: ThreeStars } && Ask(new CGRushFarmRequest { farmID = farm.ID }).eResult == GCEnterFarmResult.EResult.Success)
                return true;
            var team = Team(hero => farm.allowType.IsEmpty || farm.allowType.Contains(hero.Type));
            // When none of the captain's heroes is of an allowed type, the search goes on to the
            // next easier farm.
            if (!team.Exists(static hero => hero > 0) || Ask(new CGEnterFarmRequest { farmID = farm.ID, heroes = team }).eResult != GCEnterFarmResult.EResult.Success)
                return false;
            var waves = units.Waves(farm.SceneOneBoosIds.Concat(farm.SceneOneEnemyIds), farm.SceneTwoBoosIds.Concat(farm.SceneTwoEnemyIds), farm.SceneThreeBoosIds.Concat(farm.SceneThreeEnemyIds));
            Ask(new CGEndFarmRequest { farmID = farm.ID, heroes = team, star = Fight(farm.ID, team, waves) });
            return true;
        });
    }

    /// <summary>What energy is left goes into stages that bring what the team misses most, or into the last ones.</summary>
    bool Gather()
    {
        // Reversed, so that Find and FirstOrDefault below come upon the latest stage first.
        var open = tables.PVEStage.Where(stage => player.Stages[stage.ID] is { levelStar: ThreeStars } record && record.completeCount < stage.DBattleTimes).Reverse().ToList();
        // Wanted items are tried in their order, and the first that some open stage drops decides.
        // If none does, the latest open stage is taken.
        var source = wanted.Select(item => open.Find(stage => stage.DropItem.Any(drop => drop.field1 == item))).OfType<ZOR_Data_PVEStage>().FirstOrDefault() ?? open.FirstOrDefault();
        if (source is null || !HasEnergy(source.EnterEnergy + source.WinEnergy))
            return false;
        // A refused sweep is fought by hand only while the visit lasts. Visit also calls this
        // after leaving time, when nothing but sweeps may happen.
        if (Ask(new CGRushLevelRequest { levelID = source.ID, times = 1 }).eResult != GCRushLevelResult.EResult.Success && !(time < leaves && Fight(source)))
            return false;
        Train();
        return true;
    }

    /// <summary>Where conditions change by the day, so does the team.</summary>
    bool MayTry(int place) => !resisting.TryGetValue(place, out var needed)
        || (tables.PVEStage.GetElement(place) is { } stage && AsksForTeam(stage) ? Strength(Team(stage)) : strength) > needed;

    /// <param name="power">The team's strength, unless it is that of all fights.</param>
    /// <returns>The stars, or -1 for a defeat.</returns>
    int Fight(int place, List<int> team, List<List<HeroInfo>> waves, Func<Outcome, int>? grade = null, int burden = 0, int power = 0)
    {
        var avatar = player.Avatar;
        var skill = avatar.GetSuperSkillID(InitValueDefs.PveHeroQueueType);
        // Index runs before the empty slots are dropped, so heroes keep their places: [11, 0, 13]
        // sends positions 0 and 2.
        var outcome = BattleCommand.Fight(tables, new CGPVPBattleRequest
        {
            levelA = avatar.Level,
            teamAHeroList = [.. team.Index().Where(static hero => hero.Item > 0).Select(hero => player.DescribeForBattle(player.Heroes[hero.Item], hero.Index))],
            superSkillA = skill,
            superSkillALevel = player.UltimateSkills[skill]?.skillLevel ?? 1,
            teamAStartSkills = burden > 0 ? [burden] : [],
        }, waves, ++fights);
        // A fight of 90 seconds costs 12 + 90 / 1.5 = 72 seconds of the visit.
        SetTime(time.AddSeconds(SecondsAround + outcome.Seconds / Speed));
        outcome = outcome with { Stars = outcome.IsWon ? (grade ?? StarConditions.ByFallen)(outcome) : 0 };
        // With two or more fallen, the place needs everyone, so those left behind there come back.
        if (outcome.Fallen > 1)
            behind.RemoveWhere(one => one.Place == place);
        // Add is true only the first time this hero is marked for this place. Then no note is made
        // below, and the place may be tried again at once; if the same happens again, the note
        // follows.
        var isBetterWithout = outcome is { IsWon: true, Fallen: 1 } && behind.Add((place, outcome.Result.finalTeamA.Find(static hero => hero.lastHp < 1)?.contentID ?? 0));
        // From a strength of 100,000, a defeat asks for more than about 102,000 and a win with
        // stars missing for more than about 100,500.
        if (outcome.Stars < ThreeStars && !isBetterWithout)
            resisting[place] = (int)((power > 0 ? power : strength) * (outcome.IsWon ? Again : Revenge));
        return outcome.Grade;
    }

    /// <summary>Oil from the bag first, then what diamonds buy.</summary>
    bool HasEnergy(int needed)
    {
        // Each turn adds one item or one purchase until there is enough. What was used stays used,
        // even if the result is false in the end.
        while (player.Avatar.Energy < needed)
            if (!(player.Owned(InitValueDefs.EnergyItem) > 0 && Ask(new CGUsePropRequest { contentID = InitValueDefs.EnergyItem, count = 1 }).iResult == 0)
                && !(habit.IsThorough && Ask(new CGExchangeEnergyRequest()).eResult == GCExchangeEnergyResult.EResult.Success))
                return false;
        return true;
    }
}
