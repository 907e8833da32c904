using System.Globalization;

namespace Tools.Art;

/// <summary>The three tones in which a surface is painted.</summary>
public readonly record struct Tones(string Base, string Shade, string Light);

/// <summary>Colours in SVG's "#rrggbb" form.</summary>
public static class Colors
{
    public const string Ink = "#231942";
    public const string White = "#ffffff";

    public static string Mix(string from, string to, double share)
    {
        var (r, g, b) = Parse(from);
        var (toR, toG, toB) = Parse(to);
        return Format(r + (toR - r) * share, g + (toG - g) * share, b + (toB - b) * share);
    }

    /// <summary>Shade leans to indigo and light to lamp yellow, so everything in the game stands in the same evening.</summary>
    public static Tones TonesOf(string color)
    {
        var (r, g, b) = Parse(color);
        return new Tones(color, Mix(Format(r * 0.82, g * 0.82, b * 0.82), "#43279a", 0.24), Mix(color, "#fff4cf", 0.48));
    }

    /// <summary>Whatever is green lies under snow, in shades as deep as its own.</summary>
    public static string Snowed(string color)
    {
        const double Dark = 75, Bright = 205;
        var (r, g, b) = Parse(color);
        var isGreen = g >= r * 0.96 && g > b * 1.08;
        return isGreen ? Mix("#8694c8", "#fbfdff", Math.Clamp((0.3 * r + 0.59 * g + 0.11 * b - Dark) / (Bright - Dark), 0, 1)) : color;
    }

    static (double R, double G, double B) Parse(string color)
    {
        var digits = color.Length == 4 ? $"{color[1]}{color[1]}{color[2]}{color[2]}{color[3]}{color[3]}" : color[1..];
        var value = int.Parse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture);
        return (value >> 16, value >> 8 & 255, value & 255);
    }

    static string Format(double r, double g, double b) => $"#{Channel(r):x2}{Channel(g):x2}{Channel(b):x2}";

    static int Channel(double value) => (int)Math.Clamp(Math.Floor(value + 0.5), 0, 255);
}
