namespace Engine.Assets;

/// <summary>Index of an atlas, as the content build writes it beside its pages.</summary>
public sealed record AtlasFile
{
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

    /// <summary>Edges that keep their size when the picture is stretched: left, top, right, bottom.</summary>
    public int[]? Slice { get; init; }
}
