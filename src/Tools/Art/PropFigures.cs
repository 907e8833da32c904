/*
 * Builds the animated figure of an interface prop from its part drawings and its own clips. Make
 * paints the parts and hangs each one directly below the root bone, then Clips turns the keys into
 * timed records and Move fills in the values a key leaves out. Unlike monsters, props bring their
 * clips with them, and each key names the parts it moves.
 */
using Engine.Assets;

namespace Tools.Art;

/// <summary>A row of props.json: a thing of the interface that moves.</summary>
public sealed record PropLook
{
    /// <summary>File below parts/props; its parts say where their joints are.</summary>
    public required string File { get; init; }

    public Dictionary<string, string> Palette { get; init; } = [];
    public required Dictionary<string, PropClip> Clips { get; init; }
}

public sealed record PropClip
{
    public string[] As { get; init; } = [];
    public bool Loop { get; init; }
    public required PropKey[] Keys { get; init; }
}

public sealed record PropKey
{
    /// <summary>
    /// Time since the key before; Clips adds these up.
    /// </summary>
    public required double For { get; init; }
    public required string Ease { get; init; }

    /// <summary>Angle, x, y, scale x, scale y by part. Trailing values may be missing.</summary>
    public Dictionary<string, double[]> Parts { get; init; } = [];
}

public sealed class PropFigures(Parts parts, ColorTable colors)
{
    const string Root = "CharacterRoot";

    public Figure Make(PropLook prop)
    {
        var pieces = parts.Of($"props/{prop.File}");
        var paint = colors.PartsWith(prop.Palette);
        return new Figure(
            pieces.ToDictionary(part => part.Name, part => new Drawing(Box.Around(200, 200), PartPainter.Paint(part.Shapes, paint)) { Trim = true }),
            [Figure.Joint(Root, null, 0, 0), .. pieces.Select(part => Figure.Joint(part.Name, Root, part.JointX, part.JointY))],
            [.. pieces.Select(part => new SlotRecord { Name = part.Name, Bone = part.Name, Sprite = part.Name })],
            [.. prop.Clips.SelectMany(clip => Clips(clip.Key, clip.Value))]);
    }

    static IEnumerable<ClipRecord> Clips(string name, PropClip clip)
    {
        var time = 0d;
        // A loop gets a copy of its last key at time 0, so that its end meets its start. Other
        // clips get no extra key: if their first For is 0.5, their first key lies at 0.5.
        PropKey[] states = clip.Loop ? [clip.Keys[^1] with { For = 0 }, .. clip.Keys] : clip.Keys;
        // The collection runs the query once and in order, which the running time depends on. The
        // extra names of the clip share the resulting keys.
        KeyRecord[] keys =
        [
            .. states.Select(key => new KeyRecord
            {
                Time = Figure.Round(time += key.For),
                Ease = key.Ease,
                Bones = key.Parts.ToDictionary(part => part.Key, part => Move(part.Value).Since(BoneMove.None)),
            }),
        ];
        return clip.As.Prepend(name).Select(title => new ClipRecord { Name = title, Loop = clip.Loop, Keys = keys });
    }

    /// <summary>
    /// Missing values are neutral: [15] is a turn by 15 with no shift and scale 1. A missing scale
    /// y is 1 here and does not follow scale x.
    /// </summary>
    static BoneMove Move(double[] values)
    {
        return new BoneMove(Value(0, 0), Value(1, 0), Value(2, 0), Value(3, 1), Value(4, 1));

        double Value(int i, double neutral) => i < values.Length ? values[i] : neutral;
    }
}
