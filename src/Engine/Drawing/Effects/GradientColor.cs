using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;

namespace Engine.Drawing.Effects;

/// <summary>What a gradient spreads over: each quad by itself, all that is drawn, or the node's rectangle.</summary>
public enum GradientMode { Local = 0, GlobalTextArea = 1, GlobalFullRect = 2 }

/// <summary>What it does to the colour that was there.</summary>
public enum ColorMode { Override = 0, Additive = 1, Multiply = 2 }

/// <summary>Colours the picture or text on its node, from the top or the left. What has a colour of its own keeps it, such as the ink around letters.</summary>
public sealed class GradientColor : Behaviour
{
    public GradientMode GradientMode { get; set => Change(ref field, value); }
    public Axis GradientDirection { get; set => Change(ref field, value); } = Axis.Vertical;
    public ColorMode ColorMode { get; set => Change(ref field, value); }
    public Color FirstColor { get; set => Change(ref field, value); } = Color.White;
    public Color SecondColor { get; set => Change(ref field, value); } = Color.Black;

    internal override void LiveChanged() => Node.Get<Graphic>()?.Rebuild();

    /// <param name="own">The graphic's colour.</param>
    internal void Paint(Span<Vertex> corners, Color own)
    {
        var step = GradientMode == GradientMode.Local ? 4 : corners.Length;
        for (var i = 0; i < corners.Length; i += step)
        {
            var part = corners.Slice(i, step);
            var (first, last) = Ends(part);
            foreach (ref var corner in part)
                if (corner.OwnColor == 0)
                    Paint(ref corner, Color.Lerp(FirstColor, SecondColor, (Along(corner) - first) / (last - first)), own);
        }
    }

    void Paint(ref Vertex corner, Color color, Color own)
    {
        var before = corner.Tint.ToVector4();
        var added = color.ToVector4();
        var mixed = ColorMode switch
        {
            ColorMode.Override => added,
            ColorMode.Additive => own.ToVector4() + added,
            _ => own.ToVector4() * added,
        };
        // The graphic's own alpha comes with the canvas, like that of all groups above.
        var alpha = ColorMode == ColorMode.Additive ? 1 : added.W;
        corner.Tint = new Color(new Vector4(mixed.X, mixed.Y, mixed.Z, 1) * alpha * before);
        corner.OwnColor = 1;
    }

    (float First, float Last) Ends(Span<Vertex> corners)
    {
        if (GradientMode == GradientMode.GlobalFullRect && Node.Rect is { } rect)
            return GradientDirection == Axis.Vertical ? (rect.Max.Y, rect.Min.Y) : (rect.Min.X, rect.Max.X);
        var (least, most) = (float.MaxValue, float.MinValue);
        foreach (ref var corner in corners)
            (least, most) = (Math.Min(least, Along(corner)), Math.Max(most, Along(corner)));
        return GradientDirection == Axis.Vertical ? (most, least) : (least, most);
    }

    float Along(in Vertex corner) => GradientDirection == Axis.Vertical ? corner.Position.Y : corner.Position.X;

    void Change<T>(ref T field, T value)
    {
        field = value;
        Node?.Get<Graphic>()?.Rebuild();
    }
}
