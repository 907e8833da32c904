/*
 * Plays the client's part in a test: Ask hands a request to the world at once, and whatever the
 * world sends back piles up in Sent, where Last finds the newest packet of a type. SignIn comes
 * first, then MakeAvatar or a request for an existing avatar.
 */
using Server.World;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.Server;

/// <summary>A client without a network. Packets still go through their encoding both ways.</summary>
sealed class TestSession(GameWorld world) : Session
{
    public List<PacketBase> Sent { get; } = [];

    public bool IsClosed { get; private set; }

    public override string Name => "test";

    public string? From { get; init; }

    public override string? Address => From;

    /// <summary>A link that is still busy with what came before.</summary>
    public bool IsSlow { get; set; }

    public override bool HasRoom => !IsSlow;

    public override void Close() => IsClosed = true;

    /// <summary>
    /// The copy is taken at the moment of sending, so later changes to the server's object do not
    /// reach the record.
    /// </summary>
    protected override void Send(PacketBase packet, bool isAnswer) => Sent.Add(Copy(packet));

    public void Ask(PacketBase request) => world.Handle(this, Copy(request));

    /// <summary>
    /// Throws when no such packet has come, and returns an older one if the latest request brought
    /// none.
    /// </summary>
    public T Last<T>() where T : PacketBase => Sent.OfType<T>().Last();

    public void SignIn(string name, string device)
    {
        Ask(new CLLoginRequest { username = name, deviceID = device });
        var login = Last<LCLoginResult>();
        Assert.Equal(LCLoginResult.EResult.Success, login.eResult);
        // The token and account name come out of the login answer, so entering the game cannot be
        // asked for earlier.
        Ask(new CGEnterGameRequest { sessionID = login.sToken, username = login.sAccount });
    }

    public string MakeAvatar()
    {
        Ask(new CGGetRandomUsernameRequest());
        Ask(new CGCreateAvatarRequest { nickName = Last<GCGetRandomUsernameResult>().randomName, contentID = 1 });
        var avatar = Last<GCCreateAvatarResult>();
        Assert.Equal(GCCreateAvatarResult.EResult.CreateSucc, avatar.result);
        Ask(new CGSelectAvatarRequest { avatarID = avatar.avatarID });
        return avatar.avatarID;
    }

    /// <summary>
    /// Writes the packet and reads the bytes into a new object of the same type, so client and
    /// server share no object and a field that the encoding leaves out is lost here too.
    /// </summary>
    public static PacketBase Copy(PacketBase packet)
    {
        var copy = (PacketBase)Activator.CreateInstance(packet.GetType())!;
        copy.DoRead(packet.DoWrite(), 0, 0);
        return copy;
    }
}
