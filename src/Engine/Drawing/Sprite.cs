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

    /// <summary>A loud pattern in place of a picture that is missing or damaged.</summary>
    public static Sprite Missing { get; } = new("missing", new(32, 32, static pixels => PaintMissing(pixels, 32)), new(0, 0, 32, 32));

    internal Vector2 UvMin { get; } = new((float)Area.X / Picture.Width, (float)Area.Y / Picture.Height);
    internal Vector2 UvMax { get; } = new((float)Area.Right / Picture.Width, (float)Area.Bottom / Picture.Height);

    internal static void PaintMissing(Span<byte> pixels, int width)
    {
        for (var i = 0; i < pixels.Length / 4; i++)
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) =
                ((i % width / 8 + i / width / 8) % 2 == 0) ? ((byte)255, (byte)0, (byte)200, (byte)255) : ((byte)35, (byte)25, (byte)66, (byte)255);
    }
}
