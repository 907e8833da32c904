using Engine.Motion;
using Microsoft.Xna.Framework;

namespace Client.Battle.View;

/// <summary>What buffs make of him: he grows or shrinks, and takes on a colour.</summary>
public sealed partial class BattleExCharacter
{
    const float ChangeTime = 0.3f;

    Vector2 stature = Vector2.One, lastStature = Vector2.One, nextStature = Vector2.One;
    Color tint = Color.White, lastTint = Color.White, nextTint = Color.White;
    float sinceChange = ChangeTime;

    /// <summary>Becomes so large, as a share of his own size, and so coloured; white is as he was drawn.</summary>
    internal void Reshape(Vector2 size, Color color)
    {
        if (size == nextStature && color == nextTint)
            return;
        (lastStature, lastTint, nextStature, nextTint, sinceChange) = (stature, tint, size, color, 0);
    }

    void Settle(float delta)
    {
        if (sinceChange >= ChangeTime || delta <= 0)
            return;
        sinceChange += delta;
        var share = Math.Min(sinceChange / ChangeTime, 1);
        stature = Vector2.Lerp(lastStature, nextStature, Ease.OutBack.At(share));
        tint = Color.Lerp(lastTint, nextTint, share);
        Figure?.Color = tint;
    }
}
