/*
 * Holds the data for hero joints, poses and clips, and works out complete poses from it. Pose
 * looks for a style's own version and for one shared by any style, and merges the two value by
 * value before falling back on defaults. The values are nullable so that a pose can leave out what
 * it does not change.
 */
namespace Tools.Art;

/// <summary>How heroes are put together and move; a comment in rig.json explains the angles.</summary>
public sealed record Rig
{
    public required Dictionary<string, double[]> Joints { get; init; }
    public required HeadJoint Head { get; init; }
    public required RigPose Rest { get; init; }
    public required Dictionary<string, RigPose> Poses { get; init; }
    public required Dictionary<string, RigClip> Clips { get; init; }

    /// <summary>A pose with every value filled in.</summary>
    public RigPose Pose(string style, string name)
    {
        // Either entry may be missing, but not both. The style's own value comes first, then the
        // common one, then Rest; a value of 0 counts as given, and just null falls through.
        var own = Poses.GetValueOrDefault($"{style}.{name}");
        var common = Poses.GetValueOrDefault($"any.{name}");
        if (own is null && common is null)
            throw new InvalidDataException($"rig.json has no pose {name} for {style}");

        // Rest is the last resort for the values other than the arms, so it has to give each of
        // them for the result to be complete.
        return new RigPose
        {
            X = own?.X ?? common?.X ?? Rest.X,
            Y = own?.Y ?? common?.Y ?? Rest.Y,
            Turn = own?.Turn ?? common?.Turn ?? Rest.Turn,
            Torso = own?.Torso ?? common?.Torso ?? Rest.Torso,
            Head = own?.Head ?? common?.Head ?? Rest.Head,
            Legs = own?.Legs ?? common?.Legs ?? Rest.Legs,
            Feet = own?.Feet ?? common?.Feet ?? Rest.Feet,
            Cape = own?.Cape ?? common?.Cape ?? Rest.Cape,
            Over = own?.Over ?? common?.Over ?? Rest.Over,
            Mood = own?.Mood ?? common?.Mood ?? Rest.Mood,
            Near = Arm(pose => pose.Near),
            Far = Arm(pose => pose.Far),
        };

        double[] Arm(Func<RigPose, double[]?> side)
        {
            // Arms fall back on the style's own stand instead of Rest, so a style needs a stand
            // pose with both arms as soon as another pose leaves one out.
            var angles = (own is null ? null : side(own)) ?? (common is null ? null : side(common)) ?? side(Poses[$"{style}.stand"])!;
            if (angles.Length == 3)
                return angles;
            // With two angles given, the third keeps the distance it has from the second when
            // standing: [10, 40] with a stand of [0, 20, 50] gives 40 + 50 - 20 = 70. The stand
            // itself therefore needs three angles.
            var standing = side(Poses[$"{style}.stand"])!;
            return [angles[0], angles[1], angles[1] + standing[2] - standing[1]];
        }
    }
}

public sealed record HeadJoint(double Scale, double[] Pivot);

/// <summary>
/// Null means not given here, so that Pose can look further.
/// </summary>
public sealed record RigPose
{
    public double? X { get; init; }
    public double? Y { get; init; }
    public double? Turn { get; init; }
    public double? Torso { get; init; }
    public double? Head { get; init; }
    public double[]? Legs { get; init; }
    public double[]? Feet { get; init; }
    public double? Cape { get; init; }
    public bool? Over { get; init; }
    public Mood? Mood { get; init; }
    public double[]? Near { get; init; }
    public double[]? Far { get; init; }
}

public sealed record RigClip
{
    /// <summary>Further names under which the game asks for the same movement.</summary>
    public string[] As { get; init; } = [];

    public bool Loop { get; init; }
    public float? HitAt { get; init; }
    public required RigKey[] Keys { get; init; }
}

public sealed record RigKey
{
    public required string Pose { get; init; }
    public required double For { get; init; }
    public required string Ease { get; init; }
    public double Breath { get; init; }
    public Mood? Mood { get; init; }
}
