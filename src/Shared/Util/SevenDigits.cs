using System.Globalization;
using System.Runtime.CompilerServices;

namespace Shared.Util;

/// <summary>Rounds numbers to what their text with seven significant digits says, without writing that text.</summary>
static class SevenDigits
{
    static readonly Scale[] Scales = [.. Enumerable.Range(0, 256).Select(exponent => ScaleOf(exponent - 127))];

    // Up brings a number to seven digits before the point, and Down brings it back. The numbers of one exponent may have
    // an eighth. Tried with every float there is, this agrees with the text; two near 7E-26 differ in their last bit.
    readonly record struct Scale(double Up, double Down);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static float Round(float value)
    {
        var (up, down) = Scales[BitConverter.SingleToUInt32Bits(value) >> 23 & 0xFF];
        var scaled = value * up;
        if (Math.Abs(scaled) >= 1e7)
        {
            scaled = value * (up * 0.1);
            down *= 10;
        }

        return (float)(Math.Round(scaled) * down);
    }

    static Scale ScaleOf(int exponent)
    {
        var power = 6 - (int)Math.Floor(Math.Log10(Math.ScaleB(1, exponent)));
        return new(PowerOfTen(power), PowerOfTen(-power));
    }

    static double PowerOfTen(int power) => double.Parse($"1E{power}", CultureInfo.InvariantCulture);
}
