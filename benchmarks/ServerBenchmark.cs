/*
 * Starts a server process in a temporary folder, signs players in over connections and lets them
 * play for a given time, then reports waiting times, answers a second, processor use and memory.
 * Each player runs Play as a task of its own, and all of them add to the same two Times until the
 * token ends them. WithServer and SignIn are also open to other benchmarks.
 */
using System.Diagnostics;
using System.Globalization;
using Server.Net;
using Shared.Net.Packets;
using Testing;

namespace Bench;

/// <summary>
/// Players over real connections to a server process of its own: each keeps its link alive, fights a stage every ten
/// seconds and says something once a minute, which everybody hears.
/// </summary>
static class ServerBenchmark
{
    const int FirstStage = 100100;

    public static void Run(Report report, int clients, int seconds) => WithServer(async server =>
    {
        var start = Stopwatch.GetTimestamp();
        var players = await SignIn(server, clients);
        report.Note("server.clients", $"{clients} signed in after {Stopwatch.GetElapsedTime(start).TotalSeconds:F1} s");

        // Enough to fight and talk for hours.
        server.Type("push Energy 100000");
        server.Type("push ChatPoint 10000");
        // Nothing here waits for an answer to the two lines above, so the pause gives the server
        // time to work through them before its usage is first read.
        await Task.Delay(1000);

        var (answers, writes) = (new Times(), new Times());
        // Read after the sign-in, so that only the play counts: 30 s of processor time over 20 s
        // elapsed is 1.50 cores. Memory is the figure at the end, not a difference.
        var before = server.Usage;
        start = Stopwatch.GetTimestamp();
        using var end = new CancellationTokenSource(TimeSpan.FromSeconds(seconds));
        await Task.WhenAll(players.Select((player, i) => Task.Run(() => Play(player, i, answers, writes, end.Token))));
        var elapsed = Stopwatch.GetElapsedTime(start).TotalSeconds;
        var after = server.Usage;

        report.Add("server.p99", answers.Percentile(0.99), "ms", "minimum delay", NetSession.Delay);
        report.Add("server.median", answers.Percentile(0.5), "ms", "minimum delay", NetSession.Delay);
        report.Add("server.write", writes.Percentile(0.5), "ms", "minimum delay", NetSession.Delay);
        report.Note("server.answers", $"{answers.Count / elapsed:F0}/s");
        report.Note("server.processor", $"{(after.Processor - before.Processor).TotalSeconds / elapsed:F2} cores");
        report.Note("server.memory", $"{after.Bytes >> 20} MiB");
        foreach (var player in players)
            player.Dispose();
    });

    /// <summary>Lets some work run against a server process with a world of its own.</summary>
    internal static void WithServer(Func<ServerProcess, Task> work)
    {
        var folder = Directory.CreateTempSubdirectory("halyard-bench-").FullName;
        try
        {
            // Disposed on leaving the try block, thus before the finally block deletes the folder
            // it was given.
            using var server = new ServerProcess(folder, BuiltPackage.Folder);
            // Blocks until the work is done and rethrows its own exception, not an
            // AggregateException.
            work(server).GetAwaiter().GetResult();
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    internal static async Task<LightClient[]> SignIn(ServerProcess server, int clients)
    {
        var players = new LightClient[clients];
        // At most 50 sign-ins run at once. Each writes only its own slot, so the array needs no
        // lock and players keep their numbers.
        await Parallel.ForAsync(0, clients, new ParallelOptions { MaxDegreeOfParallelism = 50 }, async (i, _) =>
        {
            players[i] = new();
            await players[i].Connect(server.Port);
            await players[i].SignIn($"sailor{i.ToString(CultureInfo.InvariantCulture)}");
        });
        return players;
    }

    static async Task Play(LightClient player, int number, Times answers, Times writes, CancellationToken end)
    {
        // Everybody is somewhere else in the same minute, and in the same second.
        await Task.Delay(number % 1000, CancellationToken.None);
        // Counting from the player's number spreads the actions. Player 27 sends a heartbeat after
        // its first wait, enters the stage and chats at 30, and ends the stage at 35.
        for (var second = number; ; second++)
        {
            try
            {
                await Task.Delay(1000, end);
            }
            catch (OperationCanceledException)
            {
                return;
            }

            if (second % 3 == 0)
                await Ask(new CGHeartBeat());
            if (second % 10 == 0)
                await Ask(new CGEnterLevelRequest { levelID = FirstStage });
            if (second % 10 == 5)
            {
                await Ask(new CGLevelEndRequest { levelID = FirstStage, star = 3 });
                // Waited still belongs to the request just awaited, so this time counts among the
                // answers and among the writes.
                writes.Add(player.Waited);
            }

            if (second % 60 == 30)
                await Ask(new PktChat { content = "Anybody up for the regatta tonight?", channelID = PktChat.EChannel.EWorld });
        }

        // Awaited by the loop, so a player has one request under way at a time; a slow answer
        // delays the next second instead of piling up requests.
        async Task Ask<T>(IRequest<T> request) where T : PacketBase, new()
        {
            await player.Ask(request);
            answers.Add(player.Waited);
        }
    }
}
