using Server.Storage;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;
using EOp = Shared.Net.Packets.CGFriendOperationRequest.EOp;

namespace Game.Tests.Server;

/// <summary>Lists end somewhere. In a world of many captains everybody still finds their friends and themselves.</summary>
public sealed class CrowdTests : IDisposable
{
    readonly TestWorld game = new();

    Store Store => game.World.Store;

    public void Dispose() => game.Dispose();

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

    GCFriendOperationResult Ask(EOp what, string whom = "")
    {
        game.Session.Ask(new CGFriendOperationRequest { eOp = what, avatarID = whom });
        return game.Session.Last<GCFriendOperationResult>();
    }

    long Now(int minute) => game.World.Rules.Now + 60 * minute;

    List<string> Captains(int count)
    {
        List<string> ids = [.. Enumerable.Range(100, count).Select(static number => $"captain{number}")];
        ids.ForEach(id => Store.AddAvatar(id, id, id));
        return ids;
    }
}
