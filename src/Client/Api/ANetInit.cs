using Shared.Net;

namespace Client.Api;

/// <summary>Readies the network for a start of the game. Later starts find everything in place.</summary>
public static class ANetInit
{
    public static void Init()
    {
        AConnections.Instance.InitEngine(new OnlineSubsystem(), AClientApis.Init);
        MonoInstancePool.getInstance<CApplicationQuit>();
        MonoInstancePool.getInstance<UEventUpdater>();
    }
}
