using Engine.Assets;
using Microsoft.Xna.Framework;

namespace Engine.Drawing;

/// <summary>A part of a picture. Scale: pixels for one canvas unit.</summary>
public sealed record Sprite(string Name, Picture Picture, Rectangle Area, float Scale = 1)
{
    /// <summary>How far outlines and shadows stand out of the box that a layout places.</summary>
    public Edges Reach { get; init; }

    /// <summary>Edges that keep their size when the picture is stretched.</summary>
    public Edges? Slice { get; init; }

    /// <summary>The drawing's own origin, from the picture's lower left corner.</summary>
    public Vector2 Origin { get; init; }

    /// <summary>What a layout places, in canvas units.</summary>
    public Vector2 Size => PictureSize - Reach.Total;

    /// <summary>With everything that stands out.</summary>
    public Vector2 PictureSize => new(Area.Width / Scale, Area.Height / Scale);

    public static Sprite White { get; } = new("white", Picture.White, new(1, 1, 2, 2));

    static PageShape MissingShape => new(32, 32, IsPacked: false);

    /// <summary>A loud pattern in place of a picture that is missing or damaged.</summary>
    public static Sprite Missing { get; } = new("missing", new(MissingShape, static pixels => PaintMissing(pixels, MissingShape)), new(0, 0, MissingShape.Width, MissingShape.Height));

    internal Vector2 UvMin { get; } = new((float)Area.X / Picture.Width, (float)Area.Y / Picture.Height);
    internal Vector2 UvMax { get; } = new((float)Area.Right / Picture.Width, (float)Area.Bottom / Picture.Height);

    internal static void PaintMissing(Span<byte> levels, PageShape shape)
    {
        ReadOnlySpan<byte> loud = [255, 0, 200, 255], dark = [35, 25, 66, 255];
        if (shape.IsPacked)
        {
            loud = [255, 255, 0, 0, 0, 0, 0, 0, 0x19, 0xf8, 0x19, 0xf8, 0, 0, 0, 0];
            dark = [255, 255, 0, 0, 0, 0, 0, 0, 0xc8, 0x20, 0xc8, 0x20, 0, 0, 0, 0];
        }

        int columns = shape.StripeBytes(0) / loud.Length, field = 8 / shape.Stripe;
        for (var i = 0; i < levels.Length / loud.Length; i++)
            ((i % columns / field + i / columns / field) % 2 == 0 ? loud : dark).CopyTo(levels[(i * loud.Length)..]);
    }
}
