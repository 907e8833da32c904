using System.Diagnostics;
using Engine.Scene;
using Engine.Sound;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Engine.Host;

/// <summary>The game's window: runs the stage's frames and shows its screen.</summary>
public sealed class DesktopHost : Game
{
    /// <summary>A processor that draws by itself has none to spare for frames that a display may not show.</summary>
    static TimeSpan ShortestFrame => TimeSpan.FromSeconds(Renderer.IsProcessor ? 1 / 60.0 : 1 / 144.0);

    readonly GraphicsDeviceManager graphics;
    readonly Action<DesktopHost> start;
    Renderer? renderer;
    WindowInput? input;
    long frameStart;

    static DesktopHost() => Sdl.Prepare();

    /// <param name="start">Fills the stage once there is something to draw with.</param>
    public DesktopHost(Stage stage, string title, Action<DesktopHost> start)
    {
        Stage = stage;
        this.start = start;
        var scale = FirstScale();
        graphics = new(this)
        {
            PreferredBackBufferWidth = (int)(Screen.Width * scale),
            PreferredBackBufferHeight = (int)(Screen.Height * scale),
            GraphicsProfile = GraphicsProfile.HiDef,
            HardwareModeSwitch = false,
        };
        Window.Title = title;
        Window.AllowUserResizing = true;
        IsMouseVisible = true;
        IsFixedTimeStep = false;
        InactiveSleepTime = TimeSpan.Zero;
    }

    public Stage Stage { get; }

    public Renderer Renderer => renderer ?? throw new InvalidOperationException("The window is not open yet");

    /// <summary>Minimised. The frame stands still meanwhile; workers go on.</summary>
    public bool InBackground { get; private set; }

    public event Action<bool>? BackgroundChanged;

    /// <summary>The present screen as PNG; any size.</summary>
    public byte[] TakePicture(int width, int height) => Renderer.ToPng(Stage.Screen, width, height);

    protected override void Initialize()
    {
        base.Initialize();
        renderer = new(GraphicsDevice);

        // What is read ahead of the first frame counts as well.
        Stage.Screen.Uploads.Begin(GraphicsDevice);
        input = new(Stage);
        Fit();
        start(this);
    }

    protected override void Update(GameTime time)
    {
        var hidden = Sdl.IsMinimised(Window.Handle);
        if (hidden != InBackground)
        {
            InBackground = hidden;
            Sdl.StaysAwake = !hidden;
            foreach (var speaker in Stage.Root.AllBelow<Speaker>())
                speaker.Rest(hidden);
            Stage.Guard(() => BackgroundChanged?.Invoke(hidden), "going to the background");
        }

        if (hidden)
        {
            Thread.Sleep(20);
            return;
        }

        Rest();
        Fit();
        Stage.Step((float)time.ElapsedGameTime.TotalSeconds);
    }

    protected override void Draw(GameTime time)
    {
        if (!InBackground)
            Renderer.Draw(Stage.Screen);
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing)
        {
            input?.Dispose();
            renderer?.Dispose();
        }

        base.Dispose(disposing);
    }

    /// <summary>Large displays get a larger window, in quarter steps and with room around it; small ones one that fits.</summary>
    static float FirstScale()
    {
        var display = GraphicsAdapter.DefaultAdapter.CurrentDisplayMode;
        var room = Math.Min(display.Width / Screen.Width, display.Height / Screen.Height);
        return Math.Max(Math.Min(1, room * 0.9f), MathF.Floor(room * 0.75f * 4) / 4);
    }

    // Where nothing waits for the display, frames that nobody can see would only heat the machine.
    void Rest()
    {
        var left = ShortestFrame - Stopwatch.GetElapsedTime(frameStart);
        if (left > TimeSpan.FromMilliseconds(1))
            Thread.Sleep(left);
        frameStart = Stopwatch.GetTimestamp();
    }

    void Fit()
    {
        var buffer = GraphicsDevice.PresentationParameters;
        Point size = new(buffer.BackBufferWidth, buffer.BackBufferHeight);
        if (Stage.Screen.WindowSize == size)
            return;
        Stage.Screen.Resize(size.X, size.Y);

        // The size to come back to from full screen.
        if (!graphics.IsFullScreen)
            (graphics.PreferredBackBufferWidth, graphics.PreferredBackBufferHeight) = (size.X, size.Y);
    }
}
