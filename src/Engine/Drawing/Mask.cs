using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing;

/// <summary>Cuts everything below off at this node's rectangle.</summary>
public sealed class Mask : Component
{
    /// <summary>Whether a point in world units is inside; for hit tests.</summary>
    public bool Contains(Vector3 world)
    {
        if (Node.Rect is not { } rect)
            return true;
        var point = Vector3.Transform(world, Matrix.Invert(Node.World));
        return point.X >= rect.Min.X && point.Y >= rect.Min.Y && point.X <= rect.Max.X && point.Y <= rect.Max.Y;
    }

    internal override void LiveChanged() => Node.Restructured();
}
