using System.Diagnostics;
using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Scene;
using Shared.Battle.Script;
using Shared.Tables;

namespace Bench;

/// <summary>Twelve fighters on their field: a whole frame against the bare drawing of the same picture, and what the fight itself takes.</summary>
static class BattleViewBenchmark
{
    const float Frame = 1 / 60f;

    public static void Run(Report report)
    {
        using var shown = new ShownGame();
        var windows = UIManager.Instance.Assets.Load("ui"); // the player comes from one
        shown.Until(() => windows.IsDone);
        var start = Stopwatch.GetTimestamp();
        var request = BattleBenchmark.Request(GameTables.Current, 1);
        var fight = new OwnFight(new(request, [request.teamBHeroList]) { Seed = 1 }) { IsAutomatic = true };
        var field = new Node("BattleComponent", shown.Stage.Root).Add(new BattleComponent());
        var first = field.Run(field.Load(fight, []));
        shown.Until(() => !first.IsRunning);
        report.Add("battle.ready", Stopwatch.GetElapsedTime(start).TotalMilliseconds, "ms", "at most", 1500);
        for (var entering = field.Run(field.WalkIn()); entering.IsRunning;)
            shown.Frame();

        // At four times the speed, in the thick of it. Frames without records must leave nothing behind; what is made only once is there after the first fight.
        List<double> times = new(100_000);
        long quiet = 0, garbage = 0;
        var records = 0;
        field.Shown += record => records += record is BEXScript_ActionTime ? 0 : 1;
        Action<BEXScript_ActionBase> show = field.Show;
        for (var round = 0; round < 2; round++)
        {
            if (round > 0)
                Enter();
            (quiet, garbage) = (0, 0);
            times.Clear();
            field.Clock.Speed = 4;
            for (var isOver = false; !isOver;)
            {
                records = 0;
                var bytes = GC.GetAllocatedBytesForCurrentThread();
                start = Stopwatch.GetTimestamp();
                isOver = fight.Advance(Frame * field.Clock.Pace, show);
                shown.Stage.Step(Frame);
                times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                shown.Host.Renderer.Draw(shown.Stage.Screen);
                if (records > 0)
                    continue;
                quiet++;
                garbage += GC.GetAllocatedBytesForCurrentThread() - bytes;
            }
        }

        times.Sort();
        report.Add("battle.view.fast", times[times.Count / 2], "ms, fight and view at four times the speed", "at most", 1);
        report.Add("battle.view.fast.99", times[times.Count * 99 / 100], "ms, 99th percentile", "a frame", 1000 * Frame);
        report.Add("battle.view.garbage", garbage / (double)Math.Max(quiet, 1), $"bytes in one of {quiet} frames without records", "none", 0);

        // At rest for the comparison.
        Enter();
        shown.Compare(report, "battle.view");

        // The same fight from its beginning.
        void Enter()
        {
            field.Clock.Speed = 1;
            fight = new OwnFight(new(request, [request.teamBHeroList]) { Seed = 1 }) { IsAutomatic = true };
            for (var loading = field.Run(field.Load(fight, [])); loading.IsRunning;)
                shown.Frame();
            for (var entering = field.Run(field.WalkIn()); entering.IsRunning;)
                shown.Frame();
        }
    }
}
