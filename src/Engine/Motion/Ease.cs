/*
 * Turns linear progress into eased progress. At derives an Out curve by mirroring its In curve,
 * and an InOut curve from two half-size copies of it, so a family needs only its In formula. At
 * 0.25 InOutQuad gives 0.5 * 0.5 / 2 = 0.125, and at 0.75 it gives 0.875.
 */
namespace Engine.Motion;

/// <summary>
/// At computes with this order: Linear is 0, then come triples of In, Out and InOut. OutQuad is 5,
/// (5 - 1) % 3 is 1, and 5 - 1 is InQuad, so a new family must go in as a whole triple.
/// </summary>
public enum Ease
{
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InCirc, OutCirc, InOutCirc,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,
    Flash,
}

public static class Eases
{
    const float Overshoot = 1.70158f;

    /// <summary>Progress 0 to 1 for elapsed time 0 to 1. Strength is the overshoot of the back eases and the number of flashes.</summary>
    public static float At(this Ease ease, float t, float strength = 0) => ease switch
    {
        Ease.Linear => t,
        Ease.Flash => Flash(t, strength <= 0 ? 1 : strength),
        _ => ((int)(ease - 1) % 3) switch
        {
            0 => In(ease, t, strength),
            1 => 1 - In(ease - 1, 1 - t, strength),
            _ => t < 0.5f ? In(ease - 2, 2 * t, strength, both: true) / 2 : 1 - In(ease - 2, 2 - 2 * t, strength, both: true) / 2,
        },
    };

    static float In(Ease ease, float t, float strength, bool both = false)
    {
        switch (ease)
        {
            case Ease.InSine: return 1 - MathF.Cos(t * MathF.PI / 2);
            case Ease.InQuad: return t * t;
            case Ease.InCubic: return t * t * t;
            case Ease.InCirc: return 1 - MathF.Sqrt(1 - t * t);
            case Ease.InBack:
                var back = (strength <= 0 ? Overshoot : strength) * (both ? 1.525f : 1);
                return t * t * ((back + 1) * t - back);
            case Ease.InElastic:
                // At 0 the formula gives about -0.0005, so both ends are returned exactly.
                return t is 0 or 1 ? t : -MathF.Pow(2, 10 * t - 10) * MathF.Sin((t * 10 - 10.75f) * MathF.Tau / 3);
            case Ease.InBounce: return 1 - Bounce(1 - t);
            default: throw new ArgumentOutOfRangeException(nameof(ease), ease, null);
        }
    }

    /// <summary>
    /// Four parabolas that meet at 1, with lows of 0.75, 0.9375 and 0.984375 between; the
    /// assignment shifts t before the second factor reads it.
    /// </summary>
    static float Bounce(float t) => t switch
    {
        < 1 / 2.75f => 7.5625f * t * t,
        < 2 / 2.75f => 7.5625f * (t -= 1.5f / 2.75f) * t + 0.75f,
        < 2.5f / 2.75f => 7.5625f * (t -= 2.25f / 2.75f) * t + 0.9375f,
        _ => 7.5625f * (t -= 2.625f / 2.75f) * t + 0.984375f,
    };

    // Swings to the end value and back; an even count ends where it began.
    static float Flash(float t, float count)
    {
        // With count 3, t = 0.5 gives 1.5, which is on the way back and yields 0.5.
        var swing = t * count % 2;
        return t >= 1 ? count % 2 : swing <= 1 ? swing : 2 - swing;
    }
}
