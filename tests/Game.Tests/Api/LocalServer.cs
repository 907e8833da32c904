using System.Globalization;
using System.Runtime.InteropServices;
using Engine.Scene;
using global::Server;
using global::Server.Net;
using global::Server.Storage;
using global::Server.World;
using Microsoft.Data.Sqlite;
using Microsoft.Win32.SafeHandles;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Testing;

namespace Game.Tests.Api;

/// <summary>A real server on a loopback port, which can be killed and started again with what it has stored.</summary>
sealed partial class LocalServer : IDisposable
{
    readonly string file = Path.Combine(Path.GetTempPath(), $"halyard-{Guid.NewGuid():N}.db");
    GameServer? server;

    /// <param name="people">Brings captains into the world before anybody can enter it.</param>
    public LocalServer(Action<GameWorld>? people = null)
    {
        NetSession.Delay = 0;
        World = Start(people);
    }

    public GameWorld World { get; private set; }

    /// <summary>Its own also while it is down.</summary>
    public int Port { get; } = FreePort.Find();

    public GameWorld Start(Action<GameWorld>? people = null)
    {
        var clock = new GameClock(TimeProvider.System);
        var log = new AOutput();
        log.RegistOutputDel((_, _) => { });
        World = new(new GameRules(new AItemDataManager(TestContent.Tables, clock), clock), new Store(file), log, new Random(5));
        people?.Invoke(World);
        server = new(World, log, Port);
        return World;
    }

    public void Kill()
    {
        server?.Dispose();
        server = null;
        World.Store.Dispose();
    }

    /// <summary>Runs something between two requests and waits for it.</summary>
    public void Do(Action action)
    {
        using var done = new ManualResetEventSlim();
        server!.Post(() =>
        {
            action();
            done.Set();
        });
        done.Wait();
    }

    /// <summary>Types a line on the console.</summary>
    public void Type(string command) => ServerConsole.Create([server!], new(_ => Stream.Null, World.Log), new StringReader(command), TextWriter.Null).run();

    public void Push(PacketBase packet) => Do(() =>
    {
        foreach (var session in World.Online)
            session.Push(packet);
    });

    /// <summary>As a paused program: links stay, and nobody gets an answer until the result is disposed.</summary>
    public IDisposable Freeze()
    {
        var (begin, end) = (new ManualResetEventSlim(), new ManualResetEventSlim());
        server!.Post(() =>
        {
            begin.Set();
            end.Wait();
        });
        begin.Wait();
        return new Subscription(end.Set);
    }

    /// <summary>Nothing more can be stored until the result is disposed.</summary>
    public IDisposable FillDisk()
    {
        var (log, kept) = (0, 0);
        Do(() =>
        {
            // Once all changes are in the database itself, nobody reads the file that takes the next ones.
            World.Sync();
            using (var database = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString()))
            {
                database.Open();
                using var command = database.CreateCommand();
                command.CommandText = "PRAGMA wal_checkpoint(TRUNCATE)";
                command.ExecuteNonQuery();
            }

            log = int.Parse(Path.GetFileName(Directory.GetFiles("/proc/self/fd").First(open => new FileInfo(open).LinkTarget == $"{file}-wal")), CultureInfo.InvariantCulture);
            kept = dup(log);
            using var full = File.OpenHandle("/dev/full", access: FileAccess.ReadWrite);
            _ = dup2((int)full.DangerousGetHandle(), log);
        });
        return new Subscription(() => Do(() =>
        {
            _ = dup2(kept, log);
            new SafeFileHandle(kept, ownsHandle: true).Dispose();
        }));
    }

    public void CutLinks() => Do(() =>
    {
        foreach (var session in World.Online.ToList())
            session.Close();
    });

    public void Dispose()
    {
        if (server is not null)
            Kill();
        foreach (var part in new[] { "", "-wal", "-shm" })
            File.Delete(file + part);
    }

    [LibraryImport("libc")]
    private static partial int dup(int file);

    [LibraryImport("libc")]
    private static partial int dup2(int file, int place);
}
