using System.Diagnostics;
using Client.Gallery;
using Engine.Host;
using Engine.Scene;
using Testing;

namespace Bench;

/// <summary>The client in its window with a sample player, on a device of its own and without a server.</summary>
sealed class ShownGame : IDisposable
{
    static readonly TimeSpan FrameTime = TimeSpan.FromSeconds(1 / 60.0);

    readonly string device = Directory.CreateTempSubdirectory("bench").FullName;
    ClientGame? game;

    public ShownGame()
    {
        Host = new(Stage, "Benchmark", _ =>
        {
            game = new(Stage, BuiltPackage.Folder, device);
            CityGallery.Prepare();
        });
        Host.RunOneFrame();
        Host.Renderer.Draw(Stage.Screen);
    }

    public Stage Stage { get; } = new();
    public DesktopHost Host { get; }
    public ClientGame Game => game!;

    /// <summary>Steps and draws.</summary>
    public void Frame()
    {
        Stage.Step(1 / 60f);
        Host.Renderer.Draw(Stage.Screen);
    }

    /// <summary>Frames at a screen's pace, since loading shares the processor with whatever draws.</summary>
    public void Until(Func<bool> isDone)
    {
        while (!isDone())
        {
            var start = Stopwatch.GetTimestamp();
            Frame();
            if (FrameTime - Stopwatch.GetElapsedTime(start) is { Ticks: > 0 } rest)
                Thread.Sleep(rest);
        }
    }

    /// <summary>A frame against the bare drawing of what it shows now.</summary>
    public void Compare(Report report, string name)
    {
        using var plain = new PlainPicture(Stage.Screen, Host.GraphicsDevice);
        var (own, reference) = Report.Compare(Frame, plain.Draw, rounds: 201, between: Host.GraphicsDevice.Present);
        report.Add(name, own, "ms", $"sprite batch, {plain.QuadCount} quads", reference);
    }

    public void Dispose()
    {
        game?.Dispose();

        // Frames that were never shown can keep the device from closing.
        Host.GraphicsDevice.Present();
        Host.Dispose();
        Directory.Delete(device, recursive: true);
    }
}
