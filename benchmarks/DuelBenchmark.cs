/*
 * Lets pairs of players fight live duels on a running server and measures the time between two
 * battle packets that reach the same player. Run signs the players in, prepares them by server
 * commands, sets their packet handlers and only then queues them. The handlers share one
 * collection of times and a flag that opens it for the measured seconds, while KeepAlive sends
 * heartbeats beside all this.
 */
using System.Diagnostics;
using System.Globalization;
using Shared.Net.Packets;
using Shared.Tables;
using Testing;

namespace Bench;

/// <summary>Many live duels at once: how evenly the steps of their fights reach the players.</summary>
static class DuelBenchmark
{
    const int Intended = 100;

    static readonly int[] Team = [10101, 10102, 10104, 10105, 10107];

    public static void Run(Report report, int matches, int seconds) => ServerBenchmark.WithServer(async server =>
    {
        var players = await ServerBenchmark.SignIn(server, matches * 2);
        using var end = new CancellationTokenSource();
        _ = Task.WhenAll(players.Select(player => KeepAlive(player, end.Token)));
        // The heroes must be there before the players put them into their queue, so the commands
        // get a second to take effect.
        foreach (var hero in Team)
            server.Type($"give {hero.ToString(CultureInfo.InvariantCulture)} 1");
        server.Type("level 30"); // duels are not for beginners
        await Task.Delay(1000);
        var (steps, isMeasured) = (new Times(), false);
        foreach (var player in players)
        {
            // Each player has its own last moment, where 0 means that no step has come yet, so the
            // first one gives no interval.
            var last = 0L;
            player.Pushed = packet =>
            {
                if (packet is RealtimeSessionInform { eSession: RealtimeSessionInform.ESession.Battle })
                    _ = player.Send(new CGRealtimeReadyRequest());
                if (packet is not RealtimeBattleInform)
                    return;
                var now = Stopwatch.GetTimestamp();
                if (isMeasured && last != 0)
                    steps.Add(Stopwatch.GetElapsedTime(last, now));
                // Kept up to date outside the measured time too, so the first measured interval
                // begins at a real step.
                last = now;
            };
        }

        foreach (var player in players)
        {
            await player.Send(new CGSetHeroQueueRequest { queueType = InitValueDefs.RealtimeBattleHeroQueueType, heroes = [.. Team] });
            await player.Ask(new CGRealtimeBattleEnqueueRequest());
        }

        // The first seconds belong to the compiler.
        await Task.Delay(3000);
        var (before, start) = (server.Usage, Stopwatch.GetTimestamp());
        isMeasured = true;
        await Task.Delay(seconds * 1000);
        isMeasured = false;
        var (after, elapsed) = (server.Usage, Stopwatch.GetElapsedTime(start).TotalSeconds);
        report.Add("server.duels", steps.Percentile(0.99), "ms", "intended", Intended);
        // Processor time divided by elapsed time gives the cores in use: 30 seconds of work within
        // 20 seconds are 1.5.
        report.Note("server.steps", $"{steps.Count / elapsed:F0}/s to {players.Length} players, {(after.Processor - before.Processor).TotalSeconds / elapsed:F2} cores");
        // Ends the heartbeats before the clients are disposed.
        end.Cancel();
        foreach (var player in players)
            player.Dispose();
    });

    static async Task KeepAlive(LightClient player, CancellationToken end)
    {
        // The delay ignores the token, so cancelling ends the loop at its next check, within about
        // three seconds, and not by an exception.
        for (; !end.IsCancellationRequested; await Task.Delay(3000, CancellationToken.None))
            await player.Send(new CGHeartBeat());
    }
}
