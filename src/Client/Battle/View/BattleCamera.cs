using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Battle.View;

/// <summary>
/// The view of the battlefield, on the node that carries all of it. Shakes add up around a place that they never move, and the
/// view never leaves the scenery.
/// </summary>
sealed class BattleCamera : Component
{
    /// <summary>How far the scenery reaches beyond the canvas, to the sides and up.</summary>
    static readonly Vector2 Margin = new(100, 16);

    readonly Tremor[] tremors = new Tremor[6];
    Vector2 shift, fromShift, toShift;
    float zoom = 1, fromZoom = 1, toZoom = 1;
    float moved, length;

    /// <summary>Trembles for some seconds, dying away. Strength in canvas units.</summary>
    public void Shake(float seconds, Vector2 strength)
    {
        // The weakest gives way when all are taken.
        var weakest = 0;
        for (var i = 1; i < tremors.Length; i++)
            if (tremors[i].Reach < tremors[weakest].Reach)
                weakest = i;
        if (tremors[weakest].Reach < strength.Length())
            tremors[weakest] = new() { Strength = strength, Left = seconds, Length = seconds, Phase = Random.Shared.NextSingle() * MathF.Tau };
    }

    /// <summary>Moves closer to a point of the field, which stays where it is in the picture, or back to the whole of it with 1.</summary>
    public void Look(float closeness, Vector2 point, float seconds) => Look(closeness, point, point, seconds);

    /// <param name="place">Where the point comes to lie in the picture, as far as the scenery allows.</param>
    public void Look(float closeness, Vector2 point, Vector2 place, float seconds)
    {
        (fromZoom, fromShift) = (zoom, shift);
        (toZoom, toShift) = (closeness, closeness > 1 ? Within(place - point * closeness, closeness) : Vector2.Zero);
        (moved, length) = (0, Math.Max(seconds, 0.001f));
    }

    protected override void LateUpdate(Time time)
    {
        if (moved < length)
        {
            moved = Math.Min(moved + time.Unscaled, length);
            var share = 1 - MathF.Pow(1 - moved / length, 3);
            (zoom, shift) = (MathHelper.Lerp(fromZoom, toZoom, share), Vector2.Lerp(fromShift, toShift, share));
        }

        var offset = shift;
        foreach (ref var tremor in tremors.AsSpan())
        {
            if (tremor.Left <= 0)
                continue;
            tremor.Left -= time.Unscaled;
            var age = (tremor.Length - tremor.Left) * 62 + tremor.Phase;
            offset += tremor.Strength * new Vector2(MathF.Sin(age), MathF.Cos(age * 1.31f)) * Math.Max(tremor.Left / tremor.Length, 0);
        }

        (Node.Position, Node.Scale) = (new(Within(offset, zoom), 0), new(zoom, zoom, 1));
    }

    static Vector2 Within(Vector2 offset, float closeness)
    {
        var most = new Vector2(Screen.Width, Screen.Height) / 2 * (closeness - 1) + Margin * closeness;
        return Vector2.Clamp(offset, -most, most);
    }

    struct Tremor
    {
        public Vector2 Strength;
        public float Left, Length, Phase;

        public readonly float Reach => Left > 0 ? Strength.Length() * Left / Length : 0;
    }
}
