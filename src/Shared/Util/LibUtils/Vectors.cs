/*
 * Holds coordinates as mutable structs and measures straight-line distances, all of which end in
 * the six-number overload of Vector3; flat points go there with z = 0. Positions are also read
 * from text and written to it, with two decimals, so a round trip can lose precision.
 */
using System.Globalization;

namespace Shared.Util.LibUtils;

public struct Vector2(double x, double y)
{
    public double x = x;
    public double y = y;

    public static double Distance(double lx, double ly, double rx, double ry) => Vector3.Distance(lx, ly, 0, rx, ry, 0);
}

/// <summary>A position on the map, stored as text with "," between the coordinates.</summary>
public struct Vector3(double x, double y, double z)
{
    public double x = x;
    public double y = y;
    public double z = z;

    public readonly bool IsZero => x == 0 && y == 0 && z == 0;

    public static double Distance(double lx, double ly, double lz, double rx, double ry, double rz)
    {
        var (dx, dy, dz) = (lx - rx, ly - ry, lz - rz);
        return Math.Sqrt(dx * dx + dy * dy + dz * dz);
    }

    public readonly double Distance(Vector3 v) => Distance(v.x, v.y, v.z);

    public readonly double Distance(double lx, double ly, double lz) => Distance(x, y, z, lx, ly, lz);

    /// <summary>Takes over the first three numbers of a text; one with fewer changes nothing.</summary>
    public void FromString(string spos)
    {
        // Quotes are dropped and both separators may be mixed, so "1,2|3|9" gives 1, 2 and 3.
        if (spos.Replace("\"", "").Split(',', '|') is [var first, var second, var third, ..])
            this = new(typeParser.floatParse(first), typeParser.floatParse(second), typeParser.floatParse(third));
    }

    /// <summary>
    /// A culture with a decimal comma would split numbers on reading; this way 1.5, 0, -2 gives
    /// 1.50,0.00,-2.00.
    /// </summary>
    public readonly override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{x:f2},{y:f2},{z:f2}");
}
