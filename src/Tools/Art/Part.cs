namespace Tools.Art;

/// <summary>A piece of a figure or an icon as people draw it: flat shapes around its own pivot.</summary>
public sealed record Part(string Name, double JointX, double JointY, IReadOnlyList<FlatShape> Shapes);

/// <summary>One path of a part. The class in the file gives a colour by name and says how the shape is finished.</summary>
public sealed record FlatShape(string Color, PartStyle Style, string? Fill, string Path);

[Flags]
public enum PartStyle
{
    None = 0,

    /// <summary>Thinner edge and shade, for details.</summary>
    Small = 1,

    /// <summary>Pattern inside the shape before it.</summary>
    In = 2,

    /// <summary>Colour only.</summary>
    Flat = 4,

    /// <summary>Half transparent gleam.</summary>
    Soft = 8,

    /// <summary>Even-odd path, for hoods and rings.</summary>
    Hole = 16,

    /// <summary>Thinner inner line.</summary>
    Thin = 32,

    /// <summary>Light inner line.</summary>
    String = 64,
}
