using System.Net;
using System.Net.Sockets;
using Server.DataAccess;
using Shared.Net;
using Shared.Util;

namespace Server.Net;

public enum EServerType
{
    EFrontEndServer = 0, ELoginServer = 1, EGameServer = 2, EClusterServer = 3, ENodeServer = 4, ELogServer = 5, EGMServer = 6,
    EMasterServer = 7, EGatewayServer = 8, EOnefoldServer = 9, EActivationServer = 10, EMainServer = 11, EMinerServer = 12,
    EPvpServer = 13, EPvpClusterServer = 14, EBattleServer = 15, EP2PServer = 255, ETest = 256, EInvalid = 257,
}

/// <summary>Something that does a little work with every turn of the server.</summary>
public interface ITickableSystem
{
    void Tick(double fDeltaSec);
}

/// <summary>
/// Accepts connections and runs the server's turns. Turns and requests are handled by one worker, one at a time, so that
/// game rules need no locks.
/// </summary>
public sealed class EngineServer : IDisposable
{
    const int TurnMilliseconds = 5;
    const int TurnMillisecondsAlone = 50;
    const int SlowMilliseconds = 300;
    const int SendThreads = 3;
    const int LongestRequest = 64 << 10;
    const int AcceptPauseMilliseconds = 50;
    const int SilenceCheckMilliseconds = 1000;

    readonly AOutput log;
    readonly TimeProvider time;
    readonly List<ITickableSystem> m_vSubSystems = [];
    readonly List<TcpListener> listeners = [];
    readonly Timer silences;
    long lastTurn;
    int isTurnQueued;
    volatile bool isClosing;
    volatile bool isRefusing;

    public EngineServer(AOutput log, int iNumBackThread, TimeProvider? time = null)
    {
        this.log = log;
        this.time = time ?? TimeProvider.System;
        Network = new(log, iNumSendTread: SendThreads) { MaximumFrameLength = LongestRequest };
        Dispatcher = new(log);
        Network.Requested = Dispatcher.Process;
        Tasks = new(log);
        RegistSubSystem(Tasks);
        Tasks.Initialize(iNumBackThread);
        lastTurn = this.time.GetTimestamp();
        new Thread(QueueTurns) { IsBackground = true, Name = "Server turns" }.Start();
        silences = new(_ => DropIdle(), null, SilenceCheckMilliseconds, SilenceCheckMilliseconds);
    }

    /// <summary>How many links there may be at a time. Files and databases need room as well.</summary>
    public int MostLinks { get; set; } = 8000;

    /// <summary>How many of them may come from one address. This machine itself has no limit of its own.</summary>
    public int MostLinksPerAddress { get; set; } = 64;

    /// <summary>Clients say something every few seconds; whoever does not for so long is gone, or was never a client.</summary>
    public TimeSpan LongestSilence { get; set; } = TimeSpan.FromSeconds(30);

    /// <summary>Whoever takes nothing of what waits for so long has stopped to read, whatever they say.</summary>
    public TimeSpan LongestStall { get; set; } = TimeSpan.FromSeconds(10);

    /// <summary>How many bytes may wait to leave on all links together. Beyond that, those go for whom most is waiting.</summary>
    public long MostBytesWaiting { get; set; } = 256 << 20;

    public NetEngine Network { get; }
    public RPCSerivceDispatcher Dispatcher { get; }
    public CLongRunningTaskMgr Tasks { get; }
    public ClientList ClientConnections { get; } = new();
    public EServerType eServerType { get; private set; }

    /// <summary>Turns begin once the host has registered everything.</summary>
    public bool bAllSubSystemRegisted { get; set; }

    public void RegistSubSystem(ITickableSystem subSystem) => m_vSubSystems.Add(subSystem);

    /// <summary>
    /// Listens on an address of this machine: "localhost" for both kinds of loopback, "any" for everybody. Port 0 takes a
    /// free one. Throws when the port is taken.
    /// </summary>
    /// <returns>The port.</returns>
    public int ServerStartUp(string sIP, int iPort, EServerType eType)
    {
        eServerType = eType;
        foreach (var address in Addresses(sIP))
        {
            TcpListener listener;
            try
            {
                // Where the system knows only the older protocol, there is no such listener at all.
                listener = new(address, iPort);

                // The other listener takes what comes over the older protocol.
                if (address.AddressFamily == AddressFamily.InterNetworkV6)
                    listener.Server.DualMode = false;
                listener.Start();
            }
            catch (SocketException error) when (address.AddressFamily == AddressFamily.InterNetworkV6 && listeners.Count > 0)
            {
                log.log($"Not listening on {address}: {error.Message}");
                continue;
            }

            iPort = ((IPEndPoint)listener.LocalEndpoint).Port;
            listeners.Add(listener);
            log.log($"Listening on {address}:{iPort}");
            _ = Accept(listener);
        }

        return iPort;
    }

    public void Dispose()
    {
        isClosing = true;
        silences.Dispose();
        foreach (var listener in listeners)
            listener.Stop();
        ClientConnections.Dispose();

        // The last results are told here, when no request is handled any more.
        Network.Dispose();
        Tasks.Shutdown();
    }

    static IPAddress[] Addresses(string name) => name switch
    {
        "localhost" => [IPAddress.Loopback, IPAddress.IPv6Loopback],
        "any" => [IPAddress.Any, IPAddress.IPv6Any],
        _ => [IPAddress.Parse(name)],
    };

    async Task Accept(TcpListener listener)
    {
        while (true)
        {
            try
            {
                var socket = await listener.AcceptSocketAsync().ConfigureAwait(false);
                var connection = new ClientConnection(socket, Network);
                if (HasRoomFor(connection))
                {
                    ClientConnections.Add(connection);
                    connection.Start();
                }
                else
                    socket.Close(timeout: 0);
            }
            catch (Exception error) when (isClosing && error is ObjectDisposedException or InvalidOperationException or SocketException)
            {
                return;
            }
            catch (Exception error)
            {
                // A peer that was gone before we took it, or more links than this machine can hold. The next one may be fine.
                if (!isRefusing)
                    log.log($"Accept: {error.Message}", ELogLevel.Warning);
                isRefusing = true;
                await Task.Delay(AcceptPauseMilliseconds).ConfigureAwait(false);
            }
        }
    }

    bool HasRoomFor(ClientConnection connection)
    {
        var address = connection.Address;
        var hasRoom = ClientConnections.Count < MostLinks && (IPAddress.IsLoopback(address) || ClientConnections.CountFrom(address) < MostLinksPerAddress);

        // One line for a whole crowd.
        if (!hasRoom && !isRefusing)
            Network.TellFault($"No room for {connection.ConnectionDesc} and those after it: there are {ClientConnections.Count} links");
        isRefusing = !hasRoom;
        return hasRoom;
    }

    void DropIdle()
    {
        // Clients give up a link after ten seconds themselves, so a full house need not wait longer.
        var longest = ClientConnections.Count < MostLinks ? LongestSilence : LongestSilence / 3;
        var waiting = 0L;
        foreach (var connection in ClientConnections.Clients.OrderBy(static connection => connection.SendingBytes))
        {
            waiting += connection.SendingBytes;
            if (connection.Silence > longest || connection.Stall > LongestStall || waiting > MostBytesWaiting)
                connection.CloseConnection();
        }
    }

    /// <summary>A thread of its own sleeps between turns. Threads of the pool, which timers use, spin for a while before they do.</summary>
    void QueueTurns()
    {
        var turn = new ServerTickTask(this);
        while (!isClosing)
        {
            Thread.Sleep(ClientConnections.Count > 0 ? TurnMilliseconds : TurnMillisecondsAlone);
            if (bAllSubSystemRegisted && Interlocked.Exchange(ref isTurnQueued, 1) == 0)
                Network.QueForProcessing(turn);
        }
    }

    void ServerTick()
    {
        Interlocked.Exchange(ref isTurnQueued, 0);
        var now = time.GetTimestamp();
        var delta = time.GetElapsedTime(lastTurn, now).TotalSeconds;
        lastTurn = now;
        foreach (var system in m_vSubSystems)
        {
            var start = time.GetTimestamp();
            try
            {
                system.Tick(delta);
            }
            catch (Exception error)
            {
                log.log($"Tick exception {error}", ELogLevel.Error);
            }

            if (time.GetElapsedTime(start).TotalMilliseconds is > SlowMilliseconds and var milliseconds)
                log.log($"{system.GetType().FullName} spans (ms) {milliseconds:F0}");
        }
    }

    sealed class ServerTickTask(EngineServer server) : IProducerConsumerTask
    {
        public void DoWork() => server.ServerTick();
    }
}
