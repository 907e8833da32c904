using System.Runtime.InteropServices;
using Client.Api;
using Engine.Host;
using Engine.Scene;
using Shared.Net;
using Shared.Util;
using Testing;

namespace Game.Tests.Road;

/// <summary>The game in its real window, operated through the window system by somebody who only sees what is on the screen.</summary>
sealed partial class GameWindow : IDisposable
{
    const uint Motion = 0x400, ButtonDown = 0x401, ButtonUp = 0x402;

    readonly string pictures = Directory.CreateDirectory(Path.Combine(TestContent.Project, "out", "road")).FullName;
    readonly string device;
    readonly DesktopHost host;
    ClientGame? game;
    int stops;

    /// <param name="device">Folder of what the game keeps on this device.</param>
    public GameWindow(string device)
    {
        this.device = device;
        Singletons.Clear();
        host = new(new Stage(), "Halyard", _ => Start());
    }

    public List<string> Errors { get; } = [];
    public Stage Stage => host.Stage;

    /// <summary>The present screen, drawn as a window of this size would show it.</summary>
    public byte[] TakePicture(int width, int height) => host.TakePicture(width, height);

    /// <summary>Ends the game and starts it again, with nothing but what it has stored.</summary>
    public void Restart()
    {
        game?.Dispose();
        Start();
    }

    /// <summary>Waits until something can be seen and stands still, and takes a picture of it.</summary>
    public void Reach(string stop, string node)
    {
        Until(() => Shows(node) && UIManager.Instance.IsSettled, $"{stop}: {node} did not appear");
        File.WriteAllBytes(Path.Combine(pictures, $"{++stops}-{stop}.png"), host.TakePicture((int)Screen.Width, (int)Screen.Height));
    }

    /// <summary>Clicks into the middle of something once it can be seen and stands still.</summary>
    public void Click(string node)
    {
        Until(() => Shows(node), $"{node} did not appear");
        Pass(0.5f);
        Until(() => Shows(node), $"{node} did not stay");
        Click(host.Stage.Root.Search(node, isVisible: true)!);
    }

    public void Click(Node node)
    {
        var screen = host.Stage.Screen;
        var pixel = screen.ToWindow(node.Middle(screen));
        foreach (var type in new[] { Motion, ButtonDown, ButtonUp })
        {
            var happening = new MouseEvent { Type = type, Button = type == Motion ? 0 : 1, X = (int)pixel.X, Y = (int)pixel.Y };
            SDL_PushEvent(ref happening);
            host.RunOneFrame();
        }
    }

    /// <summary>Stops game time until the server has answered everything so far. A busy machine may take its time for that.</summary>
    public void Settle()
    {
        var isAnswered = false;
        using var listening = UEventListener.Instance.Listen<CmdHeartBeatCbEvent>(_ => isAnswered = true);
        AClientApis.OnHeartBeat();
        for (var start = Environment.TickCount64; !isAnswered && AConnections.Instance.Gateway.connected; Thread.Sleep(2))
        {
            if (Environment.TickCount64 - start > 120_000)
                throw new TimeoutException($"The server is silent\n{string.Join('\n', Errors)}");
            host.Stage.Step(0);
        }
    }

    /// <summary>Lets game time go by, much faster than on the wall. For more than some seconds the server may not keep up.</summary>
    public void Pass(float seconds)
    {
        const float Step = 1 / 30f;
        for (; seconds > 0; seconds -= Step)
        {
            host.Stage.Step(Step);
            Thread.Sleep(2);
        }
    }

    public bool Shows(string node) => host.Stage.Root.Search(node, isVisible: true) is not null;

    public void Until(Func<bool> condition, string otherwise)
    {
        // Frames, of which a busy machine shows fewer in the same time.
        for (var waited = 0f; !condition(); waited += Math.Min(host.Stage.Time.Unscaled, 1 / 20f))
        {
            if (waited > 60)
            {
                File.WriteAllBytes(Path.Combine(pictures, "failed.png"), host.TakePicture((int)Screen.Width, (int)Screen.Height));
                throw new TimeoutException($"{otherwise}\n{string.Join('\n', Errors)}");
            }

            host.RunOneFrame();
        }
    }

    public void Dispose()
    {
        game?.Dispose();
        host.Dispose();
    }

    void Start()
    {
        AOutput.Instance.RegistOutputDel((line, level) =>
        {
            lock (Errors)
                if (level == ELogLevel.Error)
                    Errors.Add(line);
        });
        game = new(host.Stage, BuiltPackage.Folder, device);
        game.Start();
    }

    [StructLayout(LayoutKind.Explicit, Size = 56)]
    struct MouseEvent
    {
        [FieldOffset(0)] public uint Type;
        [FieldOffset(16)] public int Button;
        [FieldOffset(20)] public int X;
        [FieldOffset(24)] public int Y;
    }

    [LibraryImport("libSDL2-2.0.so.0")]
    private static partial int SDL_PushEvent(ref MouseEvent happening);
}
