using System.Globalization;
using System.Runtime.CompilerServices;

namespace Shared.Util;

/// <summary>Rounds numbers to what their text with seven significant digits says, without writing that text.</summary>
static class SevenDigits
{
    const int MaxDigits = 9_999_999;

    static readonly Scale[] Scales = [.. Enumerable.Range(0, 256).Select(exponent => ScaleOf(exponent - 127))];

    // Up brings a number to seven digits before the point, and Down brings it back. The product may be off by a trace:
    // nearer than that to a half it could round the wrong way, so only what is up to Sure away from a whole number is rounded here.
    // Up to 10^12 the product is exact, and all of it is sure.
    readonly record struct Scale(double Up, double Down, double Sure);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static float Round(float value)
    {
        var (up, down, sure) = Scales[BitConverter.SingleToUInt32Bits(value) >> 23 & 0xFF];
        var scaled = value * up;
        if (Math.Abs(scaled) >= MaxDigits + 1)
        {
            scaled = value * (up * 0.1);
            down *= 10;
        }

        var digits = Math.Round(scaled);
        var rounded = digits * down;

        // The last bits of a double tell how near it is to the middle between two floats.
        var nearMiddle = (uint)(BitConverter.DoubleToUInt64Bits(rounded) & 0x1FFF_FFFF) - 0x0FFF_FFFC <= 8;
        return Math.Abs(scaled - digits) < sure && !nearMiddle ? (float)rounded : RoundAsText(value);
    }

    static Scale ScaleOf(int exponent)
    {
        var power = 6 - (int)Math.Floor(Math.Log10(Math.ScaleB(1, exponent)));
        return new(PowerOfTen(power), PowerOfTen(-power), exponent < 23 && power <= 12 ? 1 : 0.5 - 1e-7);
    }

    static double PowerOfTen(int power) => double.Parse($"1E{power}", CultureInfo.InvariantCulture);

    static float RoundAsText(float value)
    {
        Span<char> text = stackalloc char[32];
        value.TryFormat(text, out var length, "G7", CultureInfo.InvariantCulture);
        return float.Parse(text[..length], NumberStyles.Float, CultureInfo.InvariantCulture);
    }
}
