/*
 * Wraps MathF for the plain functions and builds blending, wrapping and stepping on top of them.
 * Clamp01 bounds the fraction in the blends, and Repeat folds a number into a range. DeltaAngle
 * uses Repeat to find the signed short turn, which LerpAngle and MoveTowardsAngle add to their
 * starting angle. Sin, Cos and Tan take radians while the angle helpers work in degrees, so
 * convert with Deg2Rad between them. Nothing is stored, so no call depends on an earlier one.
 */
using System.Numerics;

namespace Shared.Util;

/// <summary>Single-precision maths with the habits of game engines: turns in degrees, fractions held between 0 and 1.</summary>
public static class Maths
{
    public const float PI = MathF.PI;
    public const float Deg2Rad = (float)(Math.PI / 180);
    public const float Rad2Deg = (float)(180 / Math.PI);
    /// <summary>
    /// The smallest float above zero, not the rounding step near 1; Approximately uses it for its
    /// lowest tolerance.
    /// </summary>
    public const float Epsilon = float.Epsilon;
    public const float Infinity = float.PositiveInfinity;
    public const float NegativeInfinity = float.NegativeInfinity;

    public static float Abs(float f) => MathF.Abs(f);

    // The smallest integer has no positive counterpart and stays as it is.
    public static int Abs(int value) => value < 0 ? -value : value;

    public static float Sqrt(float f) => MathF.Sqrt(f);
    public static float Sin(float f) => MathF.Sin(f);
    public static float Cos(float f) => MathF.Cos(f);
    public static float Tan(float f) => MathF.Tan(f);
    public static float Asin(float f) => MathF.Asin(f);
    public static float Acos(float f) => MathF.Acos(f);
    public static float Atan(float f) => MathF.Atan(f);
    public static float Atan2(float y, float x) => MathF.Atan2(y, x);
    public static float Exp(float power) => MathF.Exp(power);
    public static float Pow(float f, float p) => (float)Math.Pow(f, p);
    public static float Log(float f) => MathF.Log(f);
    public static float Log(float f, float p) => (float)Math.Log(f, p);
    public static float Log10(float f) => MathF.Log10(f);

    public static float Floor(float f) => MathF.Floor(f);
    public static float Ceil(float f) => MathF.Ceiling(f);
    /// <summary>
    /// Rounds down before the cast, which alone would cut towards zero: -0.5 gives -1, not 0.
    /// </summary>
    public static int FloorToInt(float f) => (int)MathF.Floor(f);
    public static int CeilToInt(float f) => (int)MathF.Ceiling(f);

    /// <summary>A half goes to the even neighbour.</summary>
    public static float Round(float f) => MathF.Round(f);
    /// <summary>
    /// 2.5 gives 2 and 3.5 gives 4.
    /// </summary>
    public static int RoundToInt(float f) => (int)MathF.Round(f);

    /// <summary>
    /// Zero counts as positive, so the result is never 0.
    /// </summary>
    public static float Sign(float f) => f < 0 ? -1 : 1;

    /// <summary>
    /// A NaN value fails both comparisons and comes back unchanged.
    /// </summary>
    public static T Clamp<T>(T value, T min, T max) where T : INumber<T> => value < min ? min : value > max ? max : value;
    public static float Clamp01(float value) => Clamp(value, 0, 1);

    public static T Max<T>(T a, T b) where T : INumber<T> => a > b ? a : b;
    public static T Min<T>(T a, T b) where T : INumber<T> => a < b ? a : b;
    /// <summary>
    /// An empty array gives zero instead of the exception Aggregate would throw.
    /// </summary>
    public static T Max<T>(T[] values) where T : INumber<T> => values.Length == 0 ? T.Zero : values.Aggregate(Max);
    public static T Min<T>(T[] values) where T : INumber<T> => values.Length == 0 ? T.Zero : values.Aggregate(Min);

    public static float Lerp(float from, float to, float t) => from + (to - from) * Clamp01(t);

    /// <summary>How far a value lies on the way between two others, from 0 to 1.</summary>
    public static float InverseLerp(float from, float to, float value) => from == to ? 0 : Clamp01((value - from) / (to - from));

    /// <summary>
    /// The curve is flat at both ends: from 0 to 10 with t = 0.25, the fraction becomes 0.0625 *
    /// 2.5 = 0.15625 and the result 1.5625.
    /// </summary>
    public static float SmoothStep(float from, float to, float t)
    {
        t = Clamp01(t);
        t = t * t * (3 - 2 * t);
        return to * t + from * (1 - t);
    }

    /// <summary>
    /// Floor, unlike the % operator, keeps negative input in range: Repeat(-30, 360) is -30 + 360 =
    /// 330. A length of zero gives NaN.
    /// </summary>
    public static float Repeat(float t, float length) => t - Floor(t / length) * length;

    /// <summary>Runs from 0 up to the length and back.</summary>
    public static float PingPong(float t, float length) => length - Abs(Repeat(t, 2 * length) - length);

    /// <summary>The shortest turn between two directions.</summary>
    public static float DeltaAngle(float current, float target) =>
        Repeat(target - current, 360) is var turn && turn > 180 ? turn - 360 : turn;

    /// <summary>
    /// The result is not wrapped: halfway from 350 to 10 is 350 + 20 * 0.5 = 360.
    /// </summary>
    public static float LerpAngle(float a, float b, float t) => a + DeltaAngle(a, b) * Clamp01(t);

    /// <summary>
    /// Returns the target itself once it is within reach, so repeated steps neither overshoot nor
    /// circle around it.
    /// </summary>
    public static float MoveTowards(float current, float target, float maxDelta) =>
        Abs(target - current) <= maxDelta ? target : current + Sign(target - current) * maxDelta;

    /// <summary>
    /// Aims at the equivalent of the target nearest to the current angle, so 350 towards 10 ends at
    /// 370.
    /// </summary>
    public static float MoveTowardsAngle(float current, float target, float maxDelta) =>
        MoveTowards(current, current + DeltaAngle(current, target), maxDelta);

    /// <summary>
    /// The tolerance is a millionth of the larger magnitude. The floor of 8 * Epsilon lets two
    /// zeros pass the strict comparison.
    /// </summary>
    public static bool Approximately(float a, float b) => Abs(b - a) < Max(0.000001f * Max(Abs(a), Abs(b)), 8 * Epsilon);

    /// <summary>Bends the values up to a maximum by a power and leaves larger ones alone.</summary>
    public static float Gamma(float value, float absmax, float gamma) =>
        Abs(value) > absmax ? value : Sign(value) * absmax * Pow(Abs(value) / absmax, gamma);
}
