/*
 * Builds the animated figure of a monster from flat part drawings, a row of data and a set of
 * clips shared between monsters. Make paints the parts with the monster's palette and hangs one
 * bone per part below a common body bone. Clips then turns each shared clip into timed keys, and
 * Moves turns one key into bone moves. The body's movement comes from the key alone, while the
 * parts move towards the monster's own attacking pose as far as the key's Strike says.
 */
using Engine.Assets;

namespace Tools.Art;

/// <summary>A row of monsters.json. Another palette makes another monster of the same file.</summary>
public sealed record MonsterLook
{
    public required string Name { get; init; }

    /// <summary>File below parts/monsters; its parts say where their joints are.</summary>
    public required string File { get; init; }

    /// <summary>From the ground to the top, in canvas units.</summary>
    public required double Height { get; init; }

    public required Dictionary<string, string> Palette { get; init; }

    /// <summary>The attacking pose by part: angle, x, y, scale x, scale y. Trailing values may be missing.</summary>
    public required Dictionary<string, double[]> Attack { get; init; }
}

public sealed record MonsterClip
{
    public string[] As { get; init; } = [];
    public bool Loop { get; init; }
    public float? HitAt { get; init; }
    public required MonsterKey[] Keys { get; init; }
}

public sealed record MonsterKey
{
    /// <summary>
    /// Time since the key before, not a point in time; Clips adds these up.
    /// </summary>
    public required double For { get; init; }
    public required string Ease { get; init; }
    public double X { get; init; }
    public double Y { get; init; }
    public double Turn { get; init; }
    public double Stretch { get; init; }
    /// <summary>
    /// Share of the attacking pose: 0 leaves the parts neutral and 1 reaches the pose. It is not
    /// clamped, so 1.2 overshoots.
    /// </summary>
    public double Strike { get; init; }
}

public sealed class MonsterFigures(Dictionary<string, MonsterClip> clips, Parts parts, ColorTable colors)
{
    const string Body = "whole";

    public Figure Make(MonsterLook monster)
    {
        var paint = colors.PartsWith(monster.Palette);
        var pieces = parts.Of($"monsters/{monster.File}");
        var sprites = pieces.ToDictionary(
            part => part.Name,
            part => new Drawing(Box.Around(400, 400), PartPainter.Paint(part.Shapes, paint)) { Trim = true });
        BoneRecord[] bones =
        [
            Figure.Joint("CharacterRoot", null, 0, 0),
            Figure.Joint(Body, "CharacterRoot", 0, 0),
            .. pieces.Select(part => Figure.Joint(part.Name, Body, part.JointX, part.JointY)),
            .. Figure.Anchors(Body, monster.Height / 2, Body, monster.Height),
        ];
        var slots = pieces.Select(part => new SlotRecord { Name = part.Name, Bone = part.Name, Sprite = part.Name });
        return new Figure(sprites, bones, [.. slots], [.. clips.SelectMany(clip => Clips(monster, clip.Key, clip.Value))]);
    }

    static IEnumerable<ClipRecord> Clips(MonsterLook monster, string name, MonsterClip clip)
    {
        // A loop opens with a copy of its last key at time 0, so that it starts in the state it
        // ends in. Other clips start from the neutral pose.
        var first = clip.Loop ? clip.Keys[^1] with { For = 0 } : new MonsterKey { For = 0, Ease = "Linear" };
        var time = 0d;
        // The lambda advances the running time, so the query must run once and in order, which
        // ToArray ensures. For values of 0.2 and 0.3 give keys at 0, 0.2 and 0.5.
        var keys = clip.Keys.Prepend(first).Select(key => new KeyRecord
        {
            Time = Figure.Round(time += key.For),
            Ease = key.Ease,
            Bones = Moves(monster, key).Where(move => move.Value.Length > 0).ToDictionary(),
        }).ToArray();
        return clip.As.Prepend(name).Select(title => new ClipRecord { Name = title, Loop = clip.Loop, HitAt = clip.HitAt, Keys = keys });
    }

    static Dictionary<string, float[]> Moves(MonsterLook monster, MonsterKey key)
    {
        // Stretching upwards makes the body narrower: Stretch 0.1 gives scale y 1.1 and scale x
        // 0.94.
        var whole = new BoneMove(key.Turn, key.X, key.Y, 1 - key.Stretch * 0.6, 1 + key.Stretch);
        var moves = new Dictionary<string, float[]> { [Body] = whole.Since(BoneMove.None) };
        foreach (var (part, attack) in monster.Attack)
        {
            // Blends from neutral to pose: a scale of 1.4 at Strike 0.5 gives 1 + 0.4 * 0.5 = 1.2.
            // A missing value stays neutral.
            double Value(int i, double neutral) => i < attack.Length ? neutral + (attack[i] - neutral) * key.Strike : neutral;
            // Kept aside because a missing scale y follows scale x instead of staying at 1.
            var scaleX = Value(3, 1);
            moves[part] = new BoneMove(Value(0, 0), Value(1, 0), Value(2, 0), scaleX, attack.Length > 4 ? Value(4, 1) : scaleX).Since(BoneMove.None);
        }

        return moves;
    }
}
