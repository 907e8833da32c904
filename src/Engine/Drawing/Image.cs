using Engine.Ui;
using Microsoft.Xna.Framework;

namespace Engine.Drawing;

public enum FillMode { None, Horizontal, Vertical, Radial }

/// <summary>
/// A sprite in the node's rectangle, stretched between its slice edges if it has any.
/// On a node without a rectangle it keeps its own size around its own origin, as scenery in the world does.
/// </summary>
public sealed class Image : Graphic, IMeasured
{
    /// <summary>Units of a line that somebody notices.</summary>
    const float LeastSeen = 3;

    public Sprite? Sprite
    {
        get;
        set
        {
            var resized = field?.Size != value?.Size;
            Rebuild(ref field, value);
            if (resized)
                Node?.Rect?.ContentChanged();
        }
    }

    /// <summary>Repeats the sprite instead of stretching it.</summary>
    public bool Tiled { get; set => Rebuild(ref field, value); }

    /// <summary>Keeps the sprite's proportions within the rectangle.</summary>
    public bool KeepAspect { get; set => Rebuild(ref field, value); }

    public FillMode FillMode { get; set => Rebuild(ref field, value); }

    /// <summary>Visible share from 0 to 1. Along a line a little more than nothing can always be seen, and a little less than all as well.</summary>
    public float FillAmount { get; set => Rebuild(ref field, Math.Clamp(value, 0, 1)); } = 1;

    /// <summary>Fills from the right, from the top, or counter-clockwise.</summary>
    public bool FillReversed { get; set => Rebuild(ref field, value); }

    /// <summary>Radial: where the fill begins, in degrees clockwise from the top.</summary>
    public float FillStart { get; set => Rebuild(ref field, value); }

    /// <summary>Shifts a tiled picture, in shares of its size; for backgrounds that scroll on the spot.</summary>
    public Vector2 Offset { get; set => Rebuild(ref field, value); }

    float IMeasured.NaturalWidth => Sprite?.Size.X ?? 0;
    float IMeasured.NaturalHeight => Sprite?.Size.Y ?? 0;

    public void SetNativeSize()
    {
        if (Sprite is { } sprite && Node.Rect is { } rect)
            rect.Size = sprite.Size;
    }

    public override bool Contains(Vector2 point)
    {
        if (Node.Rect is not null)
            return base.Contains(point);
        var (min, max) = Bounds(Sprite ?? Sprite.White);
        return point.X >= min.X && point.Y >= min.Y && point.X < max.X && point.Y < max.Y;
    }

    protected override void Build(Mesh mesh)
    {
        var sprite = Sprite ?? Sprite.White;
        var (min, max) = Bounds(sprite);
        if (max.X <= min.X || max.Y <= min.Y || sprite.Size.X <= 0 || sprite.Size.Y <= 0)
            return;
        if (FillMode == FillMode.Radial)
            AddPie(mesh, sprite, min, max);
        else if (Tiled)
            AddTiles(mesh, sprite, min, max);
        else
            AddSlices(mesh, sprite, min, max);
    }

    (Vector2 Min, Vector2 Max) Bounds(Sprite sprite)
    {
        if (Node.Rect is not { } rect)
            return (-sprite.Origin, sprite.PictureSize - sprite.Origin);
        Vector2 min = rect.Min, max = rect.Max;
        if (KeepAspect)
        {
            var size = sprite.Size * Math.Min(rect.Size.X / sprite.Size.X, rect.Size.Y / sprite.Size.Y);
            (min, max) = ((min + max - size) / 2, (min + max + size) / 2);
        }

        // Stretchable frames keep their outlines; other pictures grow and shrink as a whole.
        var reach = sprite.Reach;
        var scale = sprite.Slice is null ? (max - min) / sprite.Size : Vector2.One;
        return (min - new Vector2(reach.Left, reach.Bottom) * scale, max + new Vector2(reach.Right, reach.Top) * scale);
    }

    void AddSlices(Mesh mesh, Sprite sprite, Vector2 min, Vector2 max)
    {
        var size = max - min;
        var edges = sprite.Slice ?? default;
        Span<float> x = stackalloc float[4], y = stackalloc float[4], u = stackalloc float[4], v = stackalloc float[4];

        // Narrower than both edges together: they shrink alike.
        var shrink = Math.Min(1, size.X / Math.Max(edges.Left + edges.Right, 0.001f));
        (x[0], x[1], x[2], x[3]) = (min.X, min.X + edges.Left * shrink, max.X - edges.Right * shrink, max.X);
        shrink = Math.Min(1, size.Y / Math.Max(edges.Top + edges.Bottom, 0.001f));
        (y[0], y[1], y[2], y[3]) = (min.Y, min.Y + edges.Bottom * shrink, max.Y - edges.Top * shrink, max.Y);

        Vector2 uvMin = sprite.UvMin, uvMax = sprite.UvMax, uvUnit = (uvMax - uvMin) / sprite.PictureSize;
        (u[0], u[1], u[2], u[3]) = (uvMin.X, uvMin.X + edges.Left * uvUnit.X, uvMax.X - edges.Right * uvUnit.X, uvMax.X);
        (v[0], v[1], v[2], v[3]) = (uvMax.Y, uvMax.Y - edges.Bottom * uvUnit.Y, uvMin.Y + edges.Top * uvUnit.Y, uvMin.Y);

        if (FillMode == FillMode.Horizontal)
            Cut(x, u);
        else if (FillMode == FillMode.Vertical)
            Cut(y, v);

        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
                if (x[column + 1] > x[column] && y[row + 1] > y[row])
                    mesh.Add(sprite.Picture, new(x[column], y[row]), new(x[column + 1], y[row + 1]), new(u[column], v[row + 1]), new(u[column + 1], v[row]));
    }

    // Moves the lines beyond the fill's end onto it and the picture along with them.
    void Cut(Span<float> lines, Span<float> picture)
    {
        var length = lines[3] - lines[0];
        var least = Math.Min(LeastSeen, length / 2);

        // Bars that run come close to their end without quite reaching it.
        var filled = FillAmount is > 0.0001f and < 0.9999f ? Math.Clamp(length * FillAmount, least, length - least) : length * MathF.Round(FillAmount);
        var end = FillReversed ? lines[3] - filled : lines[0] + filled;
        for (var i = 0; i < 3; i++)
        {
            float from = lines[i], to = lines[i + 1];
            if (from >= end || to <= end)
                continue;
            var at = MathHelper.Lerp(picture[i], picture[i + 1], (end - from) / (to - from));
            if (FillReversed)
                (lines[i], picture[i]) = (end, at);
            else
                (lines[i + 1], picture[i + 1]) = (end, at);
            break;
        }

        for (var i = 0; i < 4; i++)
            lines[i] = FillReversed ? Math.Max(lines[i], end) : Math.Min(lines[i], end);
    }

    void AddTiles(Mesh mesh, Sprite sprite, Vector2 min, Vector2 max)
    {
        var size = sprite.PictureSize;
        var uvUnit = (sprite.UvMax - sprite.UvMin) / size;
        var first = min + (Offset - new Vector2(MathF.Ceiling(Offset.X), MathF.Ceiling(Offset.Y))) * size;
        for (var y = first.Y; y < max.Y; y += size.Y)
            for (var x = first.X; x < max.X; x += size.X)
            {
                Vector2 corner = new(x, y), from = Vector2.Max(min, corner), to = Vector2.Min(max, corner + size);
                Vector2 begin = (from - corner) * uvUnit, end = (to - corner) * uvUnit;
                if (to.X > from.X && to.Y > from.Y)
                    mesh.Add(sprite.Picture, from, to, new(sprite.UvMin.X + begin.X, sprite.UvMax.Y - end.Y), new(sprite.UvMin.X + end.X, sprite.UvMax.Y - begin.Y));
            }
    }

    // Rays from the middle to the border, with one at each corner, so that a wedge never leaves the rectangle.
    void AddPie(Mesh mesh, Sprite sprite, Vector2 min, Vector2 max)
    {
        const float Step = MathF.Tau / 8;
        Vector2 middle = (min + max) / 2, half = (max - min) / 2;
        float start = MathHelper.ToRadians(FillStart), sweep = MathF.Tau * FillAmount;
        if (FillReversed)
            start -= sweep;
        for (var from = start; from < start + sweep - 0.0001f;)
        {
            var to = Math.Min((MathF.Floor(from / Step + 0.001f) + 1) * Step, start + sweep);
            var corners = mesh.Add(sprite.Picture);
            Span<Vector2> points = [Vector2.Zero, Border(from), Border(to), Vector2.Zero];
            for (var i = 0; i < 4; i++)
            {
                corners[i].Position = new(middle + points[i] * half, 0);
                corners[i].Uv = Vector2.Lerp(sprite.UvMin, sprite.UvMax, 0.5f) + points[i] * new Vector2(0.5f, -0.5f) * (sprite.UvMax - sprite.UvMin);
            }

            from = to;
        }
    }

    static Vector2 Border(float angle)
    {
        var (x, y) = MathF.SinCos(angle);
        return new Vector2(x, y) / Math.Max(Math.Abs(x), Math.Abs(y));
    }
}
