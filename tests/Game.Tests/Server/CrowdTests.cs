/*
 * Checks the limits of friend requests, block lists, gifts and the tower board by filling each
 * beyond its end. Each test makes numbered captains in the store, gives them links or scores there
 * or by requests, and then reads what the server answers the one signed-in player. Where age
 * decides who is left out, entries are set a minute apart so that their order is certain.
 */
using Server.Commands;
using Server.Storage;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;
using EOp = Shared.Net.Packets.CGFriendOperationRequest.EOp;
using EResult = Shared.Net.Packets.GCFriendOperationResult.EResult;

namespace Game.Tests.Server;

/// <summary>Lists end somewhere. In a world of many captains everybody still finds their friends and themselves.</summary>
public sealed class CrowdTests : IDisposable
{
    readonly TestWorld game = new();

    Store Store => game.World.Store;

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Two more ask than are shown. The two oldest are missing at first, and refusing all must
    /// spare them, so they appear afterwards. If ten were shown, twelve would ask and captains
    /// three to twelve would be seen first.
    /// </summary>
    [Fact]
    public void A_friend_is_seen_among_those_who_ask_and_nobody_unseen_is_refused()
    {
        var asking = Captains(InitValueDefs.ShownFriendRequests + 2);
        foreach (var (minute, captain) in asking.Index())
            Store.SaveLink(captain, Link.Request, game.Player.Id, Now(minute));
        Assert.Equal(asking.Skip(2), Shown());
        Ask(EOp.RefuseAll);
        Assert.Equal(asking.Take(2), Shown());

        IEnumerable<string> Shown() => Ask(EOp.RequestList).lRequestList.Take(InitValueDefs.ShownFriendRequests).Select(static captain => captain.avatarID);
    }

    /// <summary>
    /// One more is asked than allowed, and that last one is turned down. A day and a minute later
    /// the first request is gone from the list, which leaves room for the one that was refused.
    /// </summary>
    [Fact]
    public void Who_never_answers_keeps_nobody_from_asking_others_the_next_day()
    {
        var others = Captains(InitValueDefs.MaxFriendRequest + 1);
        Assert.Equal([.. Enumerable.Repeat(EResult.Success, InitValueDefs.MaxFriendRequest), EResult.RequestListFull], others.Select(other => Ask(EOp.Add, other).eResult));
        game.GoTo(TestWorld.Start.AddDays(1).AddMinutes(1));
        Assert.Equal(others[1..^1], Ask(EOp.RequestMeList).lRequestList.Select(static captain => captain.avatarID));
        Assert.Equal(EResult.Success, Ask(EOp.Add, others[^1]).eResult);
    }

    /// <summary>
    /// The block list holds 100: the 101st still succeeds, and the earliest makes way for it.
    /// </summary>
    [Fact]
    public void Somebody_who_pesters_can_be_blocked_however_many_were_before()
    {
        var others = Captains(101);
        foreach (var (minute, other) in others.Index())
        {
            game.SetTime(TestWorld.Start.AddMinutes(minute));
            Assert.Equal(EResult.Success, Ask(EOp.ToBlackList, other).eResult);
        }

        Assert.Equal(others.Skip(1), Store.FindLinks(game.Player.Id, Link.Blocked));
    }

    /// <summary>
    /// Three friends are left over on the first day, so the second day has to begin with those who
    /// got nothing. Union drops friends who are given to twice, and both sides are sorted because
    /// the order of giving does not matter.
    /// </summary>
    [Fact]
    public void Who_has_more_friends_than_hearts_gives_to_all_of_them_in_turn()
    {
        var friends = Captains(game.Avatar.vipData.friendGiftCount + 3);
        foreach (var friend in friends)
            FriendCommands.Befriend(game.World, game.Player.Id, friend);
        var given = Give();
        game.GoTo(TestWorld.Start.AddDays(1));
        Assert.Equal(friends.Order(), given.Union(Give()).Order());

        List<string> Give()
        {
            game.Session.Ask(new CGFriendGiftRequest());
            return game.Session.Last<GCFriendGiftResult>().friendIDs;
        }
    }

    [Fact]
    public void Whoever_climbs_below_the_end_of_the_board_has_a_rank()
    {
        var first = TowerCommands.FirstScore(game.World.Rules.Clock);
        var others = Captains(120);
        // The scores repeat after 80 places, so 40 of the 120 captains share theirs with another.
        // The lowest is first + 2, which leaves first + 1 for the player below them all.
        foreach (var (place, other) in others.Index())
            Store.SaveParam(other, new(0, ParamNameDefs.TowerFloorScore, $"{first + 2 + place % 80}"));
        // A rank of 0 means none, as the player has no score yet. After the climb it has to be
        // 121, behind all others.
        Assert.Equal(0, Rank());
        game.World.Change(game.Session, player => player.Avatar.TowerFloorScore = first + 1);
        Assert.Equal(others.Count + 1, Rank());

        int Rank()
        {
            game.Session.Ask(new CGGetMyRankRequest { rankType = (int)ERankType.Tower });
            return game.Session.Last<GCGetMyRankResult>().myRank;
        }
    }

    GCFriendOperationResult Ask(EOp what, string whom = "")
    {
        game.Session.Ask(new CGFriendOperationRequest { eOp = what, avatarID = whom });
        return game.Session.Last<GCFriendOperationResult>();
    }

    /// <summary>
    /// The clock counts in seconds, hence the 60.
    /// </summary>
    long Now(int minute) => game.World.Rules.Now + 60 * minute;

    /// <summary>
    /// Numbers start at 100, so that the ids have equal length and sort as text in the order they
    /// were made. A second call in the same world would make the same ids again.
    /// </summary>
    List<string> Captains(int count)
    {
        List<string> ids = [.. Enumerable.Range(100, count).Select(static number => $"captain{number}")];
        ids.ForEach(id => Store.AddAvatar(id, id, id));
        return ids;
    }
}
