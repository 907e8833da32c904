using Shared.Net.Packets;

namespace Shared.Net;

/// <summary>The link to the front-end server, whose only job is to grant a gateway.</summary>
public sealed class AFrontEndClient
{
    readonly AConnections _net;
    readonly ClientSender sender;

    internal AFrontEndClient(AConnections net)
    {
        _net = net;
        sender = new ClientSender(net, _ => net.netReceiver?.tellClientDebugLog("Disconnected from front end server!"));
    }

    /// <summary>Asks for the gate as soon as the link stands.</summary>
    public Action? OnGate { get; set; }

    public bool connected => sender.connected;

    public async Task<bool> OnConnect(string sIp, int iPort)
    {
        _net.Engine.Log.log($"connect front end server {sIp}:{iPort}");
        var isConnected = await sender.OnConnect(sIp, iPort).ConfigureAwait(false);
        _net.Engine.Log.log($"connect front end server {sIp}:{iPort} {isConnected}");
        if (isConnected)
            OnGate?.Invoke();
        return isConnected;
    }

    public void OnDisconnect() => sender.OnDisconnect();

    public void RemoteCall(PacketBase pkt, CallBase? caller = null) => sender.RemoteCall(pkt, caller);
}
