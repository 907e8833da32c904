namespace Engine.Assets;

/// <summary>
/// Index of an atlas, as the content build writes it. A sprite's full path is the atlas path, a slash and its name:
/// "ui/window" is the sprite "window" of the atlas "ui".
/// </summary>
public sealed record AtlasFile
{
    /// <summary>Paths of <see cref="PageFile"/>s in the package. Several atlases may name sprites of the same pages.</summary>
    public required string[] Pages { get; init; }
    public required SpriteRecord[] Sprites { get; init; }
}

/// <summary>A picture on a page. Page coordinates are pixels from the upper left corner, everything else canvas units.</summary>
public sealed record SpriteRecord
{
    public required string Name { get; init; }
    public int Page { get; init; }
    public int X { get; init; }
    public int Y { get; init; }
    public int Width { get; init; }
    public int Height { get; init; }

    /// <summary>Pixels for one canvas unit.</summary>
    public float Scale { get; init; } = 2;

    /// <summary>From the upper left corner to the drawing's own origin, y down.</summary>
    public float OriginX { get; init; }
    public float OriginY { get; init; }

    /// <summary>
    /// How far outlines and shadows reach beyond the box that a layout places: left, top, right, bottom.
    /// A button 50 high stays 50 high although its picture needs 54.
    /// </summary>
    public float[]? Reach { get; init; }

    /// <summary>Edges that keep their size when the picture is stretched: left, top, right, bottom.</summary>
    public int[]? Slice { get; init; }
}
