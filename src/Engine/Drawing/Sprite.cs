using Microsoft.Xna.Framework;

namespace Engine.Drawing;

/// <summary>A part of a picture with its size in canvas units. Slice: edges that keep their size when it is stretched.</summary>
public sealed record Sprite(string Name, Picture Picture, Rectangle Area, float Scale = 1)
{
    public Vector2 Size { get; } = new(Area.Width / Scale, Area.Height / Scale);

    /// <summary>The drawing's own origin, from the lower left corner.</summary>
    public Vector2 Origin { get; init; }
    public Edges? Slice { get; init; }

    internal Vector2 UvMin { get; } = new((float)Area.X / Picture.Width, (float)Area.Y / Picture.Height);
    internal Vector2 UvMax { get; } = new((float)Area.Right / Picture.Width, (float)Area.Bottom / Picture.Height);

    public static Sprite White { get; } = new("white", Picture.White, new(1, 1, 2, 2));
}
