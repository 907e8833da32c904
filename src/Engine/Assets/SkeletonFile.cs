namespace Engine.Assets;

/// <summary>
/// A figure of sprites on bones with its movements; canvas units, y up, angles in degrees counter-clockwise, figure
/// looking left. Sprites hang on their bone by their own origin.
/// </summary>
public sealed record SkeletonFile
{
    public required string Atlas { get; init; }

    /// <summary>Parents stand before their children.</summary>
    public required BoneRecord[] Bones { get; init; }

    /// <summary>From back to front.</summary>
    public required SlotRecord[] Slots { get; init; }
    public required ClipRecord[] Clips { get; init; }
}

public sealed record BoneRecord
{
    public required string Name { get; init; }
    public string? Parent { get; init; }
    public float X { get; init; }
    public float Y { get; init; }
    public float Rotation { get; init; }
}

public sealed record SlotRecord
{
    public required string Name { get; init; }
    public required string Bone { get; init; }
    public string? Sprite { get; init; }
    public float Scale { get; init; } = 1;
    public float Rotation { get; init; }
}

public sealed record ClipRecord
{
    public required string Name { get; init; }
    public bool Loop { get; init; }

    /// <summary>When its blow lands, in seconds.</summary>
    public float? HitAt { get; init; }

    /// <summary>The figure moves from key to key; the first is where it starts.</summary>
    public required KeyRecord[] Keys { get; init; }
}

/// <summary>A pose and how it is reached. Bones and slots that are not named stand as in the file's resting state.</summary>
public sealed record KeyRecord
{
    public float Time { get; init; }

    /// <summary>Name of an <see cref="Motion.Ease"/>; "Hold" keeps the previous pose until this key.</summary>
    public string Ease { get; init; } = "Linear";

    /// <summary>By bone: rotation, x, y, scale x, scale y, added to or multiplied with the resting state. Trailing values may be missing.</summary>
    public Dictionary<string, float[]> Bones { get; init; } = [];

    /// <summary>By slot: the sprite shown from this key to the next, such as a face with another mood.</summary>
    public Dictionary<string, string> Sprites { get; init; } = [];

    /// <summary>All slots from back to front where the order differs from the resting one.</summary>
    public string[]? Order { get; init; }
}
