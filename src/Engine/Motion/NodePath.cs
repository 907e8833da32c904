using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Motion;

/// <summary>A way through points in the node's own coordinates, walked by shares of its length; for cameras that glide along a scene.</summary>
public sealed class NodePath : Component
{
    public IReadOnlyList<Vector3> Points { get; set; } = [];

    public float Length
    {
        get
        {
            var length = 0f;
            for (var i = 1; i < Points.Count; i++)
                length += Vector3.Distance(Points[i - 1], Points[i]);
            return length;
        }
    }

    /// <summary>Where one stands after this share of the way, from 0 to 1.</summary>
    public Vector3 At(float share)
    {
        if (Points.Count == 0)
            return Vector3.Zero;
        var left = Math.Clamp(share, 0, 1) * Length;
        for (var i = 1; i < Points.Count; i++)
        {
            var step = Vector3.Distance(Points[i - 1], Points[i]);
            if (left <= step && step > 0)
                return Vector3.Lerp(Points[i - 1], Points[i], left / step);
            left -= step;
        }

        return Points[^1];
    }
}
