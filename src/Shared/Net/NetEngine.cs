using System.Net;
using System.Net.Sockets;
using Shared.Util;

namespace Shared.Net;

public delegate void ClientEventHandler(ClientConnection connection);

/// <summary>
/// Carries connections through three worker queues. All messages are handled by the one process worker, in the order
/// in which they arrived on their connection.
/// </summary>
public sealed class NetEngine(AOutput log, int iNumTickThreads = 1, int iNumSendTread = 1) : IDisposable
{
    const int MillisecondsPerMinute = 60_000, FaultsToldPerMinute = 100;

    readonly ProducerConsumerQueue m_queClientTick = new("Net tick", iNumTickThreads, ThreadPriority.Normal, log);
    readonly ProducerConsumerQueue m_queClientProcess = new("Net process", 1, ThreadPriority.Normal, log);
    readonly ProducerConsumerQueue m_queClientSend = new("Net send", iNumSendTread, ThreadPriority.Highest, log);
    readonly Lock lockObj = new();
    ClientEventHandler[] OnClientDisconnected = [];
    (long Minute, int Count) faults;

    public AOutput Log => log;

    /// <summary>How long one address may take to answer.</summary>
    public TimeSpan ConnectTimeout { get; set; } = TimeSpan.FromSeconds(8);

    public Func<string, CancellationToken, Task<IPAddress[]>> FindAddresses { get; set; } = Dns.GetHostAddressesAsync;

    /// <summary>A peer that announces a longer frame is dropped. Battle scripts run to megabytes, requests stay small.</summary>
    public int MaximumFrameLength { get; set; } = 32 << 20;

    /// <summary>Takes answers and pushed messages.</summary>
    public Action<Packet>? ReceivedBytes { get; set; }

    /// <summary>Takes requests and what servers tell each other; false when it does not know the packet id.</summary>
    public Func<ClientConnection, Packet, bool>? Requested { get; set; }

    /// <summary>What a peer gets that asks for the socket policy instead of sending frames.</summary>
    public byte[]? PolicyDocument { get; set; }

    /// <summary>Writes to the log what is wrong with a link. Whoever comes back again and again does not fill the disk with it.</summary>
    public void TellFault(string fault, ELogLevel level = ELogLevel.Warning)
    {
        int count;
        lock (lockObj)
        {
            var minute = Environment.TickCount64 / MillisecondsPerMinute;
            count = minute == faults.Minute ? faults.Count + 1 : 1;
            faults = (minute, count);
        }

        if (count <= FaultsToldPerMinute)
            log.log(count < FaultsToldPerMinute ? fault : $"{fault} (for the rest of this minute no more is told of links)", level);
    }

    public void AddClientDisconnectedEvent(ClientEventHandler handler)
    {
        lock (lockObj)
            OnClientDisconnected = [.. OnClientDisconnected, handler];
    }

    /// <summary>
    /// Tries the addresses of a server one after the other. The connection that it returns has yet to be started, so that
    /// its owner knows it before anything arrives.
    /// </summary>
    public async Task<ClientConnection?> Connect(string sIP, int iPort, CancellationToken cancellation = default)
    {
        foreach (var address in await LookUp(sIP, cancellation).ConfigureAwait(false))
        {
            if (cancellation.IsCancellationRequested)
                break;
            if (await Connect(address, iPort, cancellation).ConfigureAwait(false) is { } socket)
                return new ClientConnection(socket, this);
            log.log($"connect {address} failed");
        }

        return null;
    }

    public void Dispose()
    {
        m_queClientTick.Dispose();
        m_queClientProcess.Dispose();
        m_queClientSend.Dispose();
    }

    public void QueForProcessing(IProducerConsumerTask task) => m_queClientProcess.EnqueueTask(task);

    internal void QueForTick(ClientConnection connection) => m_queClientTick.EnqueueTask(connection);

    internal void QueForSend(ClientConnection connection) => m_queClientSend.EnqueueTask(connection);

    internal void Process(ClientConnection connection, Packet packet)
    {
        switch (packet.Type)
        {
            case eMessageType.PacketID_RpcResult or eMessageType.PacketID_PushedMessage:
                if (ReceivedBytes is { } received)
                    received(packet);
                else
                    connection.Complain("Nobody waits for an answer");
                break;
            case < eMessageType.PacketID_RpcRequest or > eMessageType.PacketID_ServerPushedMessage:
                connection.Complain($"There are no messages of type {(int)packet.Type}");
                break;
            default:
                if (Requested?.Invoke(connection, packet) == true)
                    break;
                connection.Complain($"Nobody takes {MessageName(packet.Type)} {packet.m_iPacket}");
                if (packet.Type == eMessageType.PacketID_RpcRequest)
                    connection.CloseConnection();
                break;
        }
    }

    internal void RaseClientDisconnectedEvent(ClientConnection connection)
    {
        // Handlers take locks of their own and may add handlers, so they run outside ours.
        foreach (var handler in OnClientDisconnected)
        {
            try
            {
                handler(connection);
            }
            catch (Exception error)
            {
                log.log($"Disconnect handler: {error}", ELogLevel.Error);
            }
        }
    }

    static string MessageName(eMessageType type) => type switch
    {
        eMessageType.PacketID_RpcRequest => "RPCRequestPacket",
        eMessageType.PacketID_ServerNotify => "ServerNotifyPacket",
        eMessageType.PacketID_ServerNotifyResult => "ServerNotifyResultPacket",
        _ => "ServerPushedMessagePacket",
    };

    async Task<IPAddress[]> LookUp(string name, CancellationToken cancellation)
    {
        using var attempt = StartAttempt(cancellation);
        try
        {
            return await FindAddresses(name, attempt.Token).ConfigureAwait(false);
        }
        catch (Exception error) when (IsNoConnection(error))
        {
            log.log($"connect {name} failed: {error.Message}");
            return [];
        }
    }

    async Task<Socket?> Connect(IPAddress address, int port, CancellationToken cancellation)
    {
        using var attempt = StartAttempt(cancellation);
        Socket? socket = null;
        try
        {
            socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
            await socket.ConnectAsync(address, port, attempt.Token).ConfigureAwait(false);
            return socket;
        }
        catch (Exception error) when (IsNoConnection(error))
        {
            socket?.Dispose();
            return null;
        }
    }

    CancellationTokenSource StartAttempt(CancellationToken cancellation)
    {
        var attempt = CancellationTokenSource.CreateLinkedTokenSource(cancellation);
        attempt.CancelAfter(ConnectTimeout);
        return attempt;
    }

    // Refused, unreachable, too late, or an address or port that cannot exist.
    static bool IsNoConnection(Exception error) => error is SocketException or ArgumentException or OperationCanceledException;
}
