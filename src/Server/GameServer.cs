using Server.DataAccess;
using Server.Net;
using Server.World;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Util;

namespace Server;

/// <summary>Lets clients into a world over the network.</summary>
public sealed class GameServer : IDisposable, ITickableSystem
{
    /// <summary>By how many seconds clients may be wrong.</summary>
    const int MostDrift = 2;

    readonly EngineServer engine;
    readonly GameWorld world;
    readonly PostOffice post;
    readonly Dictionary<ClientConnection, NetSession> sessions = [];
    readonly SemaphoreSlim questions = new(1);
    double fraction, told;

    /// <param name="port">0 takes a free one.</param>
    public GameServer(GameWorld world, AOutput log, int port)
    {
        this.world = world;
        post = new(TimeProvider.System);
        engine = new(log, iNumBackThread: 2);
        foreach (var packet in PacketCatalog.All.Where(packet => packet.Roles.HasFlag(PacketRoles.Request)))
            engine.Dispatcher.RegistHandler(new WorldCaller(this, packet));
        engine.Network.AddClientDisconnectedEvent(Leave);
        engine.RegistSubSystem(this);
        engine.bAllSubSystemRegisted = true;
        world.Store.IsGrouping = true;
        world.Workers = work => engine.Tasks.AddTask(new LongWork(work));

        // In a turn of its own: clients that come at once are told where the gateway is, so they have to wait until that is known.
        Port = Ask(world => (world.Gateway = ("127.0.0.1", engine.ServerStartUp("localhost", port, EServerType.EGatewayServer))).Port).GetAwaiter().GetResult();
    }

    public int Port { get; }

    public GameWorld World => world;

    /// <summary>See <see cref="SocketPolicy"/>.</summary>
    public byte[]? PolicyDocument { set => engine.Network.PolicyDocument = value; }

    /// <summary>The most links at a time, and the most from one address of another machine.</summary>
    public (int All, int PerAddress) Links { set => (engine.MostLinks, engine.MostLinksPerAddress) = value; }

    /// <summary>The long tasks that wait, how often each command came and how long it took.</summary>
    public string Status => $"task count {engine.Tasks.WaitingCount}\n{engine.Dispatcher.Status()}";

    /// <summary>Writes the commands and their times to the log once a minute.</summary>
    public bool bPrintStatus
    {
        get => engine.Dispatcher.bPrintStatus;
        set => engine.Dispatcher.bPrintStatus = value;
    }

    /// <summary>Runs something between two requests.</summary>
    public void Post(Action action) => engine.Network.QueForProcessing(new Work(action, engine.Network.Log));

    /// <summary>
    /// Has a question answered between two requests, for whoever does not come as a client. They wait for each other, so that
    /// all together take no more time than a link.
    /// </summary>
    public async Task<T> Ask<T>(Func<GameWorld, T> question)
    {
        await questions.WaitAsync().ConfigureAwait(false);
        try
        {
            var answer = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
            Post(() =>
            {
                try
                {
                    answer.SetResult(question(world));
                }
                catch (Exception error)
                {
                    answer.SetException(error);
                }
            });
            return await answer.Task.ConfigureAwait(false);
        }
        finally
        {
            questions.Release();
        }
    }

    public void Dispose()
    {
        engine.Dispose();
        world.Sync();
    }

    void ITickableSystem.Tick(double fDeltaSec)
    {
        KeepTime(fDeltaSec);
        world.Hall.Advance((int)(fDeltaSec * 1000 + fraction));
        fraction = (fDeltaSec * 1000 + fraction) % 1;
        if (!post.HasDue)
            return;
        world.Sync();
        post.Deliver();
    }

    /// <summary>Clients hear the time when they enter and count on by themselves. When somebody sets the clock they have to hear it again.</summary>
    void KeepTime(double passed)
    {
        var now = world.Rules.Now;
        if (Math.Abs(now - (told += passed)) <= MostDrift)
            return;
        told = now;
        foreach (var session in world.Online)
            session.Push(new GCEnterGameResult { serverTime = now });
    }

    void Handle(ClientConnection connection, PacketBase request)
    {
        if (!sessions.TryGetValue(connection, out var session))
            sessions.Add(connection, session = new(connection, post));
        if (!session.IsClosing)
            world.Handle(session, request);
    }

    void Leave(ClientConnection connection)
    {
        engine.ClientConnections.Remove(connection);
        if (sessions.Remove(connection, out var session))
            world.Disconnected(session);
    }

    sealed class WorldCaller(GameServer server, PacketInfo packet) : CallerBase
    {
        public override int GetSign() => packet.Id;

        public override PacketBase Create() => packet.Create();

        public override void Call(IResponer response, PacketBase request) => server.Handle(response.Client, request);
    }

    sealed class LongWork(Func<Action> work) : CLongRunningTask
    {
        Action? finish;

        public override ETaskExecResult Execute()
        {
            finish = work();
            return ETaskExecResult.eTaskExecResult_Ok;
        }

        public override void Finished() => finish?.Invoke();
    }

    sealed class Work(Action action, AOutput log) : IProducerConsumerTask
    {
        public void DoWork()
        {
            try
            {
                action();
            }
            catch (Exception error)
            {
                log.log(error.ToString(), ELogLevel.Error);
            }
        }
    }
}
