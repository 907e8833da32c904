/*
 * Sails the expedition, from walking the roads between islands to fights, rewards and the
 * autopilot. Most tests put a voyage and a place straight into the player's state with
 * World.Change, then send move or fight requests and read the last result. The seed, level, star
 * and quality of a voyage fix its enemies, which makes a fight easy or hopeless as a test needs.
 * Wounds, cleared places and the position live on between requests, so the order of the steps
 * matters. The walk along the roads is tested by itself, without a world.
 */
using Server.Commands;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Server;

public sealed class ExpeditionTests : IDisposable
{
    readonly TestWorld game = new();

    /// <summary>
    /// The neighbours are settled before any voyage begins, so every test here starts in a peopled
    /// world.
    /// </summary>
    public ExpeditionTests() => Neighbours.Settle(game.World);

    public void Dispose() => game.Dispose();

    // The road from island 2 to 5 has the places 0 to 2.
    [Theory]
    [InlineData(2, 2, 5, 1, 50200, 1)]
    [InlineData(2, 2, 5, 3, 50202, 3)]
    [InlineData(2, 2, 5, 6, 5, 4)]
    [InlineData(50201, 2, 5, 1, 50202, 1)]
    [InlineData(50201, 2, 5, 2, 5, 2)]
    [InlineData(5, 5, 2, 1, 50202, 1)]
    [InlineData(50201, 5, 2, 1, 50200, 1)]
    [InlineData(50201, 5, 2, 9, 2, 2)]
    public void Roads_lead_from_place_to_place(int point, int from, int to, int steps, int end, int walked) =>
        Assert.Equal((end, walked), ExpeditionRoads.Walk(point, from, to, steps));

    [Fact]
    public void A_voyage_goes_on_over_days_until_the_last_island_is_reached()
    {
        // Heroes far above the enemies put in below, so that the whole voyage can be won.
        game.World.Change(game.Session, player =>
        {
            player.SetLevel(75);
            foreach (var hero in player.Heroes.Values)
            {
                hero.OnSetLevel(80);
                hero.Star = 8;
            }
        });
        var session = game.Session;
        // A function and not a stored avatar, so each use reads the state as it is at that moment.
        var avatar = () => game.Avatar;
        // No voyage has been started yet, and the dice stay at 0.
        session.Ask(new CGYuanzhengDiceRequest());
        Assert.Equal(0, session.Last<GCYuanzhengDiceResult>().dice);
        // A forced refresh with a difficulty lays out a new voyage, which begins at place 0.
        session.Ask(new CGRequestYuanZhengInfoRequest { bForceRefresh = true, difficulty = 1 });
        var map = session.Last<GCRequestYuanZhengInfoResult>();
        Assert.Equal((InitValueDefs.YuanZhengInfoCount, 1, 0), (map.lYuanZhengs.Count, avatar().YuanZhengPoints, avatar().YuanzhengCurPoint));

        // Strong as they are against these, one of them may fall; whoever has fallen stays out.
        game.World.Change(session, player => player.Voyages.Put(new() { seed = 3, level = 5, star = 1, quality = 1 }));
        var day = TestWorld.Start;
        for (var turn = 0; avatar().YuanZhengTotalCompleteCount == 0; turn++)
        {
            // Turns the endless loop of a stuck voyage into a failed test.
            Assert.True(turn < 300, "The voyage does not end");
            // Kept from before the move, because the check below asks about the place where the
            // turn began.
            var point = avatar().YuanzhengCurPoint;
            session.Ask(new CGYuanzhengMoveRequest { nextRoot = -1, bAuto = true });
            // Standing still has two causes. On a place not yet cleared the fight has to come
            // first; on a cleared one the day's throws are used up, and only the next day helps.
            if (session.Last<GCYuanzhengMoveResult>().data!.moveCount == 0 && avatar().lYuanzhengClearedEnemies.Contains(point))
                game.GoTo(day = day.AddDays(1));
            // Nothing to fight here, so the next turn sails on.
            if (avatar().lYuanzhengClearedEnemies.Contains(avatar().YuanzhengCurPoint))
                continue;
            // Leaves out the fallen, whose last health is 0. A hero without an entry has not been
            // hurt and counts as 1.
            session.Ask(new CGEnterYuanZhengLevelRequest { lHeroes = [.. game.Player.Heroes.Keys.Where(hero => avatar().dYuanZhengHeroLastHps.GetValueOrDefault(hero, 1) > 0)] });
            var fight = session.Last<GCEnterYuanZhengLevelResult>();
            Assert.Equal(GCEnterYuanZhengLevelResult.EResult.Success, fight.eResult);
            Assert.NotEmpty(fight.lRewards);
        }

        // Places are counted from 0, so the last one is the count less one.
        Assert.Equal(InitValueDefs.YuanZhengInfoCount - 1, avatar().YuanzhengCurPoint);
        for (var requests = 0; requests < 2; requests++)
            session.Ask(new CGReceiveYuanZhengRewardRequest { YuanZhengSlot = 13 });
        // Turns each answer into 0 for rewards and 1 for none: the first request pays and the
        // second brings nothing.
        Assert.Equal([0, 1], session.Sent.OfType<GCReceiveYuanZhengRewardResult>().Select(answer => answer.lRewards.Count > 0 ? 0 : 1));
        session.Ask(new CGRequestYuanZhengInfoRequest());
        map = session.Last<GCRequestYuanZhengInfoResult>();
        Assert.True(map.lYuanZhengs[13].ReceivedRewards);
        Assert.Empty(map.yuanzhengPaths);
    }

    [Fact]
    public void A_fight_counts_only_for_the_voyage_that_it_was_begun_on()
    {
        var session = game.Session;
        // Holds the second half of the fight, which books the result, until the test lets it go.
        Action? finish = null;
        game.World.Change(session, player =>
        {
            player.SetLevel(75);
            foreach (var hero in player.Heroes.Values)
                hero.OnSetLevel(80);
        });
        Sail();
        // Takes the place of the workers: it runs the fight at once but only stores the action
        // that comes back. That opens a gap between fighting and booking in which a new voyage can
        // begin.
        game.World.Workers = work => finish = work();
        session.Ask(new CGEnterYuanZhengLevelRequest { lHeroes = [.. game.Player.Heroes.Keys] });
        // The new voyage stands on the same island as the old one, so the place alone cannot tell
        // them apart.
        Sail();
        finish!();
        // The late result is answered with Finished, pays nothing and must not clear the island of
        // the new voyage.
        Assert.Equal((GCEnterYuanZhengLevelResult.EResult.Finished, 0), (session.Last<GCEnterYuanZhengLevelResult>().eResult, session.Last<GCEnterYuanZhengLevelResult>().lRewards.Count));
        Assert.DoesNotContain(1, game.Avatar.lYuanzhengClearedEnemies);

        void Sail()
        {
            session.Ask(new CGRequestYuanZhengInfoRequest { bForceRefresh = true, difficulty = 1 });
            game.World.Change(session, static player => player.Avatar.YuanzhengCurPoint = 1);
        }
    }

    [Fact]
    public void Presents_that_the_autopilot_finds_are_told()
    {
        const int Throws = 40;
        var session = game.Session;
        game.World.Change(session, static player => player.SetLevel(75));
        session.Ask(new CGRequestYuanZhengInfoRequest { bForceRefresh = true, difficulty = 1 });
        // Every item that some face of the dice can bring, each named once, so that what the
        // player owns can be compared item by item.
        var presents = game.Tables.YuanZhengDice.SelectMany(static face => face.reward).Select(static item => item.field1).Distinct().ToList();
        var before = presents.ConvertAll(item => game.Player.Owned(item));
        for (var turn = 0; turn < Throws; turn++)
        {
            // Puts the player back to the start before each throw. Otherwise the voyage would move
            // on to a fight or the day's throws would run out.
            game.World.Change(session, static player => (player.Avatar.YuanzhengCurPoint, player.Avatar.YuanzhengLastStep, player.Avatar.YuanzhengDiceCount) = (0, 0, 0));
            session.Ask(new CGYuanzhengMoveRequest { nextRoot = -1, bAuto = true });
        }

        // A lookup gives an empty group for an item that was never told, so its sum is 0 and no
        // key can be missing.
        var told = session.Sent.OfType<GCReceiveItemNotify>().SelectMany(static news => news.items).ToLookup(static item => item.contentID, static item => (long)item.num);
        // Without this, 40 throws that brought nothing would pass as 0 equal to 0.
        Assert.NotEmpty(told);
        // What was added to the bag has to be exactly what the notices named, no more and no less.
        Assert.Equal(presents.Select((item, place) => game.Player.Owned(item) - before[place]), presents.Select(item => told[item].Sum()));
    }

    [Fact]
    public void A_lost_fight_leaves_wounds_on_both_sides()
    {
        var session = game.Session;
        game.World.Change(session, player =>
        {
            foreach (var hero in player.Heroes.Values)
                hero.Level = Openings.ExpeditionHeroLevel;
            // Enemies of level 60 against heroes at the level where expeditions open, so the
            // defeat is certain.
            player.Voyages.Put(new() { seed = 3, level = 60, star = 3, quality = 3 });
            player.Avatar.YuanzhengCurPoint = 1;
        });
        var heroes = game.Player.Heroes.Keys.ToList();
        session.Ask(new CGEnterYuanZhengLevelRequest { lHeroes = heroes });
        // The defenders are side B, so this is a defeat for the player.
        Assert.Equal((int)Shared.Battle.BATTLE_SIDE.B, session.Last<GCEnterYuanZhengLevelResult>().result!.winSide);
        session.Ask(new CGEnterYuanZhengLevelRequest { lHeroes = heroes });
        // The same heroes cannot try again at once, as the first fight has left them without
        // health.
        Assert.Equal(GCEnterYuanZhengLevelResult.EResult.HeroLowHp, session.Last<GCEnterYuanZhengLevelResult>().eResult);
        session.Ask(new CGRequestYuanZhengInfoRequest());
        // The map is asked for anew, so the wounds of the enemies are seen as the server kept
        // them.
        Assert.Contains(session.Last<GCRequestYuanZhengInfoResult>().lYuanZhengs[1].lHeroes, hero => hero.lastHp < hero.maxHp);
    }

    /// <summary>A fight against nobody cannot be shown.</summary>
    [Fact]
    public void A_defence_that_fell_with_its_attackers_has_somebody_left()
    {
        var session = game.Session;
        game.World.Change(session, player =>
        {
            player.Voyages.Put(new() { seed = 3, level = 5, star = 1, quality = 1 });
            player.Avatar.YuanzhengCurPoint = 1;
            foreach (var hero in player.Heroes.Values)
                hero.Level = Openings.ExpeditionHeroLevel;
        });
        // Asks for the map only to learn who defends island 1, as the wounds below need their ids.
        session.Ask(new CGRequestYuanZhengInfoRequest());
        var enemies = session.Last<GCRequestYuanZhengInfoResult>().lYuanZhengs[1].lHeroes;
        // The same seed, level, star and quality bring back the same enemies, now all marked as
        // fallen: each pair sets only the id and leaves its other half at the default. The point
        // ties the wounds to island 1.
        game.World.Change(session, player => player.Voyages.Put(new() { seed = 3, level = 5, star = 1, quality = 1, point = 1, wounds = [.. enemies.Select(enemy => new IntIntPair { Left = enemy.contentID })] }));
        session.Ask(new CGEnterYuanZhengLevelRequest { lHeroes = [.. game.Player.Heroes.Keys] });
        // One defender is put back, so that the fight has somebody on the other side.
        Assert.Single(session.Last<GCEnterYuanZhengLevelResult>().result!.heroBInit);
    }

    [Fact]
    public void The_autopilot_leaves_the_order_of_skills_for_the_next_voyage_when_somebody_has_fallen()
    {
        const int queue = InitValueDefs.YuanZhengHeroQueueType;
        var heroes = game.Player.Heroes.Keys.Take(2).ToList();
        // One entry for each hero, divided by commas, in the same form that HeroSkillQueueToString
        // gives back, so the two texts can be compared.
        var plan = $"{heroes[0]}:1:0:0,{heroes[1]}:2:0:0";
        game.World.Change(game.Session, player =>
        {
            foreach (var hero in player.Heroes.Values)
                hero.Level = Openings.ExpeditionHeroLevel;
            player.Voyages.Put(new() { seed = 3, level = 60, star = 3, quality = 3 });
            player.Avatar.YuanzhengCurPoint = 1;
            // The heroes are set into their slots before the plan that speaks of them is stored.
            foreach (var (slot, hero) in heroes.Index())
                player.Avatar.OnSetHeroContentIDFromSlot(slot, hero, queue);
            player.Avatar.SetHeroesSkillsQueue(queue, plan);
            // The second hero has fallen, though the stored plan still names them.
            player.Avatar.SetYuanZhengHeroLastHp([KeyValuePair.Create(heroes[1], 0)]);
        });
        // As the autopilot would ask: the fallen hero's slot holds 0 and no order of skills is
        // sent along.
        game.Session.Ask(new CGEnterYuanZhengLevelRequest { lHeroes = [heroes[0], 0], HeroesSkillsQueue = "", bAuto = true });
        Assert.Equal(GCEnterYuanZhengLevelResult.EResult.Success, game.Session.Last<GCEnterYuanZhengLevelResult>().eResult);
        // The plan must still name both heroes. Storing the shorter one of this fight would lose
        // the second hero's part for the next voyage.
        Assert.Equal(plan, AAvatarCommon.HeroSkillQueueToString(game.Avatar.GetHeroesSkillsQueue(queue)));
    }

    // Island 6 offers 300432 and 300434, island 1 nothing.
    [Theory]
    [InlineData(6, 300433, true, true)]
    [InlineData(6, 300433, false, false)]
    [InlineData(6, 300434, false, true)]
    [InlineData(1, 300433, true, false)]
    public void The_autopilot_plays_the_chosen_mischief_wherever_there_is_any(int island, int skill, bool isAutomatic, bool isPlayed)
    {
        // Each case differs only in the island, the skill and who plays, so those alone decide
        // whether the mischief appears.
        game.World.Change(game.Session, player =>
        {
            foreach (var hero in player.Heroes.Values)
                hero.Level = Openings.ExpeditionHeroLevel;
            player.Voyages.Put(new() { seed = 3, level = 60, star = 3, quality = 3 });
            (player.Avatar.YuanZhengDifficulty, player.Avatar.YuanzhengCurPoint) = ((int)ExpeditionDifficulty.Hell, island);
        });
        game.Session.Ask(new CGEnterYuanZhengLevelRequest { lHeroes = [.. game.Player.Heroes.Keys], startSkillB = skill, bAuto = isAutomatic });
        // The skill is looked for by its number in the text of the fight. By hand only a skill
        // that the island offers is played, so 300434 counts on island 6 and 300433 does not. The
        // autopilot gets 300433 there all the same, but nothing on island 1, which offers none.
        Assert.Equal(isPlayed, game.Session.Last<GCEnterYuanZhengLevelResult>().result!.actions.Contains($"{skill}", StringComparison.Ordinal));
    }
}
