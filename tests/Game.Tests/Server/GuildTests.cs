/*
 * Puts two players, and neighbours run by the world, through the life of a guild: founding,
 * joining, posts, chat, duels, the voyage, and what happens while somebody is away. Requests go
 * through Ask, which returns the newest packet of the wanted type; Found, FoundTogether, Decide
 * and Appoint build the usual situations from it. Where a request cannot bring a state about,
 * tests write to the store or the world directly. Some tests hold back the world's jobs to let
 * things happen during a fight, and some open a second world on the same store to see what was
 * really saved.
 */
using Server.Storage;
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;
using EOperation = Shared.Net.Packets.CGJoinListOperationRequest.EOperation;

namespace Game.Tests.Server;

/// <summary>Two players and their guild. Posts decide who may do what, whatever a client asks for.</summary>
public sealed class GuildTests : IDisposable
{
    /// <summary>
    /// The numbers that requests and avatars carry as priority. An ordinary member has 0.
    /// </summary>
    const int Leader = 1, Officer = 2;

    readonly TestWorld game = new();
    /// <summary>
    /// Made in the constructor, since it joins the world of the other field and an initializer
    /// cannot refer to that one.
    /// </summary>
    readonly TestSession other;

    /// <summary>
    /// Both players have the level and the money to found a guild, so a test may let either of them
    /// do it.
    /// </summary>
    public GuildTests()
    {
        Neighbours.Settle(game.World);
        other = new(game.World);
        other.SignIn("4712", "other device");
        other.MakeAvatar();
        foreach (var session in new[] { game.Session, other })
            game.World.Change(session, static player =>
            {
                player.SetLevel(30);
                player.Avatar.SetParamValue(Shared.Model.ParamNameDefs.Money, 1000, false);
            });
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Goes through the posts in order, as each step needs the one before: only a leader can hand
    /// over the lead, and only whoever has handed it over can quit.
    /// </summary>
    [Fact]
    public void A_guild_is_founded_joined_led_and_left()
    {
        var (founder, guest) = (game.Session, other);
        Found("Night Owls");
        Assert.Equal((Leader, "Night Owls", 900), (game.Avatar.CurGuildPriority, game.Avatar.CurGuildName, game.Avatar.Money));
        Assert.Equal(GCCreateGuildResult.EResult.SameGuildName, Ask<GCCreateGuildResult>(guest, new CGCreateGuildRequest { guildName = "night owIs", signID = 1 }).eResult);

        // Knocks, and is let in: who was away from the command hears of it as well.
        Assert.Equal([game.Avatar.CurGuildID], Ask<GCJoinGuildResult>(guest, new CGJoinGuildRequest { guildID = game.Avatar.CurGuildID }).lJoiningGuilds);
        Assert.Contains(founder.Last<GCViewJoinListResult>().lMateInfo, applicant => applicant.avatarID == guest.Player!.Id);
        // Applicants cannot let themselves in.
        Assert.Equal(GCJoinListOperationResult.EResult.LowPriority, Decide(guest, guest));
        // Cleared so that the parameter update found below can only come from being let in.
        guest.Sent.Clear();
        Assert.Equal(GCJoinListOperationResult.EResult.Success, Decide(founder, guest));
        Assert.Equal(game.Avatar.CurGuildID, guest.Player!.Avatar.CurGuildID);
        Assert.Contains(guest.Sent, static packet => packet is GCParamUpdateList);

        // Nobody takes what they were not given.
        Assert.False(Appoint(guest, guest, Leader));
        Assert.False(Ask<GCKickGuildMateResult>(guest, new CGKickGuildMateRequest { targetAvatarID = founder.Player!.Id }).bSuccess);
        Assert.True(Appoint(founder, guest, Officer));
        // An officer is refused just as an ordinary member was: nobody rises to the lead by their
        // own request.
        Assert.False(Appoint(guest, guest, Leader));
        Assert.False(Ask<GCQuitGuildResult>(founder, new CGQuitGuildRequest()).bSuccess);
        // There is one leader at a time, so the founder becomes an officer by the same request.
        Assert.True(Appoint(founder, guest, Leader));
        Assert.Equal((Officer, Leader), (game.Avatar.CurGuildPriority, guest.Player.Avatar.CurGuildPriority));

        Assert.True(Ask<GCQuitGuildResult>(founder, new CGQuitGuildRequest()).bSuccess);
        Assert.Equal("", game.Avatar.CurGuildID);
        // Quitting bars the founder from a new guild until the day is over; the same request
        // succeeds at the next midnight.
        Assert.Equal(GCCreateGuildResult.EResult.InCold, Ask<GCCreateGuildResult>(founder, new CGCreateGuildRequest { guildName = "Late Owls", signID = 1 }).eResult);
        game.GoTo(TestWorld.Start.Date.AddDays(1));
        Assert.Equal(GCCreateGuildResult.EResult.Success, Ask<GCCreateGuildResult>(founder, new CGCreateGuildRequest { guildName = "Late Owls", signID = 1 }).eResult);
    }

    /// <summary>Clients name values by numbers alone, which a server that has just started has to know by itself.</summary>
    [Fact]
    public void The_office_decides_how_the_hall_looks()
    {
        Found("Night Owls");
        // The short names stand for announce, minLevel and nextWeekDiffculty, as the next check
        // shows.
        Assert.True(Change(game.Session, ("ga", "Duel tonight"), ("gml", "18"), ("gtdn", "1")));
        var guild = Ask<GCGuildInfoResult>(game.Session, new CGGuildInfoRequest { guildID = game.Avatar.CurGuildID }).guildInfo!;
        Assert.Equal(("Duel tonight", 18, 1), (guild.announce, guild.minLevel, guild.nextWeekDiffculty));
        Assert.False(Change(game.Session, ("gml", "1"), ("gsid", "999")));
        // The other player is in no guild yet, so there is no hall they could change.
        Assert.False(Change(other, ("ga", "Mine now")));

        // Every text is looked through for bad words, so nobody sends thousands of them.
        Assert.False(Change(game.Session, [.. Enumerable.Repeat(("ga", "Once more"), 1000)]));

        // An office that did not know would save the old values over it.
        Ask<GCJoinGuildResult>(other, new CGJoinGuildRequest { guildID = guild.guildID });
        Decide(game.Session, other);
        Appoint(game.Session, other, Officer);
        Assert.True(Change(game.Session, ("ga", "Duel tomorrow")));
        // Nobody asked for this packet: the server sends it to the officer when the leader changes
        // something.
        Assert.Equal("Duel tomorrow", other.Last<GCGuildInfoResult>().guildInfo!.announce);
        Assert.True(Change(game.Session, ("ga", "Duel tonight")));

        // Others see what is new at once, and so does the next server.
        game.World.Change(game.Session, static player => player.SetLevel(31));
        var listed = Ask<GCGuildListResult>(other, new CGGuildListRequest()).lGuildInfo.Single(listed => listed.guildID == guild.guildID);
        Assert.Equal(("Duel tonight", 31), (listed.announce, listed.ceoInfo!.avatarLevel));
        // The second world shares nothing but rules, store and log with the first, so it can list
        // only what was saved. Announcement, the leader's level and team must all have reached the
        // store by now.
        var next = new TestSession(Open());
        next.SignIn("4713", "third device");
        next.MakeAvatar();
        listed = Ask<GCGuildSearchResult>(next, new CGGuildSearchRequest { guildName = "night" }).lResult.Single();
        Assert.Equal(("Duel tonight", 31, game.Player.DescribeTeam().Count), (listed.announce, listed.ceoInfo!.avatarLevel, listed.ceoInfo.lHeroInfos.Count));

        // Sends two lists side by side, in which the value at an index belongs to the name at the
        // same index. Names go out as their CRC16, not as text.
        static bool Change(TestSession session, params (string Name, string Value)[] wishes) => Ask<GCGuildUpdateResult>(session, new CGGuildUpdateRequest
        {
            lParams = [.. wishes.Select(static wish => (int)CRC.CRC16(wish.Name))], lValues = [.. wishes.Select(static wish => wish.Value)],
        }).bSuccess;
    }

    [Fact]
    public void Only_members_hear_what_is_said_in_a_guild()
    {
        Found("Night Owls");
        // Whatever came while the guild was founded is dropped, so any chat found below would be
        // the one from the guild.
        other.Sent.Clear();
        game.Session.Ask(new PktChat { channelID = PktChat.EChannel.EGuild, content = "Psst" });
        Assert.Empty(other.Sent.OfType<PktChat>());
        // Reading later must be closed to outsiders too, not only hearing it live.
        Assert.Empty(Ask<GCChatHistoryResult>(other, new CGChatHistoryRequest { channelID = PktChat.EChannel.EGuild }).lChat);
        Assert.Equal("Psst", Assert.Single(Ask<GCChatHistoryResult>(game.Session, new CGChatHistoryRequest { channelID = PktChat.EChannel.EGuild }).lChat).content);
    }

    [Fact]
    public void Guilds_fight_once_an_hour_and_can_see_it_again()
    {
        Found("Night Owls");
        var rival = Ask<GCGuildBattleListResult>(game.Session, new CGGuildBattleListRequest()).lGuilds.First(guild => guild.guildID != game.Avatar.CurGuildID);
        var duel = Ask<GCGuildChallengeResult>(game.Session, new CGGuildChallengeRequest { guildID = rival.guildID, sceneID = 1 });
        Assert.Equal(GCGuildChallengeResult.EResult.Success, duel.eResult);
        // No time has passed since the first duel, so the second one is refused.
        Assert.Equal(GCGuildChallengeResult.EResult.InCold, Ask<GCGuildChallengeResult>(game.Session, new CGGuildChallengeRequest { guildID = rival.guildID, sceneID = 1 }).eResult);

        // Whoever looks back sees how close it was.
        Assert.All(duel.lResults.SelectMany(static result => result.finalTeamA.Concat(result.finalTeamB)), static hero => Assert.InRange(hero.lastHp, 0, BattleUnits.ValueOf(hero, HeroAttr.MaxHp)));

        // Assert.Single also shows that the refused duel left no entry.
        var entry = Assert.Single(Ask<GCGuildChallengeHistoryResult>(game.Session, new CGGuildChallengeHistoryRequest()).lHistory);
        var again = Ask<GCGuildChallengeReplayResult>(game.Session, new CGGuildChallengeReplayRequest { resultID = entry.battleResultID });
        // The replay must repeat the stored actions of every round, which a fight worked out anew
        // might not.
        Assert.Equal(duel.lResults.Select(static result => result.actions), again.lResults.Select(static result => result.actions));
    }

    [Fact]
    public void A_guild_is_defended_by_the_teams_that_were_set_up_for_it()
    {
        Found("Night Owls");
        Ask<GCCreateGuildResult>(other, new CGCreateGuildRequest { guildName = "Early Birds", signID = 1 });
        var hero = other.Player!.Heroes.Keys.Last();
        // A team of one, and of the last hero, can hardly be mistaken for a team that the server
        // would pick by itself.
        other.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.GuildMateHeroQueueType, heroes = [hero] });
        var duel = Ask<GCGuildChallengeResult>(game.Session, new CGGuildChallengeRequest { guildID = other.Player.Avatar.CurGuildID, sceneID = 1 });
        Assert.Equal([hero], duel.lResults[0].heroBInit.Select(static hero => hero.contentID));
    }

    [Fact]
    public void Damage_on_the_voyage_adds_up_and_the_week_is_paid_by_mail()
    {
        Found("Night Owls");
        var before = Ask<GCGetGuildLevelInfoResult>(game.Session, new CGGetGuildLevelInfoRequest()).levelInfo!;
        var team = game.Player.Heroes.Keys.ToList();
        var fight = Ask<GCEnterGuildLevelResult>(game.Session, new CGEnterGuildLevelRequest { heroes = team });
        Assert.Equal((GCEnterGuildLevelResult.EResult.Success, InitValueDefs.DefaultSuperSkillID), (fight.eResult, fight.results[0].superSkillA));
        var after = Ask<GCGetGuildLevelInfoResult>(game.Session, new CGGetGuildLevelInfoRequest()).levelInfo!;
        // The fight must hurt the enemy without finishing the stop, so the total falls by at least
        // 1 and stays at 1 or more.
        Assert.InRange(after.totalLastHp, 1, before.totalLastHp - 1);
        game.Session.Ask(new CGEnterGuildLevelRequest { heroes = team });
        // Two fights are allowed and the third is refused; the answer to the second is not looked
        // at.
        Assert.Equal(GCEnterGuildLevelResult.EResult.NotEnoughCount, Ask<GCEnterGuildLevelResult>(game.Session, new CGEnterGuildLevelRequest { heroes = team }).eResult);

        game.World.Change(game.Session, static player =>
        {
            // Brings each weekly task to its first threshold, so that there is something to pay
            // when the week ends.
            foreach (var task in player.Tables.GuildWeeklyTask)
                player.Count((EDailyTaskType)task.TaskType, task.DifficultlyCounts[0]);
        });
        game.Session.Ask(new CGHeartBeat());
        game.GoTo(TestWorld.Start.AddDays(7));
        Assert.Single(game.Player.Mails.All, static mail => mail.subject == "Mail_GuildWeek_Subject");
    }

    /// <summary>
    /// Thirteen days away are not enough to lose the lead, and on day 15 nobody else is there to
    /// ask for it. The next test differs in that the mate comes on day 15 and becomes the leader.
    /// </summary>
    [Fact]
    public void A_leader_who_was_away_for_long_still_leads_if_nobody_has_looked_for_another()
    {
        FoundTogether();
        var leader = game.Player.Id;
        game.World.Disconnected(game.Session);
        game.SetTime(TestWorld.Start.AddDays(13));
        other.Ask(new CGHeartBeat());
        // With the mate gone too, the founder's return is the first thing that happens on day 15.
        game.World.Disconnected(other);

        game.SetTime(TestWorld.Start.AddDays(15));
        game.Session.Ask(new CGSelectAvatarRequest { avatarID = leader });
        Assert.Equal(Leader, game.Avatar.CurGuildPriority);
    }

    [Fact]
    public void Whoever_is_away_reads_what_has_become_of_them_in_their_guild()
    {
        FoundTogether();
        var founder = game.Player.Id;
        game.World.Disconnected(game.Session);
        game.SetTime(TestWorld.Start.AddDays(15));
        other.Ask(new CGHeartBeat());
        other.Ask(new CGGuildInfoRequest { guildID = other.Player!.Avatar.CurGuildID });
        // The newest letter comes first: the mate was let in on the first day and became leader on
        // day 15.
        Assert.Equal(["Mail_GuildMaster_Subject", "Mail_GuildIn_Subject"], Letters(other));
        // It succeeds because the lead has passed on; the founder can now be thrown out like
        // anybody else.
        Assert.True(Ask<GCKickGuildMateResult>(other, new CGKickGuildMateRequest { targetAvatarID = founder }).bSuccess);

        // Letters are kept for a month, but nobody can read them before coming back.
        game.SetTime(TestWorld.Start.AddDays(60));
        // The letters are 45 days old by now, more than a month, and still have to be there on the
        // return.
        game.Session.Ask(new CGSelectAvatarRequest { avatarID = founder });
        Assert.Equal(["Mail_GuildAway_Subject", "Mail_GuildHeir_Subject"], Letters(game.Session));

        // Leaves out letters that have nothing to do with guilds, so that the lists above can be
        // compared whole.
        static IEnumerable<string> Letters(TestSession session) =>
            Ask<GCSelectMailListResult>(session, new CGSelectMailListRequest()).mails.Select(static mail => mail.subject).Where(static subject => subject.StartsWith("Mail_Guild", StringComparison.Ordinal));
    }

    /// <summary>Neighbours look after it meanwhile, who let everybody in at their own fire and leave that to whoever helps.</summary>
    [Fact]
    public void A_guild_whose_founder_is_away_is_taken_over_by_no_stranger()
    {
        Found("Night Owls");
        var (founder, home) = (game.Player.Id, game.Avatar.CurGuildID);
        game.GoTo(TestWorld.Start.AddMinutes(1));
        // Lets in the neighbours who applied during that minute, so that somebody is there to take
        // over.
        game.Session.Ask(new CGJoinListOperationRequest { eOperation = EOperation.AcceptAll });
        game.World.Disconnected(game.Session);
        game.SetTime(TestWorld.Start.AddDays(15));
        // The guild still takes requests only, so the stranger is left waiting instead of walking
        // in and leading.
        Assert.Equal([home], Ask<GCJoinGuildResult>(other, new CGJoinGuildRequest { guildID = home }).lJoiningGuilds);

        // Whoever comes back leads it again after a week of help, also if somebody else was quicker.
        game.Session.Ask(new CGSelectAvatarRequest { avatarID = founder });
        Assert.Equal(Officer, game.Avatar.CurGuildPriority);
        // Joins without an application, to put a rival for the lead beside the founder.
        game.World.Change(other, player => game.World.Guilds.Join(player, game.World.Guilds.Find(home)!));
        // Both help equally much, and the other one first, so the founder cannot win by a higher
        // count or by being earlier.
        foreach (var session in new[] { other, game.Session })
            game.World.Change(session, static player => player.Count(EDailyTaskType.WinStage));
        game.GoTo(TestWorld.Start.AddDays(20));
        Assert.Equal(Leader, game.Avatar.CurGuildPriority);
    }

    /// <summary>Neighbours lead it meanwhile, and look for other fires only from their own.</summary>
    [Fact]
    public void A_founder_who_was_away_finds_all_mates_again()
    {
        // So high that only three neighbours may come who lead nobody.
        const int level = 32;
        Ask<GCCreateGuildResult>(game.Session, new CGCreateGuildRequest { guildName = "Night Owls", signID = 1, minLevel = level });
        game.Session.Ask(new CGJoinListOperationRequest { eOperation = EOperation.AcceptAll });
        // The founder and three neighbours. They are the only ones high enough for a guild of this
        // level.
        Assert.Equal(4, Ask<GCGuildMateListResult>(game.Session, new CGGuildMateListRequest { countPerPage = 9 }).lMateInfo.Count);
        game.World.Disconnected(game.Session);
        game.SetTime(TestWorld.Start.AddDays(15));
        Ask<GCCreateGuildResult>(other, new CGCreateGuildRequest { guildName = "Early Birds", signID = 1, minLevel = level });
        // The second guild asks for the same level, so only those three could apply. An empty list
        // shows that none has left the first guild. Selecting the IDs makes a failure name whoever
        // did.
        Assert.Empty(Ask<GCViewJoinListResult>(other, new CGViewJoinListRequest()).lMateInfo.Select(static applicant => applicant.avatarID));
    }

    /// <summary>A world that was damaged may have lost them.</summary>
    [Fact]
    public void A_guild_of_neighbours_without_members_lets_players_in()
    {
        // This style normally leaves an applicant waiting for an officer. Here nobody is left to
        // decide, so the player must become a member at once.
        var guild = Ask<GCGuildListResult>(game.Session, new CGGuildListRequest()).lGuildInfo.First(static guild => guild.joinStyle == (int)EGuildJoinStyle.Request).guildID;
        foreach (var member in game.World.Store.FindLinksTo(guild, Link.Member))
            game.World.Store.RemoveLink(member, Link.Member, guild);
        Ask<GCJoinGuildResult>(game.Session, new CGJoinGuildRequest { guildID = guild });
        Assert.Equal(guild, game.Avatar.CurGuildID);
    }

    [Fact]
    public void A_guild_grows_stronger_with_its_fighters_from_week_to_week()
    {
        Found("Night Owls");
        var before = Strength();
        game.World.Change(game.Session, static player =>
        {
            foreach (var hero in player.Heroes.Values)
                hero.OnSetLevel(30);
        });
        // Strength is compared over the turn of a week, after the heroes have grown.
        game.GoTo(TestWorld.Start.AddDays(7));
        Assert.True(Strength() > before);

        int Strength() => Ask<GCGuildInfoResult>(game.Session, new CGGuildInfoRequest { guildID = game.Avatar.CurGuildID }).guildInfo!.guildFightPower;
    }

    [Fact]
    public void Whoever_makes_room_in_the_order_of_battle_leaves_it_to_another()
    {
        // Rank 1 is the strongest, hence the lowest number. Its order of battle has fighters
        // enough to take two out.
        var strongest = Ask<GCGuildListResult>(game.Session, new CGGuildListRequest()).lGuildInfo.MinBy(static guild => guild.guildRank)!;
        Ask<GCJoinGuildResult>(game.Session, new CGJoinGuildRequest { guildID = strongest.guildID });
        // Gives the lead directly, since only some posts may change the order and a newcomer has
        // none.
        game.World.Change(game.Session, player => game.World.Guilds.SetPost(game.World.Guilds.Of(player)!, player.Id, GuildPost.Leader));
        // A copy, because the removals below change the order itself.
        var fighters = game.World.Guilds.Of(game.Player)!.State.order.ToList();
        foreach (var tired in fighters.Take(2))
            Assert.Equal(GCIncludeBattleResult.EResult.Success, Include(tired, isRemoved: true));
        Assert.Equal(GCIncludeBattleResult.EResult.Success, Include(game.Player.Id));
        // Two places were freed and the player took one, so the first of those who left can still
        // return.
        Assert.Equal(GCIncludeBattleResult.EResult.Success, Include(fighters[0]));

        GCIncludeBattleResult.EResult Include(string member, bool isRemoved = false) =>
            Ask<GCIncludeBattleResult>(game.Session, new CGIncludeBattleRequest { mateID = member, bRemove = isRemoved }).eResult;
    }

    [Fact]
    public void Two_who_fight_on_the_voyage_at_the_same_moment_both_leave_wounds()
    {
        // A job does its work when called and returns an action that brings the result into the
        // world, hence the double call below. Holding jobs back in a queue lets two fights be open
        // at once.
        var jobs = new Queue<Func<Action>>();
        FoundTogether();
        game.World.Workers = jobs.Enqueue;
        // Both requests are in before any job runs, so both fights meet the enemy unhurt.
        foreach (var session in new[] { game.Session, other })
            session.Ask(new CGEnterGuildLevelRequest { heroes = [.. session.Player!.Heroes.Keys] });
        while (jobs.TryDequeue(out var job))
            job()();

        var fights = new[] { game.Session, other }.Select(static session => Assert.Single(session.Last<GCEnterGuildLevelResult>().results)).ToList();
        // Adds up for each enemy what both fights took, and never goes below 0. One with 100 who
        // ends with 70 and with 60 has lost 30 and 40, so 30 remain. Whoever is missing from the
        // final team has fallen and counts as 0.
        var left = fights[0].heroBInit.Sum(enemy => Math.Max(0, enemy.lastHp - fights.Sum(fight => enemy.lastHp - (fight.finalTeamB.Find(end => end.loc == enemy.loc)?.lastHp ?? 0))));
        Assert.Equal(left, Ask<GCGetGuildLevelInfoResult>(other, new CGGetGuildLevelInfoRequest()).levelInfo!.totalLastHp);
        // Less must be left than after either fight alone; otherwise one result would have
        // overwritten the other. At least 1 keeps the stop unfinished.
        Assert.InRange(left, 1, fights.Min(static fight => fight.finalTeamB.Sum(static enemy => enemy.lastHp)) - 1);
    }

    [Fact]
    public void Everybody_sees_at_once_what_a_stop_of_the_voyage_has_brought()
    {
        FoundTogether();
        // Makes the heroes strong enough to finish the first stop in a single fight, since its
        // gold is paid only for that.
        game.World.Change(game.Session, static player =>
        {
            foreach (var hero in player.Heroes.Values)
                player.Train(hero, 60, 8, 5);
        });
        game.Session.Ask(new CGEnterGuildLevelRequest { heroes = [.. game.Player.Heroes.Keys] });
        // The mate has not asked for anything; the server sends the gold to them as soon as the
        // stop is done.
        Assert.Equal(game.Player.Tables.GuildPVEStage.First().GuildGoldReward, other.Last<GCGuildInfoResult>().guildInfo!.guildGold);

        // The hero of the voyage is one of those who sail.
        Assert.Equal(game.Avatar.AvatarName, other.Last<GCGetGuildLevelInfoResult>().levelInfo!.MVPName);
        // A leader cannot quit, so the lead goes to the mate first.
        Appoint(game.Session, other, Leader);
        game.Session.Ask(new CGQuitGuildRequest());
        Assert.Equal("", Ask<GCGetGuildLevelInfoResult>(other, new CGGetGuildLevelInfoRequest()).levelInfo!.MVPName);
    }

    /// <summary>
    /// Runs once with a duel and once with the voyage. The fight is asked for in one guild and ends
    /// when its fighter already leads another, so it must count for neither.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Fights_count_for_the_guild_that_they_were_fought_for(bool isDuel)
    {
        var jobs = new Queue<Func<Action>>();
        Found("Night Owls");
        var (home, rival) = (game.Avatar.CurGuildID, Ask<GCGuildBattleListResult>(game.Session, new CGGuildBattleListRequest()).lGuilds.First(guild => guild.guildID != game.Avatar.CurGuildID).guildID);
        Ask<GCJoinGuildResult>(other, new CGJoinGuildRequest { guildID = home });
        Decide(game.Session, other);
        // Set only after the mate has joined. From here on a fight waits in the queue until the
        // test runs it.
        game.World.Workers = jobs.Enqueue;
        game.Session.Ask(isDuel ? new CGGuildChallengeRequest { guildID = rival, sceneID = 1 } : new CGEnterGuildLevelRequest { heroes = [.. game.Player.Heroes.Keys] });

        // Whoever was thrown out leads another guild at once.
        Assert.True(Appoint(game.Session, other, Leader));
        Assert.True(Ask<GCKickGuildMateResult>(other, new CGKickGuildMateRequest { targetAvatarID = game.Player.Id }).bSuccess);
        // Being thrown out does not bar anybody from founding at once, unlike quitting. Now the
        // player has a guild again, but not the one the fight was for.
        Found("Early Birds");
        // Any result found from here on comes from the job that was held back.
        game.Session.Sent.Clear();
        jobs.Dequeue()()();
        // The player gets an answer in both cases, but with a refusal and without a single result.
        Assert.True(isDuel ? game.Session.Last<GCGuildChallengeResult>() is { eResult: GCGuildChallengeResult.EResult.NotSetQueue, lResults.Count: 0 }
            : game.Session.Last<GCEnterGuildLevelResult>() is { eResult: GCEnterGuildLevelResult.EResult.NotEnoughCount, results.Count: 0 });
    }

    [Fact]
    public void Nobody_goes_from_guild_to_guild_all_day()
    {
        Found("Night Owls");
        // Joins and is thrown out three times; the fourth request of the day is refused. In that
        // last round the two calls after the check change nothing.
        for (var time = 0; time < 4; time++)
        {
            var answer = Ask<GCJoinGuildResult>(other, new CGJoinGuildRequest { guildID = game.Avatar.CurGuildID }).eResult;
            Assert.Equal(time < 3 ? GCJoinGuildResult.EResult.Success : GCJoinGuildResult.EResult.InCold, answer);
            Decide(game.Session, other);
            Ask<GCKickGuildMateResult>(game.Session, new CGKickGuildMateRequest { targetAvatarID = other.Player!.Id });
        }

        game.GoTo(TestWorld.Start.AddDays(1));
        Assert.Equal(GCJoinGuildResult.EResult.Success, Ask<GCJoinGuildResult>(other, new CGJoinGuildRequest { guildID = game.Avatar.CurGuildID }).eResult);
    }

    [Fact]
    public void Guilds_that_never_answer_keep_nobody_from_asking_others_the_next_day()
    {
        Found("Night Owls");
        // Written to the store directly, as if five guilds had been asked and stayed silent. That
        // is as many open applications as one player may have.
        foreach (var silent in new[] { "1", "2", "3", "4", "5" })
            game.World.Store.SaveLink(other.Player!.Id, Link.Applicant, silent, game.World.Rules.Now);
        var knock = new CGJoinGuildRequest { guildID = game.Avatar.CurGuildID };
        Assert.Equal(GCJoinGuildResult.EResult.JoinTooMany, Ask<GCJoinGuildResult>(other, knock).eResult);
        // One minute more than a full day after those applications were made.
        game.SetTime(TestWorld.Start.AddDays(1).AddMinutes(1));
        // Only the oldest one makes way, so the new request fits in and the other four keep
        // waiting.
        Assert.Equal(["2", "3", "4", "5", knock.guildID], Ask<GCJoinGuildResult>(other, knock).lJoiningGuilds);
    }

    [Fact]
    public void No_crowd_keeps_others_from_the_door()
    {
        Found("Night Owls");
        // Sixty applicants are more than the guild has room for, and all of them knock before the
        // other player does.
        for (var number = 0; number < 60; number++)
        {
            var stranger = new TestSession(game.World);
            stranger.SignIn($"stranger{number}", "device");
            stranger.MakeAvatar();
            game.World.Change(stranger, static player => player.SetLevel(30));
            stranger.Ask(new CGJoinGuildRequest { guildID = game.Avatar.CurGuildID });
        }

        game.SetTime(TestWorld.Start.AddMinutes(1));
        Assert.Equal(GCJoinGuildResult.EResult.Success, Ask<GCJoinGuildResult>(other, new CGJoinGuildRequest { guildID = game.Avatar.CurGuildID }).eResult);
        // Being accepted is not enough: the leader has to see the latecomer in the list despite
        // the crowd.
        Assert.Contains(Ask<GCViewJoinListResult>(game.Session, new CGViewJoinListRequest()).lMateInfo, applicant => applicant.avatarID == other.Player!.Id);

        // The strongest guild is shown first, but not to those for whom it has no room.
        Assert.Equal("Night Owls", ShowStrongest().First().guildName);
        // One level above the other player, so the strongest guild has to move behind those that
        // they can join.
        game.World.Guilds.Of(game.Player)!.Info.minLevel = 31;
        Assert.Equal("Night Owls", ShowStrongest().Last().guildName);
        // The room runs out before the applicants do, and the answer says so.
        Assert.Equal(GCJoinListOperationResult.EResult.GuildFull, Ask<GCJoinListOperationResult>(game.Session, new CGJoinListOperationRequest { eOperation = EOperation.AcceptAll }).eResult);
        Assert.Equal("Night Owls", ShowStrongest().Last().guildName);

        // Sets the highest possible strength again before each look, so that only room and level
        // decide the guild's place in the list.
        List<GCGuildInfo> ShowStrongest()
        {
            game.World.Guilds.Of(game.Player)!.Info.guildFightPower = int.MaxValue;
            game.World.Guilds.Refresh(game.Avatar.CurGuildID);
            return Ask<GCGuildListResult>(other, new CGGuildListRequest()).lGuildInfo;
        }
    }

    [Fact]
    public void Nobody_lures_a_leader_away()
    {
        Found("Night Owls");
        var neighbour = Ask<GCViewJoinListResult>(game.Session, new CGViewJoinListRequest()).lMateInfo[0].avatarID;
        // As a member the neighbour can be given the lead below.
        game.Session.Ask(new CGJoinListOperationRequest { eOperation = EOperation.Accept, targetAvatarID = neighbour });
        Ask<GCCreateGuildResult>(other, new CGCreateGuildRequest { guildName = "Early Birds", signID = 1 });
        // The application to the rival guild is there before the lead is given. Becoming leader
        // must make it void, or the rival could accept it and leave a guild without its head.
        game.World.Store.SaveLink(neighbour, Link.Applicant, other.Player!.Avatar.CurGuildID, game.World.Rules.Now);
        Assert.True(Ask<GCSetGuildPriorityResult>(game.Session, new CGSetGuildPriorityRequest { priority = Leader, targetAvatarID = neighbour }).bSuccess);
        Assert.Equal(GCJoinListOperationResult.EResult.NotInList,
            Ask<GCJoinListOperationResult>(other, new CGJoinListOperationRequest { eOperation = EOperation.Accept, targetAvatarID = neighbour }).eResult);
    }

    /// <summary>Worlds that were stored before leaders stayed with their guild may hold some that were lured away.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_guild_whose_leader_was_lured_away_has_another_once_the_world_is_opened_again(bool hasOfficer)
    {
        // Rebuilds the damage by hand in the store, opens the world to have it mended, and looks
        // at the outcome through yet another world.
        Found("Night Owls");
        var (store, home) = (game.World.Store, game.Avatar.CurGuildID);
        var id = Ask<GCGuildListResult>(other, new CGGuildListRequest()).lGuildInfo.First(guild => guild.guildID != home).guildID;
        var guild = StoredGuild.Decode(store.FindGuild(id)!);
        store.RemoveLink(guild.leader, Link.Member, id);
        // The membership moves to the other guild while the stored guild still names its old
        // leader, which is the contradiction to be mended.
        store.SaveLink(guild.leader, Link.Member, home, game.World.Rules.Now);
        game.World.Change(guild.leader, player => (player.Avatar.CurGuildPriority, player.Avatar.CurGuildID) = (0, home));
        // An officer inherits first, otherwise an ordinary member. The leader's link is gone by
        // now, so the search cannot find them, and it needs the officers before they are cleared
        // below.
        var heir = hasOfficer ? guild.officers[0] : store.FindLinksTo(id, Link.Member).First(member => !guild.officers.Contains(member));
        if (!hasOfficer)
        {
            store.RemoveLink(guild.officers[0], Link.Member, id);
            guild.officers.Clear();
            // The cleared list has to be written back, as the decoded guild is no more than a copy
            // of the stored one.
            store.SaveGuild(id, guild.info!.guildName, guild.DoWrite());
        }

        // Prepare does the mending. The world after it is opened afresh, so it shows what was
        // saved and not what the first one remembers.
        Open().Prepare();
        var next = Open();
        Assert.Equal((heir, Leader, id), (StoredGuild.Decode(store.FindGuild(id)!).leader, next.Find(heir).Avatar.CurGuildPriority, next.Find(heir).Avatar.CurGuildID));
        // The old leader stays where they were lured to, as an ordinary member.
        Assert.Equal((0, home), (next.Find(guild.leader).Avatar.CurGuildPriority, next.Find(guild.leader).Avatar.CurGuildID));
    }

    [Fact]
    public void Neighbours_who_were_thrown_out_come_to_another_guild()
    {
        // So high that one neighbour alone may come who leads nobody.
        const int level = 35;
        Ask<GCCreateGuildResult>(game.Session, new CGCreateGuildRequest { guildName = "Night Owls", signID = 1, minLevel = level });
        var neighbour = Assert.Single(Ask<GCViewJoinListResult>(game.Session, new CGViewJoinListRequest()).lMateInfo).avatarID;
        game.Session.Ask(new CGJoinListOperationRequest { eOperation = EOperation.Accept, targetAvatarID = neighbour });
        // The neighbour belongs to no guild now, and is the only one who can meet the level.
        Assert.True(Ask<GCKickGuildMateResult>(game.Session, new CGKickGuildMateRequest { targetAvatarID = neighbour }).bSuccess);

        // The same player signs in to a newly opened world, which can know of the homeless
        // neighbour only from the store.
        var next = new TestSession(Open());
        next.SignIn("4712", "other device");
        next.Ask(new CGSelectAvatarRequest { avatarID = other.Player!.Id });
        Ask<GCCreateGuildResult>(next, new CGCreateGuildRequest { guildName = "Early Birds", signID = 1, minLevel = level });
        Assert.Equal(neighbour, Assert.Single(Ask<GCViewJoinListResult>(next, new CGViewJoinListRequest()).lMateInfo).avatarID);
        next.Ask(new CGJoinListOperationRequest { eOperation = EOperation.Accept, targetAvatarID = neighbour });
        // Being listed as an applicant is not the end of it: the neighbour must also become a
        // member when accepted.
        Assert.Contains(Ask<GCGuildMateListResult>(next, new CGGuildMateListRequest { countPerPage = 9 }).lMateInfo, mate => mate.avatarID == neighbour);
    }

    /// <summary>The world as the next server reads it.</summary>
    GameWorld Open() => new(game.World.Rules, game.World.Store, game.World.Log);

    /// <summary>
    /// Founds the player's guild and fails the test at once if that is refused. Level 10 lets both
    /// players in, and the style Request means that they join only after Decide. The name must not
    /// be taken yet.
    /// </summary>
    void Found(string name) => Assert.Equal(GCCreateGuildResult.EResult.Success,
        Ask<GCCreateGuildResult>(game.Session, new CGCreateGuildRequest { guildName = name, signID = 1, minLevel = 10, joinStyle = (int)EGuildJoinStyle.Request }).eResult);

    /// <summary>A guild of two, led by the player.</summary>
    void FoundTogether()
    {
        // The steps depend on each other: the request is refused without a guild, and Decide needs
        // the request.
        Found("Night Owls");
        Ask<GCJoinGuildResult>(other, new CGJoinGuildRequest { guildID = game.Avatar.CurGuildID });
        Decide(game.Session, other);
    }

    /// <summary>
    /// Accepts one applicant in the officer's name. Tests that expect success without checking it
    /// leave the answer aside.
    /// </summary>
    static GCJoinListOperationResult.EResult Decide(TestSession officer, TestSession applicant) =>
        Ask<GCJoinListOperationResult>(officer, new CGJoinListOperationRequest { eOperation = EOperation.Accept, targetAvatarID = applicant.Player!.Id }).eResult;

    /// <summary>
    /// Gives the member a post in the officer's name, and false means that the server refused.
    /// Officer and member may be the same session, to try helping oneself.
    /// </summary>
    static bool Appoint(TestSession officer, TestSession member, int post) =>
        Ask<GCSetGuildPriorityResult>(officer, new CGSetGuildPriorityRequest { priority = post, targetAvatarID = member.Player!.Id }).bSuccess;

    /// <summary>
    /// Works for requests that are answered before session.Ask returns. T has to be the type of
    /// that answer, since Last looks only at the type and not at the request. While jobs are held
    /// back, the result of a fight is not there yet.
    /// </summary>
    static T Ask<T>(TestSession session, PacketBase request) where T : PacketBase
    {
        session.Ask(request);
        return session.Last<T>();
    }
}
