/*
 * Checks that chats, battle logs and searches show a player's present name, face and frame instead
 * of those of the time when they were written. Two players share one world: the constructor gives
 * both the level, explored isle and hero queues that the fights need. Talk and Fight leave a trace
 * in each kind of record, then the first player is renamed and the other one asks for every
 * record. Texts collects all strings of the answers, so an old name is found wherever it stands.
 */
using System.Collections;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;
using EOp = Shared.Net.Packets.CGFriendOperationRequest.EOp;
using ESession = Shared.Net.Packets.RealtimeSessionInform.ESession;

namespace Game.Tests.Server;

/// <summary>Names are given away again: whoever finds an old one in words and fights of the past would take somebody for a stranger.</summary>
public sealed class RenameTests : IDisposable
{
    readonly TestWorld game = new();
    readonly TestSession other;
    readonly ZOR_Data_ExploreData isle;
    readonly List<int> heroes;

    public RenameTests()
    {
        Neighbours.Settle(game.World);
        other = new(game.World);
        other.SignIn("4712", "other device");
        other.MakeAvatar();
        // The fight over an isle needs a cell that yields something.
        isle = game.Tables.ExploreData.First(static cell => cell.resource1 > 0);
        // Both players line up the same hero ids, taken from the first one.
        heroes = [.. game.Player.Heroes.Keys];
        foreach (var session in new[] { other, game.Session })
        {
            game.World.Change(session, player =>
            {
                player.SetLevel(60);
                player.Explored.Put(new() { dataID = isle.ID, isThrough = 1 });
            });
            foreach (var queue in new[] { InitValueDefs.ArenaHeroQueueType, InitValueDefs.RealtimeBattleHeroQueueType, InitValueDefs.Pvp3V3QueueType_1 })
                session.Ask(new CGSetHeroQueueRequest { queueType = queue, heroes = heroes });
        }
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void Old_words_and_fights_bear_the_name_and_face_of_today()
    {
        // Talk comes before Fight because it makes the two friends, and the first fight is a
        // challenge between friends. Both must come before the renaming, or the records would
        // never have held the old name.
        Talk();
        Fight();
        // Both names are kept as strings now, as the avatars themselves are about to change.
        var (oldName, otherName) = (game.Avatar.AvatarName, other.Player!.Avatar.AvatarName);
        game.Session.Ask(new CGChangeNameRequest { NickName = "Brandnew" });
        game.World.Change(game.Session, static player => (player.Avatar.HeadImage, player.Avatar.HeadImageBorder) = ("new face", "new frame"));
        foreach (var question in new PacketBase[]
                 {
                     new CGChatHistoryRequest(), new CGSelectAvatarRequest { avatarID = other.Player!.Id }, new CGGetFriendChallengeRequest(), new CGArenaLogRequest(), new CGGetBracketTopLogsRequest(),
                     new CGGet3V3LogsRequest(), new CGExplorePvpLogsRequest(), new CGGetRealtimeBattleLogsRequest(), new CGSearchAvatarRequest { name = "Brandnew" },
                 })
        {
            // Emptied before each question, so that a new name in an earlier answer cannot stand
            // in for one that is missing here.
            other.Sent.Clear();
            other.Ask(question);
            var read = other.Sent.SelectMany(Texts).ToHashSet();
            // The name of the question's type is given as the message, to tell which record
            // failed.
            Assert.True(read.IsSupersetOf(["Brandnew", "new face", "new frame"]) && !read.Contains(oldName), question.GetType().Name);
        }

        // An operator may have another name in mind.
        game.World.Change(game.Session, static player => player.Avatar.SetParamValue(ParamNameDefs.AvatarNickName, "Newest", false));
        // This name was set as a plain parameter and not by a rename request, and the search must
        // know it all the same.
        other.Ask(new CGSearchAvatarRequest { name = "Newest" });
        Assert.Equal(game.Player.Id, Assert.Single(other.Last<GCSearchAvatarResult>().lInfo).avatarID);

        // The console tells operators so, and the player goes on as before.
        Assert.Throws<InvalidDataException>(() => game.World.Change(other, static player => player.Avatar.SetParamValue(ParamNameDefs.AvatarNickName, "newest", false)));
        // "newest" differs from the taken "Newest" in case alone and is refused, and the refused
        // change leaves no trace on the player.
        Assert.Equal(otherName, other.Player!.Avatar.AvatarName);
    }

    void Talk()
    {
        game.Session.Ask(new PktChat { content = "Ahoy" });
        game.Session.Ask(new CGPrivateChatRequest { targetAvatarID = other.Player!.Id, content = "Ahoy" });
        // The friendship takes both steps: one side asks and the other accepts.
        game.Session.Ask(new CGFriendOperationRequest { eOp = EOp.Add, avatarID = other.Player.Id });
        other.Ask(new CGFriendOperationRequest { eOp = EOp.Accept, avatarID = game.Player.Id });
    }

    void Fight()
    {
        var id = other.Player!.Id;
        game.Session.Ask(new CGFriendChallengeRequest { friendID = id });
        game.Session.Ask(new CGFriendChallengeEndRequest { friendID = id, bWin = true });

        other.Ask(new CGSelectArenaListRequest());
        game.Session.Ask(new CGSelectArenaListRequest());
        // The rank is read here, after both have asked for the arena list, so the challenge names
        // the place the opponent holds now.
        game.Session.Ask(new CGArenaChallengeRequest { rank = other.Player.Avatar.BracketRank, sceneID = game.Tables.SceneList.First().ID });
        game.Session.Ask(new CGGet3v3ForChallengeRequest());
        game.Session.Ask(new CGChallenge3v3BeginRequest { rank = other.Player.Avatar.Arena3V3Rank, avatarID = id });

        foreach (var session in new[] { other, game.Session })
            session.Ask(new CGExploreSetHeroesRequest { exploreID = isle.ID, type = 1, lHeroes = heroes });
        // The opponent took a place on the isle in the loop above. Without that, RankOf would have
        // no rank to aim at.
        game.Session.Ask(new CGExploreSetHeroesRequest { exploreID = isle.ID, type = 1, targetRank = game.World.Ladder.Cell(isle.ID).RankOf(id), lHeroes = heroes });

        foreach (var session in new[] { other, game.Session })
            session.Ask(new CGRealtimeBattleEnqueueRequest());
        // The hall moves when it is told to: this step brings the two waiting players together,
        // and after one quits, the loop goes on until the session is reported as ended, so that
        // its log exists.
        game.World.Hall.Advance(100);
        game.Session.Ask(new CGRealtimeQuitRequest());
        while (game.Session.Last<RealtimeSessionInform>().eSession != ESession.End)
            game.World.Hall.Advance(100);
    }

    /// <summary>
    /// Walks through a packet and all packets and lists inside it. Strings have to be matched
    /// first, because a string is also an IEnumerable and would otherwise fall apart into
    /// characters that yield nothing. Properties declared by PacketBase itself are left out, and
    /// numbers, nulls and other objects give no text.
    /// </summary>
    static IEnumerable<string> Texts(object? value) => value switch
    {
        string text => [text],
        PacketBase packet => packet.GetType().GetProperties().Where(static field => field.DeclaringType != typeof(PacketBase)).SelectMany(field => Texts(field.GetValue(packet))),
        IEnumerable list => list.Cast<object?>().SelectMany(Texts),
        _ => [],
    };
}
