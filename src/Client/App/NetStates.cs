using System.Net.Sockets;

namespace Client.App;

/// <summary>Looks at the network from the outside.</summary>
public static class NetStates
{
    /// <summary>Whether a server takes connections. Waits as long as it may, so not for the main thread.</summary>
    public static bool _TryPing(string strIpAddress, int intPort, int nTimeoutMsec)
    {
        using var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        try
        {
            using var patience = new CancellationTokenSource(nTimeoutMsec);
            socket.ConnectAsync(strIpAddress, intPort, patience.Token).AsTask().GetAwaiter().GetResult();
            return true;
        }
        catch (Exception error) when (error is SocketException or OperationCanceledException or ArgumentException or NotSupportedException)
        {
            return false;
        }
    }

    public static string Util_MacAddress() => SdkPlugins.deviceId;
}
