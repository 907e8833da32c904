using Engine.Assets;
using Engine.Motion;

namespace Engine.Drawing.Figures;

/// <summary>How a bone stands to its resting state: turned, moved and stretched.</summary>
struct BonePose
{
    public float Rotation, X, Y, ScaleX, ScaleY;

    public static readonly BonePose Rest = new() { ScaleX = 1, ScaleY = 1 };

    public static BonePose Lerp(in BonePose a, in BonePose b, float t) => new()
    {
        Rotation = a.Rotation + (b.Rotation - a.Rotation) * t,
        X = a.X + (b.X - a.X) * t,
        Y = a.Y + (b.Y - a.Y) * t,
        ScaleX = a.ScaleX + (b.ScaleX - a.ScaleX) * t,
        ScaleY = a.ScaleY + (b.ScaleY - a.ScaleY) * t,
    };
}

/// <summary>What all figures of one kind share: a skeleton file with its names resolved.</summary>
public sealed class FigureData
{
    internal sealed record Slot(string Name, int Bone, Sprite? Sprite, float Scale, float Rotation);

    /// <summary>Ease is null where the previous pose is held.</summary>
    internal sealed record Key(float Time, Ease? Ease, BonePose[] Bones, Sprite?[] Sprites, int[] Order);

    internal sealed record Clip(string Name, bool Loops, float? HitAt, Key[] Keys)
    {
        public float Length => Keys[^1].Time;
    }

    readonly Dictionary<string, int> boneNames = [];
    readonly Dictionary<string, int> slotNames = [];
    readonly Dictionary<string, Clip> clips = [];

    public FigureData(SkeletonFile file, Atlas atlas)
    {
        Atlas = atlas;
        Bones = file.Bones;
        Parents = new int[file.Bones.Length];
        for (var i = 0; i < file.Bones.Length; i++)
        {
            Parents[i] = file.Bones[i].Parent is { } parent ? Index(boneNames, parent, "bone") : -1;
            boneNames.Add(file.Bones[i].Name, i);
        }

        Slots = [.. file.Slots.Select(s => new Slot(s.Name, Index(boneNames, s.Bone, "bone"), Find(s.Sprite), s.Scale, s.Rotation))];
        for (var i = 0; i < Slots.Length; i++)
            slotNames.Add(Slots[i].Name, i);
        Order = [.. Enumerable.Range(0, Slots.Length)];
        foreach (var clip in file.Clips)
            clips.Add(clip.Name, new(clip.Name, clip.Loop, clip.HitAt, Keys(clip)));
    }

    public Atlas Atlas { get; }

    internal BoneRecord[] Bones { get; }
    internal int[] Parents { get; }
    internal Slot[] Slots { get; }
    internal int[] Order { get; }

    /// <summary>Seconds; null when there is no such clip.</summary>
    public float? LengthOf(string clip) => clips.GetValueOrDefault(clip)?.Length;

    /// <summary>When the blow of a clip lands; null for one without a blow.</summary>
    public float? HitAt(string clip) => clips.GetValueOrDefault(clip)?.HitAt;

    internal Clip? FindClip(string name) => clips.GetValueOrDefault(name);
    internal int FindBone(string name) => boneNames.GetValueOrDefault(name, -1);

    Key[] Keys(ClipRecord clip)
    {
        if (clip.Keys.Length == 0)
            throw new InvalidDataException($"clip {clip.Name} has no keys");
        var keys = new Key[clip.Keys.Length];
        for (var i = 0; i < keys.Length; i++)
        {
            var record = clip.Keys[i];
            if (i > 0 && record.Time < clip.Keys[i - 1].Time)
                throw new InvalidDataException($"clip {clip.Name} goes back in time at key {i}");
            var bones = new BonePose[Bones.Length];
            Array.Fill(bones, BonePose.Rest);
            foreach (var (name, v) in record.Bones)
                bones[Index(boneNames, name, "bone")] = new() { Rotation = At(v, 0, 0), X = At(v, 1, 0), Y = At(v, 2, 0), ScaleX = At(v, 3, 1), ScaleY = At(v, 4, 1) };
            var sprites = Slots.Select(s => s.Sprite).ToArray();
            foreach (var (slot, sprite) in record.Sprites)
                sprites[Index(slotNames, slot, "slot")] = Find(sprite);
            var order = record.Order is { } names ? names.Select(n => Index(slotNames, n, "slot")).ToArray() : Order;
            Ease? ease = record.Ease == "Hold" ? null : Enum.TryParse<Ease>(record.Ease, out var known) ? known
                : throw new InvalidDataException($"clip {clip.Name} knows no ease {record.Ease}");
            keys[i] = new(record.Time, ease, bones, sprites, order);
        }

        return keys;
    }

    static float At(float[] values, int index, float otherwise) => index < values.Length ? values[index] : otherwise;

    Sprite? Find(string? name) => string.IsNullOrEmpty(name) ? null : Atlas.Find(name) ?? throw new InvalidDataException($"there is no sprite {name}");

    static int Index(Dictionary<string, int> names, string name, string kind) =>
        names.TryGetValue(name, out var index) ? index : throw new InvalidDataException($"there is no {kind} {name}");
}
