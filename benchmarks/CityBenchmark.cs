using System.Diagnostics;

namespace Bench;

/// <summary>A whole frame of the living city with its main screen, steps included, against the bare drawing of the same picture.</summary>
static class CityBenchmark
{
    public static void Run(Report report)
    {
        using var shown = new ShownGame();

        // As after the server's answer: nothing of the city is loaded yet.
        var start = Stopwatch.GetTimestamp();
        var change = shown.Game.Scenes.Change("CityScene");
        shown.Until(() => change.IsDone);
        UIManager.Instance.OpenUIWindow(UITYPE.UI_CityMain);
        shown.Frame();
        shown.Frame();
        report.Add("city.ready", Stopwatch.GetElapsedTime(start).TotalMilliseconds, "ms", "at most", 1500);

        for (var i = 0; i < 120; i++)
            shown.Stage.Step(1 / 60f);
        shown.Host.Renderer.Draw(shown.Stage.Screen);
        shown.Compare(report, "ui.city");
        report.Add("ui.city.garbage", Report.AllocatedBytes(shown.Frame, rounds: 600), "bytes a frame", "none", 0);
    }
}
