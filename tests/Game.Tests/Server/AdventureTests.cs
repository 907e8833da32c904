/*
 * Plays the battle modes by requests to a world in the same process and checks answers, energy,
 * rewards and progress. Ask sends a request through the session of the one player and returns the
 * latest answer of its type, and Prepare brings that player to a level with energy and a team.
 * Where the way to a state does not matter, tests write it straight into the player or avatar.
 * Most fights are a pair of requests, one to enter and one to end, and the second counts only for
 * the fight that the first began. GoTo moves the clock, on which open days, conditions and the
 * month of the tower depend.
 */
using Server.Commands;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Server;

/// <summary>Farms, tower, dungeons and memories: what the client fights and the server pays for.</summary>
public sealed class AdventureTests : IDisposable
{
    const int ThreeStars = 3;

    readonly TestWorld game = new();

    public void Dispose() => game.Dispose();

    /// <summary>
    /// The compiler infers the answer type from the request, so a caller can read fields of the
    /// result without naming its type.
    /// </summary>
    TAnswer Ask<TAnswer>(IRequest<TAnswer> request) where TAnswer : PacketBase, new()
    {
        game.Session.Ask((PacketBase)request);
        return game.Session.Last<TAnswer>();
    }

    /// <summary>
    /// Call this before anything that spends energy: it sets energy to 200, the number from which
    /// later checks count down. The team goes into the tower queue by a request, as a client would
    /// send it.
    /// </summary>
    void Prepare(int level)
    {
        game.Player.SetLevel(level);
        game.Avatar.Energy = 200;
        Ask(new CGSetHeroQueueRequest { heroes = [.. game.Player.Heroes.Keys], queueType = InitValueDefs.TowerHeroQueueType });
    }

    [Fact]
    public void Chapters_open_by_level_and_harder_rounds_with_every_star()
    {
        const int firstOfNext = 101100, firstHard = 200100, last = 100107;
        Prepare(7);
        // Every Explore stage of chapter 100 gets three stars except 100107, which gets two. With
        // that and level 7 both doors answer PreLevelLocked; level 8 and the third star are then
        // given together, and both open.
        foreach (var stage in game.Tables.PVEStage.Where(static stage => stage is { ChapterI: 100, StageType: (int)StageType.Explore }))
            game.Player.Stages.Put(new() { levelID = stage.ID, levelStar = stage.ID == last ? 2 : ThreeStars });
        Assert.Equal((GCEnterLevelResult.EResult.PreLevelLocked, GCEnterLevelResult.EResult.PreLevelLocked), (Enter(firstOfNext), Enter(firstHard)));
        game.Player.SetLevel(8);
        game.Player.Stages[last]!.levelStar = ThreeStars;
        Assert.Equal((GCEnterLevelResult.EResult.Success, GCEnterLevelResult.EResult.Success), (Enter(firstOfNext), Enter(firstHard)));

        GCEnterLevelResult.EResult Enter(int stage) => Ask(new CGEnterLevelRequest { levelID = stage }).eResult;
    }

    [Fact]
    public void Some_stages_ask_for_a_team_that_meets_conditions_of_the_day()
    {
        // The first stage with FilterConditions 2 is tried. All stages with a lower ID in its
        // chapter or an earlier one get three stars, so that only the team can decide the answer.
        var stage = game.Tables.PVEStage.First(static stage => stage.FilterConditions == 2);
        Prepare(60);
        foreach (var other in game.Tables.PVEStage.Where(other => other.ChapterI <= stage.ChapterI && other.ID < stage.ID))
            game.Player.Stages.Put(new() { levelID = other.ID, levelStar = ThreeStars });
        // Grants every enabled hero except those of type 6, so that the choice below has enough to
        // pick from.
        foreach (var hero in game.Tables.HeroBase.Where(static hero => hero.Enable == 1 && hero.Type != 6))
            game.Player.Grant(hero.Id, 1);

        // At most four heroes are worth a point, three of them two; a single people would be worth three.
        game.Avatar.SetParamValue(ParamNameDefs.ConditionIDs, "11,21", false);
        // At most one hero of type 2 and one of type 8 lead the list, and three others follow.
        // Enter takes heroes from the front, so the team of three keeps the leading ones and
        // passes, while five are too many.
        var heroes = game.Player.Heroes.Keys.Where(hero => game.Tables.HeroBase.GetElement(hero)!.Type is 2 or 8).DistinctBy(hero => game.Tables.HeroBase.GetElement(hero)!.Type).ToList();
        heroes.AddRange(game.Player.Heroes.Keys.Except(heroes).Take(3));
        Assert.Equal((GCEnterLevelResult.EResult.WrongTeam, GCEnterLevelResult.EResult.Success), (Enter(5), Enter(3)));

        GCEnterLevelResult.EResult Enter(int count)
        {
            // The queue has to be set before each try, because the request to enter names a stage
            // but no heroes.
            Ask(new CGSetHeroQueueRequest { heroes = [.. heroes.Take(count)], queueType = InitValueDefs.ConditionalPVEQueueType });
            return Ask(new CGEnterLevelRequest { levelID = stage.ID }).eResult;
        }
    }

    [Fact]
    public void A_ticket_always_changes_the_conditions_that_may_be_chosen()
    {
        var ticket = game.World.Rules.Items.GetRefreshTicketID();
        // Fourteen days with every draw that the VIP data allows, since one lucky draw would prove
        // little about "always".
        for (var day = 1; day <= 14; day++)
        {
            game.GoTo(new(2026, 8, day, 12, 0, 0));
            for (var draw = 0; draw < game.Avatar.vipData.TowerSkillChangeCount; draw++)
            {
                game.World.Change(game.Session, player => player.Grant(ticket, 1));
                // ToList keeps a copy, so the comparison still has the old conditions even if the
                // list were changed in place.
                var before = game.Avatar.ConditionsOfToday.ToList();
                Assert.True(Ask(new CGCommonRefreshCountRequest { eType = CGCommonRefreshCountRequest.EType.ConditionIDs }).bSuccess);
                Assert.NotEqual(before, game.Avatar.ConditionsOfToday);
            }
        }
    }

    [Fact]
    public void Beginners_are_let_into_no_mode_that_their_city_does_not_show()
    {
        // The neighbours must be there first, since the rival and the trio below are taken from
        // the front of their lists.
        Neighbours.Settle(game.World);
        var heroes = game.Player.Heroes.Keys.ToList();
        // With the teams already set, an empty queue cannot be what causes the refusals below.
        foreach (var queue in new[] { InitValueDefs.ArenaHeroQueueType, InitValueDefs.Pvp3V3QueueType_1, InitValueDefs.RealtimeBattleHeroQueueType, InitValueDefs.TowerHeroQueueType })
            Ask(new CGSetHeroQueueRequest { heroes = heroes, queueType = queue });
        // The tower test finds the tower open on this same date, so here the empty list of
        // monsters is not due to a closed day.
        game.GoTo(new(2026, 8, 3, 12, 0, 0));
        Assert.Equal(GCEnterFarmResult.EResult.LowLevel, Ask(new CGEnterFarmRequest { farmID = game.Tables.PVEStageFarmEndless.First().ID }).eResult);
        Assert.Empty(Ask(new CGEnterTowerRequest()).monsters);
        Assert.NotEqual(GCRequestYuanZhengInfoResult.EResult.Success, Ask(new CGRequestYuanZhengInfoRequest { bForceRefresh = true, difficulty = 1 }).eResult);
        Assert.Equal(GCExploreEnterBattleResult.EResult.CannotEnter, Ask(new CGExploreEnterBattleRequest { exploreID = game.Tables.ExploreData.First(static cell => cell.start != 0).ID, lHeroes = heroes }).eResult);
        Assert.Equal(GCRealtimeBattleEnqueueResult.EResult.Failed, Ask(new CGRealtimeBattleEnqueueRequest()).eResult);
        // Rank and opponent come from fresh answers, so the refusal is not caused by a place that
        // nobody showed to this player.
        var rival = Ask(new CGSelectArenaListRequest()).lArenaInfo[0];
        Assert.Equal(GCArenaChallengeResult.EResult.SystemError, Ask(new CGArenaChallengeRequest { rank = rival.rank, sceneID = game.Tables.SceneList.First().ID }).eResult);
        var trio = Ask(new CGGet3v3ForChallengeRequest()).lCells[0];
        Assert.Equal(GCChallenge3v3BeginResult.EResult.RankLocked, Ask(new CGChallenge3v3BeginRequest { rank = trio.rank, avatarID = trio.avatarID }).eResult);
    }

    [Fact]
    public void Fights_are_paid_for_when_they_begin_and_one_that_is_left_is_lost()
    {
        Prepare(10);
        var hero = game.Player.Heroes.Keys.First();
        var (stage, memory) = (game.Tables.PVEStage.GetElement(100100)!, game.World.Rules.Items.GetRootSoulMine(hero)!);
        // Just enough for both entries and the winning price of the memory. Zero after the two
        // requests shows that a memory takes WinEnergy in advance, while the stage takes only
        // EnterEnergy when it begins.
        game.Avatar.Energy = stage.EnterEnergy + memory.EnterEnergy + memory.WinEnergy;
        Assert.Equal(GCEnterLevelResult.EResult.Success, Ask(new CGEnterLevelRequest { levelID = stage.ID }).eResult);
        Assert.Equal(GCEnterSoulMineLevelResult.EResult.Success, Ask(new CGEnterSoulMineLevelRequest { id = memory.ID, heroes = [hero] }).eResult);
        Assert.Equal(0, game.Avatar.Energy);
        // Entering the memory has put an end to the stage fight, so even a report of three stars
        // leaves no progress.
        Ask(new CGLevelEndRequest { levelID = stage.ID, star = ThreeStars });
        Assert.Null(game.Player.Stages[stage.ID]);
        // The first report of a loss gives WinEnergy back and closes the fight; the second finds
        // nothing open and must not give it again.
        for (var reports = 0; reports < 2; reports++)
            Ask(new CGEndSoulMineLevelRequest { id = memory.ID, star = -1 });
        Assert.Equal(memory.WinEnergy, game.Avatar.Energy);

        // A late word about another fight costs nobody the present one.
        game.Avatar.Energy = memory.EnterEnergy + memory.WinEnergy;
        // The farm report carries the same ID but belongs to another mode. It must not close the
        // memory, whose own report is still to be accepted.
        Ask(new CGEnterSoulMineLevelRequest { id = memory.ID, heroes = [hero] });
        Ask(new CGEndFarmRequest { farmID = memory.ID });
        Assert.True(Ask(new CGEndSoulMineLevelRequest { id = memory.ID, star = ThreeStars }).bSuccess);
    }

    [Fact]
    public void Whoever_raids_meanwhile_wins_no_more_often_than_a_day_allows()
    {
        Prepare(10);
        var farm = game.Tables.PVEStageFarm.First(static farm => farm.validTimes.Contains(3));
        // One less than the most is already counted, so a single extra reward is left. The fight
        // starts with it in prospect, the sweep takes it, and the end of the fight then reports no
        // success, so the count stops at the most.
        var most = game.Avatar.MostExtraRewards((FarmType)farm.farmType);
        // Three stars on the farm and one rush item are put in place so that the sweep can succeed
        // while the fight is still open.
        game.Player.Stages.Put(new() { levelID = farm.ID, levelStar = ThreeStars });
        game.Avatar.OnSetDailyFarmRewardCount(farm.farmType, most - 1);
        game.Player.Avatar.BagComponent.AddItemByNum(InitValueDefs.RushLevelItem, 1);
        Assert.True(Ask(new CGEnterFarmRequest { farmID = farm.ID }).HasExtraRewards);
        Assert.Equal(GCEnterFarmResult.EResult.Success, Ask(new CGRushFarmRequest { farmID = farm.ID }).eResult);
        Assert.False(Ask(new CGEndFarmRequest { farmID = farm.ID, star = ThreeStars }).bSuccess);
        Assert.Equal(most, game.Avatar.OnGetDailyFarmRewardCount(farm.farmType));
    }

    [Fact]
    public void A_won_fight_leaves_the_captains_card_alone_until_somebody_would_see_a_difference()
    {
        // To draw it takes longer than all else that a fight costs the server.
        var card = game.Player.Card;
        Fight();
        // Compares the object and not its content, so a card drawn anew would fail even with equal
        // values. Level 9 is a visible difference, and after it the card has to follow.
        Assert.Same(card, game.Player.Card);
        game.Player.SetLevel(9);
        Fight();
        Assert.Equal(9, game.Player.Card.level);

        void Fight()
        {
            Ask(new CGEnterLevelRequest { levelID = 100100 });
            Ask(new CGLevelEndRequest { levelID = 100100, star = ThreeStars });
            // Shows that the fight was really won; after a refused one an unchanged card would
            // mean nothing.
            Assert.NotNull(game.Player.Stages[100100]);
        }
    }

    [Fact]
    public void A_farm_is_open_on_its_days_and_pays_once()
    {
        Prepare(10);

        // It is Wednesday.
        var open = game.Tables.PVEStageFarm.First(farm => farm.validTimes.Contains(3));
        var closed = game.Tables.PVEStageFarm.First(farm => !farm.validTimes.Contains(3));
        // A farm whose parent is the open one. It stays shut while the parent has not been won,
        // whatever the weekday.
        var next = game.Tables.PVEStageFarm.First(farm => farm.ParentStageID == open.ID);
        Assert.Equal(GCEnterFarmResult.EResult.NotValidDay, Ask(new CGEnterFarmRequest { farmID = closed.ID }).eResult);
        Assert.Equal(GCEnterFarmResult.EResult.PreStageNotThrough, Ask(new CGEnterFarmRequest { farmID = next.ID }).eResult);
        Assert.Equal(GCEnterFarmResult.EResult.NotThrough, Ask(new CGRushFarmRequest { farmID = open.ID }).eResult);
        // No fight has begun yet, so a report of three stars has nothing to close and is refused.
        Assert.False(Ask(new CGEndFarmRequest { farmID = open.ID, star = ThreeStars }).bSuccess);

        var entry = Ask(new CGEnterFarmRequest { farmID = open.ID, heroes = [.. game.Player.Heroes.Keys] });
        Assert.Equal((GCEnterFarmResult.EResult.Success, true), (entry.eResult, entry.HasExtraRewards));
        var had = game.Count(entry.reward!.contentID);
        // A client that repeats its report still hears success, but the item count below has grown
        // by one reward only.
        for (var reports = 0; reports < 3; reports++)
            Assert.True(Ask(new CGEndFarmRequest { farmID = open.ID, star = ThreeStars }).bSuccess);
        Assert.Equal(had + entry.reward.num, game.Count(entry.reward.contentID));
        // From the 200 of Prepare one EnterEnergy and one WinEnergy are gone, and the day counts
        // one rewarded win in spite of three reports.
        Assert.Equal((1, 200 - open.EnterEnergy - open.WinEnergy), (game.Avatar.OnGetDailyFarmRewardCount(open.farmType), game.Avatar.Energy));

        // The sweep uses up a rush item. The experience bonus of 50 is set to last until 60 past
        // the present time, so it is in force during the sweep.
        game.Player.Avatar.BagComponent.AddItemByNum(InitValueDefs.RushLevelItem, 1);
        (game.Avatar.MultiExp, game.Avatar.MultiExpValidTime) = (50, game.Avatar.Rules.Now + 60);
        var exp = game.Avatar.Exp;
        var hero = game.Player.Heroes[game.Avatar.OnGetHeroQueue(InitValueDefs.PveHeroQueueType)[0]];
        // The hero starts from level 9 without experience, so what it has after the sweep is the
        // raised SucHeroExp and nothing else.
        hero.OnSetLevel(9, 0);
        var sweep = Ask(new CGRushFarmRequest { farmID = open.ID });
        Assert.Equal(ACommonUtils.Raise(open.SucHeroExp, 50), hero.Exp);
        Assert.Equal((GCEnterFarmResult.EResult.Success, entry.reward.contentID), (sweep.eResult, sweep.lRewares[0].contentID));
        // The last entry of the sweep's rewards is the captain's experience. It has to name the
        // amount that was really added, which is why it is compared with the difference.
        Assert.Equal((InitValueDefs.ID_EXP, game.Avatar.Exp - exp), (sweep.lRewares[^1].contentID, sweep.lRewares[^1].num));
    }

    [Fact]
    public void A_lost_training_pays_for_the_enemies_who_fell_and_for_no_others()
    {
        Prepare(10);
        var ground = game.Tables.PVEStageFarmEndless.First();
        var waves = TrainingGrounds.Waves(ground);
        // cleared counts whole waves and fallen the enemies of the next one. (2, 1) pays the first
        // two waves and one enemy of the third. (0, 1000) pays no more than the first wave holds,
        // doubled by the bonus of 100. (1000, 1000) pays each wave that exists once.
        foreach (var (cleared, fallen, bonus, coins) in new[]
                 {
                     (2, 1, 0, waves[0].Count * waves[0].Coins + waves[1].Count * waves[1].Coins + waves[2].Coins),
                     (0, 1000, 100, waves[0].Count * waves[0].Coins * 2),
                     (1000, 1000, 0, waves.Sum(wave => wave.Count * wave.Coins)),
                 })
        {
            (game.Avatar.MultiGold, game.Avatar.MultiGoldValidTime) = (bonus, int.MaxValue);
            // Each case needs an entry of its own, because the report that follows closes the
            // fight.
            Ask(new CGEnterFarmRequest { farmID = ground.ID });
            var gold = game.Avatar.Gold;
            Ask(new CGEndFarmRequest { farmID = ground.ID, star = -1, monsterKilledGroup = cleared, monsterKilledInLastScene = fallen });
            // The daily multiplier comes on top of the bonus that is already part of coins.
            Assert.Equal(gold + coins * ground.DailyBoostMultipler, game.Avatar.Gold);
        }

        // Star -1 is a defeat, so coins were paid but no progress was written.
        Assert.Null(game.Player.Stages[ground.ID]);
    }

    [Fact]
    public void Only_three_stars_clear_a_floor_of_the_tower()
    {
        Prepare(12);
        // On the starting day the tower is closed, which shows as an answer without monsters.
        Assert.Empty(Ask(new CGEnterTowerRequest()).monsters);

        // Whoever waits behind the closed door is gone when it opens, so nobody pays for others.
        var ticket = game.World.Rules.Items.GetRefreshTicketID();
        game.Avatar.BagComponent.AddItemByNum(ticket, 1);
        Ask(new CGRefreshTowerRequest { eType = CGRefreshTowerRequest.EType.Monsters });
        // The ticket can still be taken out of the bag, so the refresh behind the closed door has
        // not spent it.
        Assert.True(game.Avatar.BagComponent.RemoveItemByNum(ticket, 1));
        game.GoTo(new(2026, 8, 3, 12, 0, 0));

        var floor = Ask(new CGGetTowerInfoRequest());
        Assert.Equal((5, 2), (floor.monsters.Count, floor.debuffs.Count));
        // Without a ticket a refresh answers with the same monsters; the next one has a ticket to
        // spend and must bring others.
        Assert.Equal(floor.monsters, Ask(new CGRefreshTowerRequest { eType = CGRefreshTowerRequest.EType.Monsters }).lResult);
        game.Avatar.BagComponent.AddItemByNum(ticket, 1);
        var other = Ask(new CGRefreshTowerRequest { eType = CGRefreshTowerRequest.EType.Monsters }).lResult;
        Assert.NotEqual(floor.monsters, other);

        // Whom a ticket has sent away is not back the next morning.
        game.GoTo(new(2026, 8, 4, 12, 0, 0));
        Assert.Equal(other, Ask(new CGGetTowerInfoRequest()).monsters);

        // 999 is not on offer, so the server falls back to the first of the two debuffs instead of
        // refusing the entry.
        var entry = Ask(new CGEnterTowerRequest { debuff = 999 });
        Assert.Equal((floor.debuffs[0], other.Count), (entry.debuff, entry.monsters.Count));
        Assert.Equal(other, entry.monsters);
        // The defeat closes the fight. The victory reported after it has no entry of its own, and
        // the floor stays at 0.
        Ask(new CGEndTowersRequest { star = -1, costTime = 50 });
        Ask(new CGEndTowersRequest { star = ThreeStars, costTime = 50 });
        Assert.Equal(0, game.Avatar.TowerFloor);

        Ask(new CGEnterTowerRequest { debuff = floor.debuffs[1] });
        var gold = game.Avatar.Gold;
        // Both reports are answered with floor 1, yet floor, time and gold move only once.
        for (var reports = 0; reports < 2; reports++)
            Assert.Equal(1, Ask(new CGEndTowersRequest { star = ThreeStars, costTime = 50 }).id);
        Assert.Equal((1, 50), (game.Avatar.TowerFloor, game.Avatar.TowerCostTime));
        Assert.Equal(gold + game.Tables.Tower.GetElement(1)!.rewards.Single(item => item.field1 == InitValueDefs.ID_GOLD).field2, game.Avatar.Gold);

        // Each month has a tower of its own.
        Ask(new CGEnterTowerRequest());
        // The fight began in August on floor 2 and is reported in September. The answer still
        // names that floor, but the new month keeps floor 0 and time 0.
        game.GoTo(new(2026, 9, 1, 12, 0, 0));
        Assert.Equal(2, Ask(new CGEndTowersRequest { star = ThreeStars, costTime = 50 }).id);
        Assert.Equal((0, 0), (game.Avatar.TowerFloor, game.Avatar.TowerCostTime));
        Assert.NotEqual(floor.monsters, Ask(new CGGetTowerInfoRequest()).monsters);
    }

    [Fact]
    public void Nobody_leads_in_the_tower_with_a_floor_of_last_month()
    {
        Neighbours.Settle(game.World);
        Prepare(60);
        game.GoTo(new(2026, 8, 3, 12, 0, 0));
        // Written directly instead of winning 79 floors; the one win that follows puts the player
        // ahead of the neighbours.
        game.Avatar.TowerFloor = 79;
        Ask(new CGEnterTowerRequest());
        Ask(new CGEndTowersRequest { star = ThreeStars, costTime = 50 });

        // A second captain asks for the ranks, so the player sends nothing in the new month and
        // his old floor must drop out without his help.
        var other = new TestSession(game.World);
        other.SignIn("4712", "device");
        other.MakeAvatar();
        Assert.Equal(game.Player.Id, Leader(31));
        Assert.Contains(Leader(32), Neighbours.Ids(game.World));

        string Leader(int day)
        {
            // Day 31 is the last of August and day 32 is counted on into 1 September: 1 August
            // plus 31 days.
            game.SetTime(new DateTime(2026, 8, 1).AddDays(day - 1));
            other.Ask(new CGGetRankRequest { rankType = (int)ERankType.Tower, targetRank = 1, count = 10 });
            return other.Last<GCGetRankResult>().lRanks[0].avatarID;
        }
    }

    [Fact]
    public void A_dungeon_opens_leg_by_leg_and_its_first_wins_of_a_day_bring_twice_as_much()
    {
        Prepare(20);
        var dungeon = game.Tables.EndlessDoungon.First(game.World.Rules.Items.IsEndlessDoungeonInTime);
        var closed = game.Tables.EndlessDoungon.First(row => !game.World.Rules.Items.IsEndlessDoungeonInTime(row));
        Assert.Empty(Ask(new CGEnterDungeonRequest { dungeonID = closed.ID }).monsters);
        // Stage 1 is refused with an empty list while stage 0 has not been won, even though the
        // dungeon is open.
        Assert.Empty(Ask(new CGEnterDungeonRequest { dungeonID = dungeon.ID, stage = 1 }).monsters);

        var limit = game.Avatar.vipData.DungeonDailyCount;
        // Runs start at 0 and go one past the limit. With a limit of 3, runs 0 to 2 would bring
        // double drops and run 3 the plain amount.
        for (var run = 0; run <= limit; run++)
        {
            game.Avatar.Energy = 200;
            // What the player is shown beforehand must be exactly whom he then meets.
            var seen = Ask(new CGGetDungeonEnemyRequest { dungeonID = dungeon.ID, stage = run });
            var entry = Ask(new CGEnterDungeonRequest { dungeonID = dungeon.ID, stage = run });
            Assert.Equal(seen.monsters, entry.monsters);
            Assert.Equal(5, entry.monsters.Count);
            Assert.Equal(dungeon.Drops[0].field2 * (run < limit ? 2 : 1), entry.lRewards[0].num);
            // A repeated report gets the same number of rewards in its answer, so a client that
            // missed the first can still show them.
            for (var reports = 0; reports < 2; reports++)
                Assert.Equal(entry.lRewards.Count, Ask(new CGEndDungeonRequest { dungeonID = dungeon.ID, stage = run, star = 2 }).lRewards.Count);
        }

        var progress = Ask(new CGEndlessDungeonRequest { dungeonID = dungeon.ID });
        // Stages 0 up to limit have been won, so the next one is limit + 1.
        Assert.Equal(limit + 1, progress.currentStageLvl);
        Assert.All(progress.stars, star => Assert.Equal(2, star));
    }

    [Fact]
    public void Memories_make_dreams_richer_and_a_dream_takes_half_a_day()
    {
        Prepare(10);
        var hero = game.Player.Heroes.Keys.First();
        var scene = game.World.Rules.Items.GetRootSoulMine(hero)!;
        // 999 is no hero of this player, and six times the same hero is no team; both are refused.
        // A 0 beside a real hero is accepted as an empty place.
        Assert.Equal(GCEnterSoulMineLevelResult.EResult.InvalidHero, Ask(new CGEnterSoulMineLevelRequest { id = scene.ID, heroes = [999] }).eResult);
        Assert.Equal(GCEnterSoulMineLevelResult.EResult.InvalidHero, Ask(new CGEnterSoulMineLevelRequest { id = scene.ID, heroes = [.. Enumerable.Repeat(hero, 6)] }).eResult);
        Assert.Equal(GCEnterSoulMineLevelResult.EResult.Success, Ask(new CGEnterSoulMineLevelRequest { id = scene.ID, heroes = [hero, 0] }).eResult);
        Assert.True(Ask(new CGEndSoulMineLevelRequest { id = scene.ID, star = ThreeStars }).bSuccess);
        var money = game.Avatar.Money;
        // The second request for the reward of the memory must not pay the diamonds again.
        for (var requests = 0; requests < 2; requests++)
            Ask(new CGReceiveSoulMineRewardRequest { id = scene.ID });
        Assert.Equal(money + scene.rewards.Single(item => item.field1 == InitValueDefs.ID_MONEY).field2, game.Avatar.Money);

        // The first request starts the dream with the maximum of the scene that was just won. The
        // second is refused because the hero is still dreaming.
        Assert.Equal(scene.resourceMaxCount1, Ask(new CGSetSoulMineHeroesRequest { id = hero }).info!.soulMineMaxCount);
        Assert.Equal(GCSetSoulMineHeroesResult.EResult.InvalidHero, Ask(new CGSetSoulMineHeroesRequest { id = hero }).eResult);
        // One minute past twelve hours the dream is over, so the same request now succeeds, and a
        // new dream begins at this moment.
        game.GoTo(TestWorld.Start.AddHours(12).AddMinutes(1));
        Assert.Equal(GCSetSoulMineHeroesResult.EResult.Success, Ask(new CGSetSoulMineHeroesRequest { id = hero }).eResult);
        Assert.Equal(scene.resourceMaxCount1 * 2, game.Count(scene.resource1));
        // The second dream began at 12 hours and 1 minute, so six hours and one minute of it have
        // passed. Giving it up pays half of the maximum and removes it.
        game.GoTo(TestWorld.Start.AddHours(18).AddMinutes(2));
        Assert.Equal(scene.resourceMaxCount1 / 2, Ask(new CGAbondonSoulMineGatherRequest { heroID = hero }).rewards.Single().num);
        Assert.Empty(game.Player.SoulMines.All);
    }
}
