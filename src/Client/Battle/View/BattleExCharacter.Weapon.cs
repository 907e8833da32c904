using Microsoft.Xna.Framework;

namespace Client.Battle.View;

/// <summary>What he strikes with, and how.</summary>
public sealed partial class BattleExCharacter
{
    /// <summary>Glow sits a little below the very end.</summary>
    const float Grip = 0.76f;

    /// <summary>Where somebody without a weapon strikes.</summary>
    static readonly Vector2 Paw = new(-84, 96);

    Bone? weapon;
    float reach;

    /// <summary>Colour of the skill that he casts or has cast last.</summary>
    internal Color Light { get; set; } = new(255, 154, 46);

    /// <summary>Element of the skill that has reached him last; the shield that it gave has its colour.</summary>
    internal string Element { get; set; } = "storm";

    /// <summary>His place in the combo of his last ultimate.</summary>
    internal int Combo { get; set; }

    /// <summary>The skill that his figure shows or has shown last, and all that he has cast, as the first time may look different.</summary>
    internal int LastStrike { get; set; }
    internal HashSet<int> CastBefore { get; } = new(16);

    /// <summary>The end of his weapon in the figure's own units.</summary>
    internal Vector2 Tip
    {
        get
        {
            if (weapon is not { } held)
                return Paw * modelSize;
            var (sin, cos) = MathF.SinCos(MathHelper.ToRadians(held.Rotation));
            return (held.Position + new Vector2(-sin, cos) * reach) * modelSize;
        }
    }

    /// <summary>The longest thing that he holds, or else a fist.</summary>
    void FindWeapon(Figure figure)
    {
        foreach (var name in (ReadOnlySpan<string>)["weaponNear", "weaponFar"])
            if (figure.ReachOf(name) * Grip is var length && length > reach)
                (weapon, reach) = (figure.GetBone(name), length);
        if (weapon is null && figure.HasBone("handNear"))
            (weapon, reach) = (figure.GetBone("handNear"), 6);
    }
}
