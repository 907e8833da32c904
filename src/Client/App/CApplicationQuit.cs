using Engine.Scene;
using Shared.Net;

namespace Client.App;

/// <summary>Leaves the server properly when the game ends.</summary>
public sealed class CApplicationQuit : Component
{
    public static bool bQuited { get; internal set; }

    /// <summary>Ends the game; set by whoever owns the window.</summary>
    public static Action Quit { get; set; } = static () => { };

    protected override void Destroyed()
    {
        if (bQuited)
            return;
        bQuited = true;
        AConnections.Instance.Gateway.OnDisconnect(false);
    }
}
