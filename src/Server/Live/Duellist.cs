using Shared.Net.Packets;

namespace Server.Live;

/// <summary>One side of a live match.</summary>
/// <param name="IsRobot">Nobody sits there: the server gives the orders.</param>
public sealed record Duellist(RealtimeAvatarInfo Info, bool IsRobot)
{
    public string Id => Info.avatarID;

    /// <summary>The link is down. Until the player is back, the server gives the orders.</summary>
    public bool IsAbsent { get; set; }

    public bool IsReady { get; set; }

    /// <summary>Bouts that this side has lost.</summary>
    public int Lost { get; set; }
}
