/*
 * Plays real-time duels through the hall of a test world, from the queue to the last bout.
 * Sessions set a hero queue and enqueue, Hall.Advance moves the matches on, and the outcome is
 * read from the messages each session was sent and from the avatars. Nothing moves by itself: Play
 * repeats the ready answers and the steps until a condition holds. Tests make a player absent by
 * disconnecting the session or by leaving it out of Play. A returning player is a new TestSession
 * that signs in with the same account and selects the same avatar.
 */
using Server.World;
using Shared.Battle.Script;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;
using EInvitation = Shared.Net.Packets.CGRealTimeInviteRequest.EType;
using EInvited = Shared.Net.Packets.GCRealTimeInviteResult.EResult;
using EResult = Shared.Net.Packets.GCRealtimeBattleEnqueueResult.EResult;
using ESession = Shared.Net.Packets.RealtimeSessionInform.ESession;

namespace Game.Tests.Server;

public sealed class DuelTests : IDisposable
{
    /// <summary>
    /// Milliseconds of match time that one call of Advance lets pass.
    /// </summary>
    const int Step = 100;

    readonly TestWorld game = new();

    /// <summary>
    /// Settles the neighbours before each test, as somebody who finds no other player is matched
    /// with one of them.
    /// </summary>
    public DuelTests() => Neighbours.Settle(game.World);

    public void Dispose() => game.Dispose();

    /// <summary>Somebody else, who looks for a duel together with the player.</summary>
    TestSession Meet()
    {
        // A second account with its own avatar. Both enter without insisting on players, and no
        // time passes here, so the match itself is only made at the caller's next Advance.
        var other = new TestSession(game.World);
        other.SignIn("4712", "other");
        other.MakeAvatar();
        Enter(game.Session);
        Enter(other);
        return other;
    }

    /// <summary>
    /// Brings the player to level 18 and fills the duel queue with all the heroes before asking for
    /// a match. The answer tells only whether the wish was taken, as the opponent may come later.
    /// </summary>
    EResult Enter(TestSession session, bool onlyPlayers = false)
    {
        game.World.Change(session, static player => player.SetLevel(18));
        session.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.RealtimeBattleHeroQueueType, heroes = [.. session.Player!.Heroes.Keys] });
        session.Ask(new CGRealtimeBattleEnqueueRequest { ignoreRobot = onlyPlayers });
        return session.Last<GCRealtimeBattleEnqueueResult>().eResult;
    }

    /// <summary>
    /// The newest word on the match, or an empty one when none was sent yet, so that conditions can
    /// be asked before the match begins.
    /// </summary>
    static RealtimeSessionInform State(TestSession session) => session.Sent.OfType<RealtimeSessionInform>().LastOrDefault() ?? new();

    /// <summary>
    /// Lets time pass until the condition holds, and answers for the given players whenever a bout
    /// waits for them. Whoever is not passed in never says ready. After 20,000 steps, which are
    /// 2,000 seconds of match time, it fails instead of running forever.
    /// </summary>
    void Play(Func<bool> isDone, params TestSession[] players)
    {
        for (var step = 0; !isDone(); step++)
        {
            Assert.True(step < 20_000, "The match does not end");
            // Ready is sent only while the call to battle is the newest message, so once other
            // news has followed it is not repeated. The count is checked first because [^1] throws
            // on an empty list.
            foreach (var player in players.Where(player => player.Sent.Count > 0 && player.Sent[^1] is RealtimeSessionInform { eSession: ESession.Battle }))
                player.Ask(new CGRealtimeReadyRequest());
            game.World.Hall.Advance(Step);
        }
    }

    [Fact]
    public void Somebody_alone_gets_a_neighbour_and_sees_the_match_again()
    {
        Assert.Equal(EResult.Failed, Enter(game.Session, onlyPlayers: true));
        // With no match to return to, the answer is BattleEnd.
        game.Session.Ask(new CGRealtimeBattleEnqueueRequest { returnBattle = true });
        Assert.Equal(EResult.BattleEnd, game.Session.Last<GCRealtimeBattleEnqueueResult>().eResult);

        var skin = game.World.Rules.Tables.HeroSkin.First(skin => game.Player.Heroes.ContainsKey(skin.HeroId));
        // The skin is put on before entering, so that the log can be checked at the end for the
        // heroes as they looked then.
        game.World.Change(game.Session, player => player.Heroes[skin.HeroId].SkinID = skin.Id);
        Assert.Equal(EResult.Success, Enter(game.Session));
        Play(() => State(game.Session).eSession == ESession.End, game.Session);
        Assert.Equal(0, game.World.Hall.Matches);
        var end = State(game.Session);
        // Two lost bouts decide a match, so it lasts three at the most.
        Assert.Equal(2, end.lBattleDatas.Max(side => side.loseCount));
        // The match counts for the day either way, but only a victory brings a star.
        Assert.Equal((1, end.loserID == game.Player.Id ? 0 : 1), (game.Avatar.DailyRealtimeBattleCount, game.Avatar.realtimeScore));

        game.Session.Ask(new CGGetRealtimeBattleLogsRequest());
        var log = Assert.Single(game.Session.Last<GCGetRealtimeBattleLogsResult>().lLogs);
        var last = end.finalData[^1];
        // The message names the loser and the log the winner, so the other one of the two avatars
        // is worked out first. If the loser is avatarIDA, the winner has to be avatarIDB.
        Assert.Equal((end.loserID == last.avatarIDA ? last.avatarIDB : last.avatarIDA, last.winSide, last.timeLeft), (log.winner, log.battleResult!.winSide, log.battleResult.timeLeft));
        Assert.NotEmpty(log.battleResult.actions);
        Assert.Contains(log.battleResult.heroAInit.Concat(log.battleResult.heroBInit), hero => hero.skinID == skin.Id);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Whoever_asks_for_a_player_waits_for_one_only_where_there_are_others(bool isSomebodyHere, int matches)
    {
        // The other player only signs in and never enters the queue. Being there is enough to keep
        // the asking player waiting.
        if (isSomebodyHere)
        {
            var other = new TestSession(game.World);
            other.SignIn("4712", "other");
            other.MakeAvatar();
        }

        // The hour matters: at the world's starting time the same wish is answered with Failed, as
        // the test above shows.
        game.GoTo(new(2026, 7, 15, 12, 30, 0));
        Enter(game.Session, onlyPlayers: true);
        // After 35 seconds somebody alone has been given a match after all, while with another
        // player around there is still none.
        for (var second = 0; second < 35; second++)
            game.World.Hall.Advance(1000);
        Assert.Equal(matches, game.World.Hall.Matches);
    }

    [Fact]
    public void Two_players_fight_each_other_and_whoever_stays_away_has_lost()
    {
        var other = new TestSession(game.World);
        other.SignIn("4712", "other");
        var id = other.MakeAvatar();
        game.GoTo(new(2026, 7, 15, 12, 30, 0));
        // The tuple is evaluated from left to right, so both are in the queue before the next step
        // pairs them.
        Assert.Equal((EResult.Success, EResult.Success), (Enter(game.Session, onlyPlayers: true), Enter(other, onlyPlayers: true)));
        game.World.Hall.Advance(Step);
        Assert.Equal((id, game.Player.Id), (game.Session.Last<GCRealtimeInform>().avatarInfo!.avatarID, other.Last<GCRealtimeInform>().avatarInfo!.avatarID));

        // Orders count for the own side only, and until both are there nothing happens.
        var start = State(game.Session).battle!;
        game.World.Hall.Advance(Step);
        // Neither has said ready, so the bout stands still although time passes.
        Assert.Empty(game.Session.Sent.OfType<RealtimeBattleInform>());
        Play(() => game.Session.Sent.OfType<RealtimeBattleInform>().Count() > 100, game.Session, other);
        // Either player may be side A, so the heroes are picked by avatar id.
        var own = start.avatarIDA == game.Player.Id ? start.heroAInit : start.heroBInit;
        // The other player gives an order to a hero who is not theirs, and it must leave no trace
        // in the log.
        other.Ask(new CGRealtimeUseSkillRequest { charId = own[0].charid, skillType = 4 });
        Assert.Empty(game.World.Hall.Find(id)!.Bouts[0].Log.orders);
        for (var order = 0; order < 2; order++)
            game.Session.Ask(new CGRealtimeUseSkillRequest { charId = own[0].charid, skillType = 4 });
        // After the owner has asked twice, the list holds four entries, the last two being the
        // hero's charid and the skill type 4.
        Assert.Equal([own[0].charid, 4], game.World.Hall.Find(id)!.Bouts[0].Log.orders[2..]);

        // A lost link that comes back finds the same bout.
        game.World.Disconnected(other);
        Assert.True(game.Session.Last<GCRealtimeTargetOfflineInform>().offline);
        // One step passes while the link is down, so the bout has gone on before the player
        // returns.
        game.World.Hall.Advance(Step);
        var again = new TestSession(game.World);
        again.SignIn("4712", "other");
        again.Ask(new CGSelectAvatarRequest { avatarID = id });
        Assert.False(game.Session.Last<GCRealtimeTargetOfflineInform>().offline);
        Assert.False(again.Last<GCRealtimeTargetOfflineInform>().offline); // the other may have come back first
        // The count is still 0, so this is the first bout going on and not a new one.
        Assert.Equal((ESession.Battle, 0), (State(again).eSession, State(again).battleCount));
        // The one who stayed got the bout in many small messages, the one who returned gets it in
        // a single one. Strung together they must hold the same records. Those whose t is not
        // above 0 are dropped on the returning side, where the comparison would otherwise find
        // more.
        Assert.Equal(game.Session.Sent.OfType<RealtimeBattleInform>().SelectMany(step => BattleScript.Read(step.battleData)).Select(record => (record.t, record.k)),
            BattleScript.Read(again.Last<RealtimeBattleInform>().battleData).Where(record => record.t > 0).Select(record => (record.t, record.k)));

        game.World.Disconnected(again);
        // The second player is gone for good, so only one answers until the match is over, and the
        // absent one loses it.
        Play(() => State(game.Session).eSession == ESession.End, game.Session);
        Assert.Equal((id, 1, 0), (State(game.Session).loserID, game.Avatar.realtimeScore, game.World.Find(id).Avatar.realtimeScore));
        Assert.NotEmpty(State(game.Session).rewards);
        Assert.True(State(game.Session).targetOffline);
    }

    [Fact]
    public void When_both_lose_the_link_the_bout_decides()
    {
        var other = Meet();
        var (own, id) = (game.Player.Id, other.Player!.Id);
        // Leaves the queue that Meet entered and enters it again with a single hero. Against all
        // the heroes of the first player this side is the sure loser, so the score below can be
        // foretold.
        other.Ask(new CGRealtimeQuitRequest());
        other.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.RealtimeBattleHeroQueueType, heroes = [other.Player.Heroes.Keys.First()] });
        other.Ask(new CGRealtimeBattleEnqueueRequest());
        game.World.Hall.Advance(Step);
        game.World.Disconnected(game.Session);
        game.World.Disconnected(other);
        // Nobody is passed in, so no one says ready, and the match must still come to its end.
        Play(() => game.World.Hall.Matches == 0);
        // Both were away, so absence cannot tell the winner. The stronger side gets the star.
        Assert.Equal((1, 0), (game.World.Find(own).Avatar.realtimeScore, game.World.Find(id).Avatar.realtimeScore));
    }

    [Fact]
    public void Whoever_comes_back_between_two_bouts_is_there_for_the_next()
    {
        var other = Meet();
        Play(() => State(game.Session).eSession == ESession.Waiting, game.Session, other);

        // A link that breaks for a moment late in the choice does not end it.
        var id = State(game.Session).loserID;
        // The loser may be either of the two, so the session is picked together with the account
        // and device needed to sign in again.
        var (loser, account, device) = id == game.Player.Id ? (game.Session, "4711", "device") : (other, "4712", "other");
        // A hundred steps of 100 milliseconds use up ten seconds of the choice before the link
        // breaks.
        for (var step = 0; step < 100; step++)
            game.World.Hall.Advance(Step);
        game.World.Disconnected(loser);
        game.World.Hall.Advance(Step);
        var again = new TestSession(game.World);
        again.SignIn(account, device);
        again.Ask(new CGSelectAvatarRequest { avatarID = id });
        Play(() => State(again).eSession == ESession.Battle, again);
        // The new session first hears of bout 0, which is over, then of the choice, and then of
        // bout 1. A match ended by the short absence would show another row.
        Assert.Equal([(ESession.Battle, 0), (ESession.Waiting, 1), (ESession.Battle, 1)], again.Sent.OfType<RealtimeSessionInform>().Select(news => (news.eSession, news.battleCount)));
    }

    [Fact]
    public void Whoever_has_lost_a_bout_may_choose_another_captains_skill_for_the_next()
    {
        const int Learnt = 300302;
        var other = Meet();
        Play(() => State(game.Session).eSession == ESession.Waiting, game.Session, other);

        var loser = State(game.Session).loserID == game.Player.Id ? game.Session : other;
        // The skill has to be learnt before the queue can name it.
        game.World.Change(loser, static player => player.UltimateSkills.Put(new() { skillID = Learnt, skillLevel = 1 }));
        loser.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.RealtimeBattleHeroQueueType, heroes = [.. loser.Player!.Heroes.Keys], superSkillID = Learnt });
        // The queue alone is only the plan. This request takes it into the bout that comes next,
        // which is already the last one in Bouts.
        loser.Ask(new CGRealtimeSetHeroRequest { heroes = [.. loser.Player.Heroes.Keys] });
        var next = game.World.Hall.Find(loser.Player.Id)!.Bouts[^1].Log.battleReq!;
        Assert.Equal(Learnt, next.avatarIDA == loser.Player.Id ? next.superSkillA : next.superSkillB);
    }

    [Fact]
    public void A_friend_can_be_invited_to_a_match_that_costs_no_star()
    {
        var (other, stranger) = (new TestSession(game.World), new TestSession(game.World));
        other.SignIn("4712", "other");
        stranger.SignIn("4713", "stranger");
        var id = other.MakeAvatar();
        stranger.MakeAvatar();
        foreach (var session in new[] { game.Session, other })
            session.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.RealtimeBattleHeroQueueType, heroes = [.. session.Player!.Heroes.Keys] });
        // Nobody has invited this player yet, so there is nothing to accept.
        Assert.Equal(EInvited.TimeOut, Ask(other, EInvitation.Accept, game.Player.Id));
        Assert.Equal(EInvited.WaitForAccept, Ask(game.Session, EInvitation.Invite, id));
        Assert.Equal(game.Player.Id, other.Last<GCRealtimeInform>().avatarInfo!.avatarID);
        // A stranger cannot refuse for the friend. The invitation must outlive the attempt, as the
        // next line accepts it.
        Assert.Equal(EInvited.TimeOut, Ask(stranger, EInvitation.Refuse, game.Player.Id));
        Assert.Equal(EInvited.Success, Ask(other, EInvitation.Accept, game.Player.Id));

        // Starts with one star because a loss at 0 would not show: a lost match leaves 0 there as
        // well.
        game.Avatar.realtimeScore = 1;
        game.Session.Ask(new CGRealtimeQuitRequest());
        game.World.Hall.Advance(Step);
        // Quitting loses the match, yet the star stays and the day's count does not rise, unlike
        // after a match from the queue.
        Assert.Equal((ESession.End, game.Player.Id, 1, 0), (State(other).eSession, State(other).loserID, game.Avatar.realtimeScore, game.Avatar.DailyRealtimeBattleCount));

        static EInvited Ask(TestSession session, EInvitation what, string target)
        {
            session.Ask(new CGRealTimeInviteRequest { eType = what, target = target });
            return session.Last<GCRealTimeInviteResult>().eResult;
        }
    }
}
