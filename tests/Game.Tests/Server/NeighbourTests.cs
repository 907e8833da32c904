/*
 * Checks the computer-run neighbours that fill boards, chat, guilds and friend lists around a
 * player. The constructor settles them in a fresh world and then lets them greet the player, and
 * each test builds on that state. Tests send requests through game.Session, read the newest answer
 * of a type with Last, and move the clock with GoTo to see what neighbours do meanwhile. Some
 * build a second GameWorld over the same store to see what outlives a restart.
 */
using Server.Commands;
using Server.Storage;
using Server.World;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Server;

/// <summary>A world is never empty.</summary>
public sealed class NeighbourTests : IDisposable
{
    readonly TestWorld game = new();

    public NeighbourTests()
    {
        Neighbours.Settle(game.World);
        Neighbours.Greet(game.World, game.Player);
    }

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(ERankType.Arena, 1, 10)]
    [InlineData(ERankType.PVE, 1, 41)]
    [InlineData(ERankType.Tower, 1, 41)]
    public void Every_board_has_leaders_with_heroes(ERankType type, int first, int count)
    {
        game.Session.Ask(new CGSelectArenaListRequest());
        game.Session.Ask(new CGGetRankRequest { rankType = (int)type, targetRank = first, count = count, arg = (int)EBracket.Growth });
        var board = game.Session.Last<GCGetRankResult>().lRanks;
        // Ranks must run on from the first one asked for without gaps or repeats, so eight entries
        // read 1 to 8.
        Assert.Equal(Enumerable.Range(first, board.Count), board.Select(entry => entry.rank));
        // A board may be shorter than what was asked for, but never below eight entries.
        Assert.InRange(board.Count, 8, count);
        Assert.All(board, entry => Assert.NotEmpty(entry.lHeroes));
        game.Session.Ask(new CGGetMyRankRequest { rankType = (int)type });
        Assert.InRange(game.Session.Last<GCGetMyRankResult>().myRank, 1, 41);
    }

    /// <summary>Also a newcomer, and in three teams that nobody has set up.</summary>
    [Fact]
    public void Everybody_fights_in_the_own_row() => Assert.All(
        Neighbours.All(game.World).Append(game.Player).SelectMany(static player => TrioCommands.Teams(player).SelectMany(static team => team.lHeroes).Concat(player.DescribeTeam())),
        hero => Assert.Equal(hero.loc / 3 + 1, game.World.Rules.Tables.HeroBase.GetElement(hero.contentID)!.StationType));

    /// <summary>What lists show of them was drawn before the server started again.</summary>
    [Fact]
    public void They_fight_with_the_three_teams_that_are_shown()
    {
        // A second world over the same store stands for a restarted server: what the first one
        // held in memory alone is gone.
        var world = new GameWorld(game.World.Rules, game.World.Store, game.World.Log);
        Assert.All(Neighbours.Ids(world).ToList(), id => Assert.Equal(Teams(world.Look(id).trio), Teams(TrioCommands.Teams(world.Find(id)))));

        // Teams become strings of hero ids, so the comparison is by value and covers which heroes
        // fight and in which order, but not their other fields.
        static IEnumerable<string> Teams(List<HeroList> teams) => teams.Select(static team => string.Join(' ', team.lHeroes.Select(static hero => hero.contentID)));
    }

    [Fact]
    public void They_keep_to_their_guilds_when_a_server_starts_again() =>
        Assert.All(Neighbours.All(new(game.World.Rules, game.World.Store, game.World.Log)), static player => Assert.NotEmpty(player.Avatar.CurGuildID));

    [Fact]
    public void They_talk_while_the_player_is_away_and_answer_whoever_is_alone()
    {
        var before = Read();
        game.GoTo(TestWorld.Start.AddDays(1));
        var after = Read();
        Assert.True(after[^1].sendTime > before[^1].sendTime);
        // The newest line must differ from the last two of the day before, so that the talk does
        // not seem to repeat itself.
        Assert.DoesNotContain(after[^1].content, before.TakeLast(2).Select(static message => message.content));
        // Reading again at the same moment must not add any talk.
        Assert.Equal(after.Count, Read().Count);

        game.Session.Ask(new PktChat { channelID = PktChat.EChannel.EWorld, content = "Ahoy" });
        // The player's line is followed by exactly one answer, which is both the last packet sent
        // to the session and the last entry of the history.
        Assert.Equal(["Ahoy", game.Session.Last<PktChat>().content], Read().TakeLast(2).Select(static message => message.content));
        Assert.NotEqual(game.Player.Id, game.Session.Last<PktChat>().senderAvartarID);

        List<PktChat> Read()
        {
            game.Session.Ask(new CGChatHistoryRequest { channelID = PktChat.EChannel.EWorld });
            return game.Session.Last<GCChatHistoryResult>().lChat;
        }
    }

    /// <summary>Without a player on that post there would be no duels, and without new mates a guild would stay as it was founded.</summary>
    [Fact]
    public void Their_guild_is_led_by_whoever_helps_there_and_draws_others()
    {
        game.World.Change(game.Session, static player => player.SetLevel(30));
        game.Session.Ask(new CGGuildListRequest());
        game.Session.Ask(new CGJoinGuildRequest { guildID = game.Session.Last<GCGuildListResult>().lGuildInfo[0].guildID });
        game.GoTo(TestWorld.Start.AddDays(7));
        // A week of membership without any help leaves the player an ordinary member.
        Assert.Equal((int)GuildPost.Ordinary, game.Avatar.CurGuildPriority);

        var mate = game.World.Store.FindLinksTo(game.Avatar.CurGuildID, Link.Member).First(member => member != game.Player.Id);
        // The mate already belongs to the player's guild but now also has an application
        // elsewhere. It must be gone after the next week, or a member could be taken in by a
        // second guild.
        game.World.Store.SaveLink(mate, Link.Applicant, "another", game.World.Rules.Now);
        // One won stage is the help that counts: it is all the player does before the second week
        // ends, and it brings the lead.
        game.World.Change(game.Session, static player => player.Count(EDailyTaskType.WinStage));
        game.GoTo(TestWorld.Start.AddDays(14));
        Assert.Equal((int)GuildPost.Leader, game.Avatar.CurGuildPriority);
        Assert.Empty(game.World.Store.FindLinks(mate, Link.Applicant));
        game.Session.Ask(new CGViewJoinListRequest());
        Assert.NotEmpty(game.Session.Last<GCViewJoinListResult>().lMateInfo);
    }

    [Fact]
    public void Friends_answer_and_take_a_challenge()
    {
        game.Session.Ask(new CGFriendListRequest());
        var friend = game.Session.Last<GCFriendListResult>().lInfo[0];
        game.Session.Ask(new CGPrivateChatRequest { targetAvatarID = friend.avatarID, content = "Ahoy" });
        // Sent holds what went to the player's client. The player's own words come back first,
        // then the friend's answer in the same packet type, each with its sender filled in.
        Assert.Equal([game.Player.Id, friend.avatarID], game.Session.Sent.OfType<CGPrivateChatRequest>().Select(message => message.senderAvartarID));

        game.Session.Ask(new CGFriendChallengeRequest { friendID = friend.avatarID });
        Assert.NotEmpty(game.Session.Last<GCFriendChallengeResult>().lFriendHeroes[0].lParams);
        // The same fight is reported twice, at minute 0 and at minute 1. Either side must still
        // hold a single result.
        for (var reports = 0; reports < 2; reports++)
        {
            game.SetTime(TestWorld.Start.AddMinutes(reports));
            game.Session.Ask(new CGFriendChallengeEndRequest { friendID = friend.avatarID, bWin = true });
        }

        game.Session.Ask(new CGGetFriendChallengeRequest { friendID = friend.avatarID });
        var own = Assert.Single(game.Session.Last<GCGetFriendChallengeResult>().lResults);
        var others = Assert.Single(game.World.Find(friend.avatarID).FriendBattles.All);
        // Each side's record names the opponent and tells the outcome from its own view, so one
        // win is stored as true for the player and false for the friend.
        Assert.Equal([(friend.avatarName, true), (game.Avatar.AvatarName, false)], [(own.fname, own.bWin), (others.fname, others.bWin)]);
    }
}
