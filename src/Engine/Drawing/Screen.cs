using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing;

/// <summary>What a stage shows and where it lies in the window. Works without one, so that hits can be tested unseen.</summary>
public sealed class Screen
{
    public const float Width = 1334;
    public const float Height = 750;

    readonly List<Canvas> canvases = [];
    readonly List<Camera> cameras = [];
    readonly List<Shown> shown = [];
    bool ordered;

    internal Screen() => Camera = new Node("Screen").Add(new Camera());

    /// <summary>The fixed view of the user interface: canvas units around the middle of the screen.</summary>
    public Camera Camera { get; }

    /// <summary>For labels that name none.</summary>
    public Font? Font { get; set; }

    internal Glyphs Glyphs { get; } = new();
    internal Uploads Uploads { get; } = new();

    /// <summary>The canvas area within the window, in device pixels from the upper left corner.</summary>
    public Rectangle Area { get; private set; } = new(0, 0, (int)Width, (int)Height);

    public Point WindowSize { get; private set; } = new((int)Width, (int)Height);

    /// <summary>Device pixels for one canvas unit.</summary>
    public float Density => Area.Height / Height;

    /// <summary>Everything in drawing order; the pointer meets the last first.</summary>
    public IReadOnlyList<Shown> Shown
    {
        get
        {
            if (!ordered)
                Sort();
            return shown;
        }
    }

    /// <summary>Fits the canvas into a window with bars at two sides where the proportions differ.</summary>
    public void Resize(int width, int height)
    {
        var scale = Math.Min(width / Width, height / Height);
        var (inWidth, inHeight) = (Pixels(Width, width), Pixels(Height, height));
        var before = Density;
        WindowSize = new(width, height);
        Area = new((width - inWidth) / 2, (height - inHeight) / 2, inWidth, inHeight);
        if (before != Density)
            PaintTextAnew();

        // A pixel that is partly covered counts: common screens are hardly wider than the canvas, and would show a line at their foot.
        int Pixels(float length, int room) => Math.Max(1, Math.Min(room, (int)MathF.Ceiling(length * scale)));
    }

    /// <summary>How much larger than on the fixed view a camera shows what stands at this node.</summary>
    internal float Magnification(Node node)
    {
        if (cameras.Count == 0)
            return 1;
        foreach (var camera in cameras)
            if ((camera.Layers >> node.Layer & 1) != 0)
                return camera.PixelsPerUnit(node.WorldPosition, Height);
        return 1;
    }

    internal void PaintTextAnew()
    {
        Glyphs.Clear();
        foreach (var canvas in canvases)
            canvas.Sharpen();
    }

    /// <summary>From window pixels, y down, to canvas units from the lower left corner of the canvas.</summary>
    public Vector2 FromWindow(Vector2 pixel) =>
        new((pixel.X - Area.X) * Width / Area.Width, Height - (pixel.Y - Area.Y) * Height / Area.Height);

    public Vector2 ToWindow(Vector2 point) =>
        new(Area.X + point.X * Area.Width / Width, Area.Y + (Height - point.Y) * Area.Height / Height);

    /// <summary>The camera that shows a node; the last one where there are several.</summary>
    public Camera CameraOf(Node node)
    {
        if (node.GetAbove<Canvas>() is { } canvas)
            for (var i = Shown.Count - 1; i >= 0; i--)
                if (shown[i].Canvas == canvas)
                    return shown[i].Camera;
        return Camera;
    }

    /// <summary>Reads the pictures below a node on another thread and hands them to the graphics card bit by bit, so that showing it holds up nothing.</summary>
    public Task ReadAhead(Node node)
    {
        if (!Uploads.IsDrawing)
            return Task.CompletedTask;
        var pictures = node.AllBelow<Image>().Select(static image => image.Sprite?.Picture).OfType<Picture>().Distinct().Where(static picture => !picture.IsSent).ToList();
        return Task.Run(async () =>
        {
            foreach (var picture in pictures)
            {
                picture.Read();
                await Uploads.Add(picture);
            }
        });
    }

    internal void Add(Canvas canvas)
    {
        canvases.Add(canvas);
        ordered = false;
    }

    internal void Remove(Canvas canvas)
    {
        canvases.Remove(canvas);
        ordered = false;
    }

    internal void Add(Camera camera)
    {
        cameras.Add(camera);
        ordered = false;
    }

    internal void Remove(Camera camera)
    {
        cameras.Remove(camera);
        ordered = false;
    }

    internal void Reorder() => ordered = false;

    /// <summary>Groups and masks of this node reach into the canvases below it.</summary>
    internal void Disturb(Node node)
    {
        foreach (var canvas in canvases)
            for (var above = canvas.Node; above is not null; above = above.Parent)
                if (above == node)
                {
                    canvas.Disturb();
                    ordered = false;
                    break;
                }
    }

    /// <summary>Text there glides with the camera; on whole pixels it would tremble.</summary>
    internal bool IsSeenByCamera(Canvas canvas)
    {
        foreach (var camera in cameras)
            if (camera.Shows(canvas))
                return true;
        return false;
    }

    /// <summary>Moves upright, unscaled text onto whole device pixels, where its letters are sharp.</summary>
    internal void Snap(ref Matrix world)
    {
        if (world.M12 != 0 || Math.Abs(world.M11 - 1) > 0.001f || Math.Abs(world.M22 - 1) > 0.001f)
            return;
        float x = Area.Width / Width, y = Area.Height / Height;
        world.M41 = MathF.Round((world.M41 + Width / 2) * x) / x - Width / 2;
        world.M42 = MathF.Round((world.M42 + Height / 2) * y) / y - Height / 2;
    }

    void Sort()
    {
        ordered = true;
        var sorted = canvases.Select(c => (Canvas: c, c.Depth)).ToList();
        sorted.Sort(static (a, b) => a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : Node.CompareInTree(a.Canvas.Node, b.Canvas.Node));
        shown.Clear();
        foreach (var camera in cameras.OrderBy(c => c.Order))
            foreach (var (canvas, _) in sorted)
                if (camera.Shows(canvas))
                    shown.Add(new(camera, canvas));
        foreach (var (canvas, _) in sorted)
            if (!cameras.Exists(c => c.Shows(canvas)))
                shown.Add(new(Camera, canvas));
    }
}

public readonly record struct Shown(Camera Camera, Canvas Canvas);
