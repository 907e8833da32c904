using System.Globalization;

namespace Shared.Util;

/// <summary>
/// Reads numbers from settings, tables and scripts, with a default for anything else.
/// These texts are written once and read on every device, so the device's number format plays no part.
/// </summary>
public static class typeParser
{
    internal const NumberStyles Real = NumberStyles.Float | NumberStyles.AllowThousands;

    public static int intParse(string? s, int iDefault = -1) =>
        int.TryParse(s, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : iDefault;

    public static long Int64Parse(string? s, long iDefault = -1) =>
        long.TryParse(s, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : iDefault;

    public static float floatParse(string? s, float fDefault = -1) =>
        float.TryParse(s, Real, CultureInfo.InvariantCulture, out var value) ? value : fDefault;

    public static double doubleParse(string? s, double dDefault = -1) =>
        double.TryParse(s, Real, CultureInfo.InvariantCulture, out var value) ? value : dDefault;
}
