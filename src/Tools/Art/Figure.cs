using System.Numerics;
using Engine.Assets;

namespace Tools.Art;

/// <summary>A hero or monster ready for the game: its pictures and the bones that move them.</summary>
public sealed record Figure(IReadOnlyDictionary<string, Drawing> Sprites, BoneRecord[] Bones, SlotRecord[] Slots, ClipRecord[] Clips)
{
    /// <summary>The figure at rest as one picture.</summary>
    public string Markup()
    {
        var places = new Dictionary<string, Matrix3x2>();
        foreach (var bone in Bones)
            places[bone.Name] = Matrix3x2.CreateRotation(-bone.Rotation * MathF.PI / 180)
                * Matrix3x2.CreateTranslation(bone.X, -bone.Y)
                * (bone.Parent is null ? Matrix3x2.Identity : places[bone.Parent]);
        return string.Concat(Slots.Select(slot =>
        {
            var place = Matrix3x2.CreateScale(slot.Scale) * places[slot.Bone];
            return Svg.Group(
                FormattableString.Invariant($"matrix({place.M11} {place.M12} {place.M21} {place.M22} {place.M31} {place.M32})"),
                Sprites[slot.Sprite!].Markup);
        }));
    }

    /// <summary>The bones by which the game places effects, numbers and whole figures.</summary>
    public static BoneRecord[] Anchors(string body, double centre, string head, double top) =>
    [
        Joint("zhongxin", body, 0, -centre),
        Joint("xinzang", body, 0, -centre),
        Joint("touding", head, 0, -top),
    ];

    /// <summary>Art counts down and clockwise, the game up and counter-clockwise.</summary>
    public static BoneRecord Joint(string name, string? parent, double x, double y, double turn = 0) =>
        new() { Name = name, Parent = parent, X = Round(x), Y = Round(-y), Rotation = Round(-turn) };

    public static float Round(double value) => (float)Math.Round(value, 3) + 0f;
}

/// <summary>How far a bone is moved from its joint, as art counts.</summary>
public readonly record struct BoneMove(double Turn = 0, double X = 0, double Y = 0, double ScaleX = 1, double ScaleY = 1)
{
    public static BoneMove None => new(Turn: 0);

    /// <summary>In the skeleton file's form, without values that change nothing.</summary>
    public float[] Since(BoneMove rest)
    {
        float[] values =
        [
            Figure.Round(rest.Turn - Turn), Figure.Round(X - rest.X), Figure.Round(rest.Y - Y),
            Figure.Round(ScaleX / rest.ScaleX), Figure.Round(ScaleY / rest.ScaleY),
        ];
        float[] neutral = [0, 0, 0, 1, 1];
        var length = values.Length;
        while (length > 0 && values[length - 1] == neutral[length - 1])
            length--;
        return values[..length];
    }
}
