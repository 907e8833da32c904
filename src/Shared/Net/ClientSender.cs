using Shared.Net.Packets;

namespace Shared.Net;

/// <summary>Keeps one link to a server at a time and sends requests over it.</summary>
public sealed class ClientSender
{
    readonly AConnections _net;
    readonly Lock _lock = new();
    readonly HashSet<ClientConnection> _opened = [];
    ClientConnection? m_client;
    CancellationTokenSource? _attempt;

    /// <param name="closed">Hears of the end of each link, and whether it was still in use.</param>
    internal ClientSender(AConnections net, Action<bool> closed)
    {
        _net = net;
        net.Engine.AddClientDisconnectedEvent(connection =>
        {
            if (Forget(connection, out var wasInUse))
                closed(wasInUse);
        });
    }

    public bool connected => Current is not null;

    ClientConnection? Current
    {
        get
        {
            lock (_lock)
                return m_client;
        }
    }

    /// <summary>Leaves the present link and opens another. A later call or a disconnect ends an attempt that still runs.</summary>
    public async Task<bool> OnConnect(string sIp, int iPort)
    {
        OnDisconnect();
        var attempt = new CancellationTokenSource();
        lock (_lock)
            _attempt = attempt;

        var connection = await _net.Engine.Connect(sIp, iPort, attempt.Token).ConfigureAwait(false);
        var isConnected = connection is not null && Adopt(connection, attempt);
        _net.netReceiver?.tellClientDebugLog($"{(isConnected ? "connect success" : "failed to connect server")} {sIp}:{iPort}");
        return isConnected;
    }

    public void OnDisconnect()
    {
        ClientConnection? client;
        CancellationTokenSource? attempt;
        lock (_lock)
        {
            (client, m_client) = (m_client, null);
            (attempt, _attempt) = (_attempt, null);
        }

        attempt?.Cancel();
        client?.CloseConnection();
    }

    /// <summary>Sends a request when connected. The handler is in place and the receiver told before it can be answered.</summary>
    public void RemoteCall(PacketBase pkt, CallBase? caller)
    {
        if (Current is not { } client)
            return;

        var stream = new ByteStream(1024, eMessageType.PacketID_RpcRequest);
        stream.WritePacket(pkt);
        if (caller is not null)
            _net.Handlers.RegistPackets(caller);
        _net.netReceiver?.receiveSendPacket(pkt.packetDefs);
        _net.netReceiver?.receiveSendPacket(pkt);
        client.SendPacket(stream);
    }

    bool Adopt(ClientConnection connection, CancellationTokenSource attempt)
    {
        bool isWanted;
        lock (_lock)
        {
            isWanted = _attempt == attempt;
            if (isWanted)
            {
                _attempt = null;
                m_client = connection;
                _opened.Add(connection);
            }
        }

        if (isWanted)
            connection.Start();
        else
            connection.CloseConnection();
        return isWanted;
    }

    bool Forget(ClientConnection connection, out bool wasInUse)
    {
        lock (_lock)
        {
            wasInUse = m_client == connection;
            if (wasInUse)
                m_client = null;
            return _opened.Remove(connection);
        }
    }
}
