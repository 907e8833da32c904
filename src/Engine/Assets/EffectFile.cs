namespace Engine.Assets;

/// <summary>A particle effect: several emitters that start together. Lengths are canvas units, y up, angles degrees counter-clockwise from the right.</summary>
public sealed record EffectFile
{
    public required string Atlas { get; init; }

    /// <summary>From back to front.</summary>
    public required EmitterRecord[] Emitters { get; init; }
}

/// <summary>
/// Throws out copies of one sprite. Pairs are the least and the most of a random choice for each particle;
/// "over" lists are spread evenly over a particle's life and blended in between.
/// </summary>
public sealed record EmitterRecord
{
    public required string Sprite { get; init; }

    /// <summary>Gives way to the sign of whoever plays the effect, if he has one.</summary>
    public bool IsSign { get; init; }

    /// <summary>Adds light; for white sprites that take their colour from <see cref="ColorOver"/>.</summary>
    public bool Additive { get; init; }

    public float Delay { get; init; }

    /// <summary>How long particles keep coming.</summary>
    public float Duration { get; init; } = 1;
    public bool Loop { get; init; }

    /// <summary>Particles a second while it lasts.</summary>
    public float Rate { get; init; }

    /// <summary>Particles at the start of each round.</summary>
    public int Burst { get; init; }

    public float[] Life { get; init; } = [1, 1];
    public float[] Speed { get; init; } = [0, 0];

    /// <summary>Flight direction.</summary>
    public float[] Angle { get; init; } = [0, 360];

    /// <summary>Multiplies the sprite's own size.</summary>
    public float[] Size { get; init; } = [1, 1];
    public float[] Rotation { get; init; } = [0, 0];

    /// <summary>Degrees a second.</summary>
    public float[] Spin { get; init; } = [0, 0];

    /// <summary>Turns the sprite, drawn pointing right, to where it flies.</summary>
    public bool AlongFlight { get; init; }

    /// <summary>Width and height of the ellipse in which particles appear.</summary>
    public float[] Area { get; init; } = [0, 0];

    /// <summary>Acceleration x, y.</summary>
    public float[] Pull { get; init; } = [0, 0];

    /// <summary>Share of the speed that is lost in a second.</summary>
    public float Drag { get; init; }

    public float[] SizeOver { get; init; } = [1];

    /// <summary>As #rrggbb or #rrggbbaa.</summary>
    public string[] ColorOver { get; init; } = ["#ffffff"];

    /// <summary>Particles stay where they are in the world when the effect moves on.</summary>
    public bool StaysBehind { get; init; }
}
