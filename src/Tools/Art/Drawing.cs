namespace Tools.Art;

/// <summary>A picture before it has pixels: SVG elements around the origin by which the game places it.</summary>
public sealed record Drawing(Box Box, string Markup)
{
    /// <summary>Edges that keep their size when the picture is stretched: left, top, right, bottom.</summary>
    public int[]? Slice { get; init; }

    /// <summary>How far the picture reaches beyond the box that a layout places: left, top, right, bottom.</summary>
    public float[]? Reach { get; init; }

    /// <summary>Cuts off empty borders. Not for pictures whose size matters to a layout.</summary>
    public bool Trim { get; init; }

    /// <summary>A layer of a scene: it loses its empty borders, but not its place.</summary>
    public bool Backdrop { get; init; }

    /// <summary>Gets a page of its own, which the game loads only when it shows the picture.</summary>
    public bool Apart { get; init; }

    /// <summary>Pixels for one canvas unit.</summary>
    public float Scale { get; init; } = 2;
}

/// <summary>A rectangle, y down.</summary>
public readonly record struct Box(double X, double Y, double Width, double Height)
{
    public static Box Around(double halfWidth, double halfHeight) =>
        new(-halfWidth, -halfHeight, halfWidth * 2, halfHeight * 2);
}
