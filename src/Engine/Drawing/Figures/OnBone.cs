using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing.Figures;

/// <summary>
/// Keeps its node on a bone while the figure moves, after the figure was posed. The node stands below the figure's parent, so
/// that it is mirrored and sized along with the figure.
/// </summary>
public sealed class OnBone : Component
{
    public Bone? Bone { get; set; }

    /// <summary>From the bone, along its own axes where the node turns with it.</summary>
    public Vector2 Offset { get; set; }

    /// <summary>Turns with the bone as a blade does with the hand.</summary>
    public bool Turns { get; set; }

    protected override void Activated() => Follow();

    protected override void LateUpdate(Time time) => Follow();

    void Follow()
    {
        if (Bone is not { } bone)
            return;
        var offset = Offset;
        if (Turns)
        {
            var (sin, cos) = MathF.SinCos(MathHelper.ToRadians(bone.Rotation));
            offset = new(cos * offset.X - sin * offset.Y, sin * offset.X + cos * offset.Y);
            Node.Rotation = new(0, 0, bone.Rotation);
        }

        Node.Position = new(bone.Position + offset, Node.Position.Z);
    }
}
