using System.Diagnostics;
using Client.Gallery;
using Engine.Host;
using Engine.Scene;

namespace Bench;

/// <summary>A whole frame of the living city with its main screen, steps included, against the bare drawing of the same picture.</summary>
static class CityBenchmark
{
    public static void Run(Report report)
    {
        var device = Directory.CreateTempSubdirectory("bench").FullName;
        var stage = new Stage();
        ClientGame? game = null;
        using var host = new DesktopHost(stage, "Benchmark", _ =>
        {
            game = new(stage, Package.Folder, device);
            CityGallery.Prepare();
        });
        host.RunOneFrame();
        host.Renderer.Draw(stage.Screen);

        // As after the server's answer: nothing of the city is loaded yet.
        var start = Stopwatch.GetTimestamp();
        for (var change = game!.Scenes.Change("CityScene"); !change.IsDone;)
            Frame();
        UIManager.Instance.OpenUIWindow(UITYPE.UI_CityMain);
        Frame();
        Frame();
        report.Add("city.ready", Stopwatch.GetElapsedTime(start).TotalMilliseconds, "ms", "at most", 1500);

        for (var i = 0; i < 120; i++)
            stage.Step(1 / 60f);
        host.Renderer.Draw(stage.Screen);

        using (var plain = new PlainPicture(stage.Screen, host.GraphicsDevice))
        {
            var (own, reference) = Report.Compare(Frame, plain.Draw, rounds: 201, between: host.GraphicsDevice.Present);
            report.Add("ui.city", own, "ms", $"sprite batch, {plain.QuadCount} quads", reference);
        }

        report.Add("ui.city.garbage", Report.AllocatedBytes(Frame, rounds: 600), "bytes a frame", "none", 0);
        game.Dispose();
        Directory.Delete(device, recursive: true);

        void Frame()
        {
            stage.Step(1 / 60f);
            host.Renderer.Draw(stage.Screen);
        }
    }
}
