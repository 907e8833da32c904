/*
 * Writes path data for ellipses and rectangles, and moves existing path data by rewriting its
 * numbers. Shift splits the text into commands, Numbers reads the values of each, and NumbersOf
 * tells how many belong to one step. Absolute coordinates are moved, while relative ones stay as
 * they are because they follow the point before them. Numbers are written with the invariant
 * culture, since a decimal comma would change their meaning.
 */
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using static System.FormattableString;

namespace Tools.Art;

/// <summary>SVG path data of common outlines, and changes to it.</summary>
public static partial class Paths
{
    /// <summary>
    /// A square that an outline has to lie within, so that the even-odd rule leaves the outline's
    /// inside empty.
    /// </summary>
    const string Everywhere = "M-4000 -4000H4000V4000H-4000Z";

    /// <summary>
    /// Two half arcs, because SVG draws nothing for an arc that ends where it starts.
    /// </summary>
    public static string Ellipse(double x, double y, double radiusX, double radiusY) =>
        Invariant($"M{x - radiusX} {y}A{radiusX} {radiusY} 0 1 1 {x + radiusX} {y}A{radiusX} {radiusY} 0 1 1 {x - radiusX} {y}Z");

    /// <summary>
    /// The radius is not limited here, so it should be at most half the shorter side.
    /// </summary>
    public static string Rectangle(double x, double y, double width, double height, double radius = 0) =>
        radius <= 0
            ? Invariant($"M{x} {y}H{x + width}V{y + height}H{x}Z")
            : Invariant($"M{x + radius} {y}H{x + width - radius}A{radius} {radius} 0 0 1 {x + width} {y + radius}V{y + height - radius}")
              + Invariant($"A{radius} {radius} 0 0 1 {x + width - radius} {y + height}H{x + radius}A{radius} {radius} 0 0 1 {x} {y + height - radius}")
              + Invariant($"V{y + radius}A{radius} {radius} 0 0 1 {x + radius} {y}Z");

    /// <summary>All that lies outside the outline once it is moved; to be filled with the even-odd rule.</summary>
    public static string OutsideOf(string path, double x, double y) => Everywhere + Shift(path, x, y);

    /// <summary>Moves path data without a transform, so that it can be joined with other data.</summary>
    public static string Shift(string path, double x, double y)
    {
        var result = new StringBuilder();
        var first = true;
        foreach (Match match in Command().Matches(path))
        {
            var letter = match.Groups[1].Value[0];
            var kind = char.ToLowerInvariant(letter);
            if (kind == 'z')
            {
                result.Append('Z');
                continue;
            }

            // One letter may carry several sets of numbers, and each is written as a command of
            // its own. Numbers left over that do not fill a set are dropped.
            var size = NumbersOf(kind);
            var numbers = Numbers(match.Groups[2].Value, kind == 'a');
            for (var i = 0; i + size <= numbers.Count; i += size)
            {
                // The first move counts from the origin even when it is written as a relative one.
                if (char.IsUpper(letter) || first)
                    Shift(numbers, i, size, kind, x, y);
                // In SVG further pairs after a move are lines. "M0 0 10 0" moved by 5, 5 becomes
                // "M5 5L15 5"; repeating the M would break the outline apart.
                var repeatedMove = i > 0 && kind == 'm';
                result.Append(repeatedMove ? (letter == 'm' ? 'l' : 'L') : letter)
                    .AppendJoin(' ', numbers.Skip(i).Take(size).Select(number => number.ToString(CultureInfo.InvariantCulture)));
                first = false;
            }
        }

        return result.ToString();
    }

    static void Shift(List<double> numbers, int start, int count, char kind, double x, double y)
    {
        switch (kind)
        {
            case 'h':
                numbers[start] += x;
                break;
            case 'v':
                numbers[start] += y;
                break;
            default:
                // An arc holds two radii, an angle, two flags and then its end point, so moving
                // starts at the sixth number. The other commands consist of x, y pairs.
                for (var i = kind == 'a' ? start + 5 : start; i < start + count; i += 2)
                    (numbers[i], numbers[i + 1]) = (numbers[i] + x, numbers[i + 1] + y);
                break;
        }
    }

    static int NumbersOf(char kind) => kind switch
    {
        'h' or 'v' => 1,
        'm' or 'l' or 't' => 2,
        's' or 'q' => 4,
        'c' => 6,
        'a' => 7,
        _ => throw new InvalidDataException($"path command {kind}"),
    };

    static List<double> Numbers(string text, bool arc)
    {
        var numbers = new List<double>();
        for (var i = 0; i < text.Length;)
        {
            if (char.IsWhiteSpace(text[i]) || text[i] == ',')
            {
                i++;
                continue;
            }

            // The two flags of an arc may stand right before the next number.
            if (arc && numbers.Count % 7 is 3 or 4)
            {
                // A flag is a single digit, so "5 5 0 0110 20" reads as 5, 5, 0, 0, 1, 10, 20. The
                // number pattern would take 0110 as one value.
                numbers.Add(text[i++] - '0');
                continue;
            }

            var number = Number().Match(text, i);
            if (!number.Success)
                throw new InvalidDataException($"path data {text}");
            numbers.Add(double.Parse(number.Value, CultureInfo.InvariantCulture));
            i = number.Index + number.Length;
        }

        return numbers;
    }

    /// <summary>
    /// Any letter starts a command, so numbers must be written without exponents: the e of 1e-5
    /// would reach NumbersOf and throw.
    /// </summary>
    [GeneratedRegex("([a-zA-Z])([^a-zA-Z]*)")]
    private static partial Regex Command();

    /// <summary>
    /// Numbers may touch: "1-2.5.5" reads as 1, -2.5 and .5. \G ties the match to the current
    /// place; without it, unreadable characters would be skipped silently.
    /// </summary>
    [GeneratedRegex(@"\G[-+]?(?:\d*\.\d+|\d+\.?)")]
    private static partial Regex Number();
}
