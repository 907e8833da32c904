/*
 * Checks the contests between captains: the arena with its brackets, the places for three teams,
 * duels, replays and weekly pay. Each test starts with settled neighbours and a player of level
 * 25, and most send requests through a TestSession and read its last answer. A challenge names
 * only a rank, so the server holds it against what the challenger was last shown, and tests ask
 * for a list or for the best before they fight. World.Change sets up strength, counts and rests
 * that would take long to play for, while GoTo and SetTime move the clock past rests, days and
 * weeks.
 */
using Game.Tests.Api;
using Server.World;
using Shared.Net.Packets;
using Shared.Tables;
using Testing;
using Xunit;
using EResult = Shared.Net.Packets.GCArenaChallengeResult.EResult;

namespace Game.Tests.Server;

public sealed class ArenaTests : IDisposable
{
    readonly TestWorld game = new();

    /// <summary>
    /// xUnit makes a new instance for each test, so places won in one test are never seen by
    /// another.
    /// </summary>
    public ArenaTests()
    {
        Neighbours.Settle(game.World);
        game.World.Change(game.Session, static player => player.SetLevel(25));
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void Who_wins_takes_the_place_of_the_loser_and_beyond_the_guard_lies_the_next_bracket()
    {
        game.Session.Ask(new CGSelectArenaListRequest());
        var list = game.Session.Last<GCSelectArenaListResult>();
        Assert.Equal((int)EBracket.Novel, list.bracket);
        Assert.All(list.lArenaInfo, other => Assert.True(other.rank < list.myRank && other.lDefenceHeroes.Count > 0));
        var scene = game.Tables.SceneList.First().ID;
        // One place behind the best on the list, so that target - 1 is still ahead and can be
        // challenged after the win.
        var target = list.lArenaInfo.MinBy(other => other.rank)!.rank + 1;
        Assert.Equal(EResult.NoHeroInQueue, Challenge(target));

        // Strong enough to beat anybody here.
        var heroes = game.Player.Heroes.Keys.ToList();
        // Strength comes before the queue is set, and the first challenge above was refused only
        // for want of a team.
        game.World.Change(game.Session, player =>
        {
            player.Avatar.Level = 60;
            foreach (var hero in player.Heroes.Values)
            {
                hero.OnSetLevel(60);
                hero.Star = 8;
            }
        });
        game.Session.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.ArenaHeroQueueType, heroes = heroes });
        Assert.Equal(EResult.Success, Challenge(target));
        var answer = game.Session.Last<GCArenaChallengeResult>();
        // The winner stands exactly on the rank of the loser, and side 1 is the challenger. A win
        // at an ordinary place does not lead to the next bracket.
        Assert.Equal((1, target, false), (answer.pvpResult!.winSide, answer.myRank, answer.isEnterNewBracket));
        // Right after a fight the team rests, so even a rank that could be challenged is refused.
        Assert.Equal(EResult.InCold, Challenge(target - 1));

        // The log shows the very same battle again.
        game.Session.Ask(new CGArenaLogRequest());
        var log = Assert.Single(game.Session.Last<GCArenaLogResult>().lLogs);
        game.Session.Ask(new CGArenaLogDetailRequest { arenaLogID = log.logID });
        Assert.Equal(answer.pvpResult.actions, game.Session.Last<GCArenaLogDetailResult>().result!.actions);

        // The guard can be challenged by those who have seen him among the best.
        game.GoTo(TestWorld.Start.AddMinutes(11));
        // The rest is over after eleven minutes. What is missing is a look at rank 1, so the same
        // challenge passes once the best have been listed.
        Assert.Equal(EResult.SystemError, Challenge(1));
        LookAtTheBest(game.Session);
        Assert.Equal(EResult.Success, Challenge(1));
        answer = game.Session.Last<GCArenaChallengeResult>();
        Assert.Equal(((int)EBracket.Growth, true), (answer.myBracket, answer.isEnterNewBracket));

        // So many battles a day; a ticket brings them back.
        game.World.Change(game.Session, player => player.Avatar.ArenaDailyChallengeCount = player.Avatar.vipData.pvpReplay);
        // Three hours later there is no rest, so the refusal comes from the count alone, which was
        // set to the day's limit.
        game.GoTo(TestWorld.Start.AddHours(3));
        // The player is in a new bracket now, so its best have to be looked up anew before rank 2
        // can be challenged.
        LookAtTheBest(game.Session);
        Assert.Equal(EResult.NoChallengeCount, Challenge(2));
        game.World.Change(game.Session, player => player.Avatar.BagComponent.AddItemByNum(110128, 2));
        // The first order spends one of the two tickets and brings the battles back. The second
        // finds nothing to bring back and leaves the other ticket in the bag.
        for (var order = 0; order < 2; order++)
            game.Session.Ask(new CGBuyArenaCountRequest());
        Assert.Equal(1, game.Avatar.BagComponent.GetItemCountsByContentID(110128));
        Assert.Equal(EResult.Success, Challenge(2));

        EResult Challenge(int rank)
        {
            game.Session.Ask(new CGArenaChallengeRequest { rank = rank, sceneID = scene });
            return game.Session.Last<GCArenaChallengeResult>().eResult;
        }
    }

    [Fact]
    public void A_place_that_somebody_else_has_taken_has_to_be_looked_up_again()
    {
        var other = new TestSession(game.World);
        other.SignIn("4712", "other device");
        other.MakeAvatar();
        Strengthen(game.Session, 60);
        Strengthen(other, 60);
        game.Session.Ask(new CGSelectArenaListRequest());
        // The request is made while the list is fresh and sent only after the other captain has
        // taken that place.
        var challenge = new CGArenaChallengeRequest { rank = game.Session.Last<GCSelectArenaListResult>().lArenaInfo[1].rank, sceneID = game.Tables.SceneList.First().ID };
        other.Ask(new CGSelectArenaListRequest());
        other.Ask(challenge);
        Assert.Equal(EResult.Success, other.Last<GCArenaChallengeResult>().eResult);
        // The rank is the same but somebody else holds it, so the player would fight a captain he
        // was never shown. After a new list the very same request is accepted.
        game.Session.Ask(challenge);
        Assert.Equal(EResult.SystemError, game.Session.Last<GCArenaChallengeResult>().eResult);
        game.Session.Ask(new CGSelectArenaListRequest());
        game.Session.Ask(challenge);
        Assert.Equal(EResult.Success, game.Session.Last<GCArenaChallengeResult>().eResult);
    }

    [Fact]
    public void Patrons_may_end_their_team_s_rest_and_pay_only_while_there_is_one()
    {
        // Puts the team to rest without a fight, so that the answer below depends on the VIP level
        // alone.
        game.World.Change(game.Session, player => player.Avatar.ArenaDailyChallengeColdEndTime = game.World.Rules.Now);
        game.Session.Ask(new CGClearArenaColdTimeRequest());
        Assert.Equal(GCClearArenaColdTimeResult.EResult.LowVip, game.Session.Last<GCClearArenaColdTimeResult>().eResult);
        // Adds just the experience that VIP level 1 asks for.
        game.World.Change(game.Session, static player => player.AddVipExp(player.Tables.VIPData.GetElement(1)!.vipExp));
        var diamonds = game.Avatar.Money;
        // The first order ends the rest and costs ArenaRestPrice. The second also answers success,
        // but with no rest left it takes no diamonds.
        for (var order = 0; order < 2; order++)
            game.Session.Ask(new CGClearArenaColdTimeRequest());
        Assert.Equal((GCClearArenaColdTimeResult.EResult.Success, 0), (game.Session.Last<GCClearArenaColdTimeResult>().eResult, game.Avatar.ArenaChallengeColdTime));
        Assert.Equal(diamonds - InitValueDefs.ArenaRestPrice, game.Avatar.Money);
    }

    [Fact]
    public void Two_of_three_teams_win_a_place()
    {
        game.Session.Ask(new CGGet3v3ForChallengeRequest());
        var list = game.Session.Last<GCGet3v3ForChallengeResult>().lCells;
        Assert.All(list, other => Assert.Equal(3, other.lHeroeGroups.Count(team => team.lHeroes.Count > 0)));
        // The largest rank number is the lowest place on the list. The result below shows it right
        // in front of the player, since the loser falls by one place only.
        var target = list.MaxBy(other => other.rank)!;

        // Nobody can be in two teams, and those who change places all stay.
        var heroes = game.Player.Heroes.Keys.ToList();
        // The first round puts heroes 0, 1 and 2 into the three teams, the second 1, 2 and 0. In
        // the second round each hero asked for is still in another team, so the two have to change
        // places.
        foreach (var order in new[] { new[] { 0, 1, 2 }, [1, 2, 0] })
            for (var team = 0; team < 3; team++)
                game.Session.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.Pvp3V3QueueType_1 + team, heroes = [heroes[order[team]]] });
        // Every team has one hero, so the sum of its queue is that hero's id; a lost or doubled
        // hero would change it.
        Assert.Equal([heroes[1], heroes[2], heroes[0]], Enumerable.Range(InitValueDefs.Pvp3V3QueueType_1, 3).Select(queue => game.Avatar.OnGetHeroQueue(queue).Sum()));
        game.World.Change(game.Session, player =>
        {
            foreach (var hero in player.Heroes.Values)
            {
                hero.OnSetLevel(90);
                hero.Star = 8;
            }
        });
        // Rank and captain must belong together. One rank further up with the same captain is
        // answered as if the places had changed in the meantime.
        game.Session.Ask(new CGChallenge3v3BeginRequest { rank = target.rank - 1, avatarID = target.avatarID });
        Assert.Equal(GCChallenge3v3BeginResult.EResult.RankChanged, game.Session.Last<GCChallenge3v3BeginResult>().eResult);
        game.Session.Ask(new CGChallenge3v3BeginRequest { rank = target.rank, avatarID = target.avatarID });
        var end = game.Session.Last<GCChallenge3v3EndResult>();
        // The winner gets the rank of the target, and the loser is now one place behind.
        Assert.Equal((true, target.rank, target.rank + 1), (end.bWin, game.Avatar.Arena3V3Rank, game.World.Find(target.avatarID).Avatar.Arena3V3Rank));
        game.Session.Ask(new CGGet3V3LogsRequest());
        Assert.True(Assert.Single(game.Session.Last<GCGet3V3LogsResult>().cells).attackerWin);
    }

    [Fact]
    public async Task A_server_works_out_the_fight_beside_the_world()
    {
        // Here a server with its own world runs and the client reaches it by port, unlike the
        // other tests, which call the world directly.
        using var server = new LocalServer();
        server.Do(() => Neighbours.Settle(server.World));
        using var client = new LightClient();
        await client.Connect(server.Port);
        var fighter = await client.SignIn("fighter");
        server.Do(() => server.World.Change(fighter, static player => player.SetLevel(10)));
        // The hero ids are read from the world of this test class, so a new captain on the other
        // server has to own the same heroes.
        await client.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.ArenaHeroQueueType, heroes = [.. game.Player.Heroes.Keys] });
        // The list gives the player's own rank, and the one just ahead is challenged.
        var challenge = new CGArenaChallengeRequest { rank = (await client.Ask(new CGSelectArenaListRequest())).myRank - 1, sceneID = game.Tables.SceneList.First().ID };
        var fight = await client.Ask(challenge);
        Assert.Equal(EResult.Success, fight.eResult);
        // The rest has begun with the first fight, so its result has reached the world by the time
        // the client has its answer.
        Assert.Equal(EResult.InCold, (await client.Ask(challenge)).eResult);
        var log = Assert.Single((await client.Ask(new CGArenaLogRequest())).lLogs);
        Assert.Equal(fight.pvpResult!.actions, (await client.Ask(new CGArenaLogDetailRequest { arenaLogID = log.logID })).result!.actions);
    }

    [Fact]
    public void A_duel_that_the_client_fights_is_paid_once()
    {
        game.Session.Ask(new CGSelectArenaListRequest());
        var other = game.Session.Last<GCSelectArenaListResult>().lArenaInfo[0];

        // Who hears nothing of a duel that was to begin asks once more.
        for (var attempt = 0; attempt < 2; attempt++)
            game.Session.Ask(new CGChallengePvpBeginRequest { avatarID = other.avatarID, bonusCount = 3 });
        // The repeated request still brings the heroes of the opponent, so a client that missed
        // the first answer can begin.
        Assert.NotEmpty(game.Session.Last<GCChallengePvpBeginResult>().heroes!.lHeroes);
        // Two requests for the same duel count as one of the day's challenges.
        Assert.Equal(1, game.Avatar.ArenaDailyChallengeCount);
        // The first report pays and closes the duel, and the second must leave pscore at one
        // reward.
        for (var report = 0; report < 2; report++)
            game.Session.Ask(new CGChallengePvpEndRequest { bonusCount = 3 });
        Assert.Equal(game.Tables.RewardConfig.GetElement(5)!.reward[0].field2, game.Avatar.GetInt64ParamValue("pscore"));
        Assert.NotEqual(0, game.Avatar.GetInt64ParamValue("dscore1"));
    }

    [Fact]
    public void A_week_pays_for_its_last_places_once_and_days_tell_who_is_new()
    {
        game.Session.Ask(new CGSelectArenaListRequest());
        game.Session.Ask(new CGGetRankRequest { rankType = (int)ERankType.Arena, targetRank = 1, count = 20, arg = (int)EBracket.Novel });
        var board = game.Session.Last<GCGetRankResult>().lRanks;
        // The board is as long as the player's rank, so he is the last on it, and everybody on it
        // already had a place the day before.
        Assert.Equal((game.Avatar.BracketRank, true), (board.Count, board.All(entry => entry.yesterdayRank > 0)));
        game.World.Change(game.Session, player => (player.Avatar.realtimeBracket, player.Avatar.realtimeScore) = (2, 1));

        // Sunday, with somebody who has come only today; then the new week.
        game.GoTo(new(2026, 7, 19, 12, 0, 0));
        // One mail is there before the week ends, and the check of the prizes below skips it.
        Assert.Single(game.Player.Mails.All);
        var newcomer = new TestSession(game.World);
        newcomer.SignIn("4712", "other device");
        newcomer.MakeAvatar();
        newcomer.Ask(new CGSelectArenaListRequest());
        newcomer.Ask(new CGGetRankRequest { rankType = (int)ERankType.Arena, targetRank = 1, count = 20, arg = (int)EBracket.Novel });
        // Only the captain who came today has 0 as yesterday's rank, which is how the board marks
        // a new one.
        Assert.Equal([newcomer.Player!.Id], newcomer.Last<GCGetRankResult>().lRanks.Where(entry => entry.yesterdayRank == 0).Select(entry => entry.avatarID));
        // Monday and Tuesday of the new week. The first visit brings the arena and duel mails, and
        // the second must not bring them again.
        for (var visit = 0; visit < 2; visit++)
            game.GoTo(new(2026, 7, 20 + visit, 8, 0, 0));
        Assert.Equal([("ArenaReward_8", "1005,200|1002,20|110128,1"), ("DuelReward_6", "1005,450|1002,60|110128,3")],
            game.Player.Mails.All.Skip(1).Select(mail => (mail.subject, mail.sAttachment)));
        // The new week takes the realtime bracket from 2 back to 1 and the score from 1 to 0.
        Assert.Equal((1, 0), (game.Avatar.realtimeBracket, game.Avatar.realtimeScore));

        // Whoever was away meanwhile is paid for each week, also by a server that has started anew.
        var (absent, known) = (newcomer.Player!.Id, newcomer.Player.Mails.All.Count);
        // Since the newcomer's Sunday two weeks have begun, on the 20th and the 27th, so two arena
        // mails are due.
        game.GoTo(new(2026, 7, 27, 8, 0, 0));
        // Shares only rules, store and log with the first world, so what it knows of the absent
        // captain has to come from there.
        var later = new GameWorld(game.World.Rules, game.World.Store, game.World.Log);
        // The change itself does nothing; the captain only has to be touched for the missing weeks
        // to be paid.
        later.Change(absent, static _ => { });
        Assert.Equal(2, later.Find(absent).Mails.All.Skip(known).Count(static mail => mail.content == "Mail_ArenaWeek"));

        // Beyond the last place on the list of rewards there is none.
        var tables = typeof(GameTables).GetProperties().Select(table => table.GetValue(game.Tables)).OfType<ZOR_Table_Base>();
        // The other tables stay as they are, and the rewards shrink to one row for ranks up to 10.
        // The player's place lies beyond it, so the next Monday brings no mail.
        game.World.Rules.Items = new(new(tables) { ArenaRankReward = [new() { id = 1, rankSection = 10 }] }, game.World.Rules.Clock);
        known = game.Player.Mails.All.Count;
        game.GoTo(new(2026, 8, 3, 8, 0, 0));
        Assert.Equal(known, game.Player.Mails.All.Count);
    }

    [Fact]
    public void The_shadow_of_whoever_passed_guards_the_bracket_until_it_has_earned_its_prize()
    {
        // Strong heroes beat the guard in one fight, and what stays behind on rank 1 is the
        // player's shadow.
        Strengthen(game.Session, 60);
        var scene = game.Tables.SceneList.First().ID;
        LookAtTheBest(game.Session);
        game.Session.Ask(new CGArenaChallengeRequest { rank = 1, sceneID = scene });
        Assert.True(game.Session.Last<GCArenaChallengeResult>().isEnterNewBracket);

        var follower = new TestSession(game.World);
        follower.SignIn("4712", "other device");
        follower.MakeAvatar();
        // At level 1 the follower loses each time, so the shadow is never driven out and its
        // defences add up.
        Strengthen(follower, 1);
        var prize = game.Tables.BracketDefendReward.First();
        for (var day = 0; day < prize.TimesDefend; day++)
        {
            // One challenge a day, which also lets the rest of the day before run out.
            game.SetTime(TestWorld.Start.AddDays(day));
            follower.Ask(new CGSelectArenaListRequest { targetRank = 1, rankCount = 1 });
            var guard = Assert.Single(follower.Last<GCSelectArenaListResult>().lArenaInfo);
            // The list is read before the day's challenge, so the count is 0 on the first day, 1
            // on the second and so on.
            Assert.Equal((game.Player.Id, true, day), (guard.avatarID, guard.IsShadow, guard.defendCount));
            follower.Ask(new CGArenaChallengeRequest { rank = 1, sceneID = scene });
            // Side 2 is the defender, so the shadow has held its place.
            Assert.Equal(2, follower.Last<GCArenaChallengeResult>().pvpResult!.winSide);
        }

        Assert.Equal(prize.Title, game.Player.Mails.All.Last().subject);
        // After the last defence the prize has been mailed and the shadow has gone, so rank 1 is
        // held by somebody who is none.
        follower.Ask(new CGSelectArenaListRequest { targetRank = 1, rankCount = 1 });
        Assert.False(follower.Last<GCSelectArenaListResult>().lArenaInfo[0].IsShadow);
    }

    [Fact]
    public void Replays_are_for_those_who_fought_and_for_the_best_of_the_bracket()
    {
        Strengthen(game.Session, 60);
        game.Session.Ask(new CGSelectArenaListRequest());
        var target = game.Session.Last<GCSelectArenaListResult>().lArenaInfo.MinBy(other => other.rank)!;
        game.Session.Ask(new CGArenaChallengeRequest { rank = target.rank, sceneID = game.Tables.SceneList.First().ID });
        var fight = game.Session.Last<GCArenaChallengeResult>().pvpResult!;
        var spectator = new TestSession(game.World);
        spectator.SignIn("4712", "other device");
        spectator.MakeAvatar();
        spectator.Ask(new CGGetBracketTopLogsRequest());
        var log = Assert.Single(spectator.Last<GCGetBracketTopLogsResult>().lLogs);
        // The log keeps the rank that the attacker has won, not the one he came from.
        Assert.Equal(target.rank, log.attacker!.rank);
        // The spectator did not fight, but he is in the same bracket and may watch its best.
        Assert.Equal(fight.actions, Watch(spectator));

        // Whoever has gone on sees the fights of the next bracket.
        Strengthen(spectator, 60);
        LookAtTheBest(spectator);
        // This win takes the spectator into the next bracket, and the replay of the old one is
        // closed to him. The player who fought it can still watch.
        spectator.Ask(new CGArenaChallengeRequest { rank = 1, sceneID = game.Tables.SceneList.First().ID });
        Assert.Null(Watch(spectator));
        Assert.Equal(fight.actions, Watch(game.Session));

        // Gives null when the server sends no result, so a refusal can be told from a replay.
        string? Watch(TestSession session)
        {
            session.Ask(new CGArenaLogDetailRequest { arenaLogID = log.logID });
            return session.Last<GCArenaLogDetailResult>().result?.actions;
        }
    }

    /// <summary>
    /// Asks for the best of the bracket that the player is in at that moment. It has to come before
    /// a challenge to rank 1 and again after each change of bracket.
    /// </summary>
    static void LookAtTheBest(TestSession session) => session.Ask(new CGGetRankRequest { rankType = (int)ERankType.Arena, targetRank = 1, count = 10, arg = (int)session.Player!.Avatar.Bracket });

    /// <summary>
    /// Makes a team ready to fight, with the captain at level 60 in any case and only the heroes at
    /// the given level. Above level 1 they also get 8 stars; with level 1 they keep their own and
    /// stay weak.
    /// </summary>
    void Strengthen(TestSession session, int level)
    {
        game.World.Change(session, player =>
        {
            player.Avatar.Level = 60;
            foreach (var hero in player.Heroes.Values)
            {
                hero.OnSetLevel(level);
                hero.Star = level > 1 ? 8 : hero.Star;
            }
        });
        // Set last and through the session, since a challenge without a team in this queue is
        // refused.
        session.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.ArenaHeroQueueType, heroes = [.. session.Player!.Heroes.Keys] });
    }
}
