using System.Security.Cryptography;
using System.Text;
using static System.FormattableString;

namespace Tools.Art;

/// <summary>
/// SVG elements as text. Only what every renderer draws alike: paths, clips, gradients and opacity; no filters, masks,
/// blend modes or text.
/// </summary>
public static class Svg
{
    public static string Fill(string path, string color, double opacity = 1, bool evenOdd = false) =>
        Invariant($"<path d=\"{path}\" fill=\"{color}\"{Opacity(opacity)}{(evenOdd ? " fill-rule=\"evenodd\"" : "")}/>");

    /// <summary>A filled path with attributes from elsewhere, which begin with a blank.</summary>
    public static string Path(string path, string color, string attributes) => $"<path d=\"{path}\" fill=\"{color}\"{attributes}/>";

    public static string Line(string path, double width, string color = Colors.Ink, double opacity = 1) =>
        Invariant($"<path d=\"{path}\" fill=\"none\" stroke=\"{color}\" stroke-width=\"{width}\" stroke-linecap=\"round\" stroke-linejoin=\"round\"{Opacity(opacity)}/>");

    /// <summary>Filled, with a line of its own colour around it that makes it a little fatter.</summary>
    public static string Swollen(string path, string color, double width, string attributes = "") =>
        Invariant($"<path d=\"{path}\" fill=\"{color}\" stroke=\"{color}\" stroke-width=\"{width}\" stroke-linejoin=\"round\"{attributes}/>");

    public static string Place(double x, double y, string content, double turn = 0, double scaleX = 1, double? scaleY = null) =>
        Invariant($"<g transform=\"translate({x} {y}) rotate({turn}) scale({scaleX} {scaleY ?? scaleX})\">{content}</g>");

    public static string Group(string transform, string content) => $"<g transform=\"{transform}\">{content}</g>";

    /// <summary>Shows the content only inside the outline.</summary>
    public static string Clip(string path, string content, bool evenOdd = false, string? transform = null)
    {
        var outline = $"<path d=\"{path}\"{(evenOdd ? " clip-rule=\"evenodd\"" : "")}{(transform is null ? "" : $" transform=\"{transform}\"")}/>";
        var id = Id(outline);
        return $"<clipPath id=\"{id}\">{outline}</clipPath><g clip-path=\"url(#{id})\">{content}</g>";
    }

    /// <summary>The paint to fill with, and its definition, which has to stand before its use.</summary>
    public static (string Paint, string Definition) Gradient(bool across, params (double At, string Color)[] stops)
    {
        var body = string.Concat(stops.Select(stop => Invariant($"<stop offset=\"{stop.At}\" stop-color=\"{stop.Color}\"/>")));
        var direction = across ? "x1=\"0\" y1=\"0\" x2=\"1\" y2=\"1\"" : "x1=\"0\" y1=\"0\" x2=\"0\" y2=\"1\"";
        var id = Id(direction + body);
        return ($"url(#{id})", $"<linearGradient id=\"{id}\" {direction}>{body}</linearGradient>");
    }

    /// <summary>Soft light that ends at the radius.</summary>
    public static string Glow(double x, double y, double radius, string color, double strength, double? radiusY = null)
    {
        var stops = new StringBuilder();
        foreach (var at in (ReadOnlySpan<double>)[0, 0.15, 0.3, 0.45, 0.6, 0.75, 0.88, 1])
            stops.Append(Invariant($"<stop offset=\"{at}\" stop-color=\"{color}\" stop-opacity=\"{strength * (1 - at) * (1 - at) * (1 + 0.6 * at):0.###}\"/>"));
        var id = Id(stops.ToString());
        return Invariant($"<radialGradient id=\"{id}\">{stops}</radialGradient><ellipse cx=\"{x}\" cy=\"{y}\" rx=\"{radius}\" ry=\"{radiusY ?? radius}\" fill=\"url(#{id})\"/>");
    }

    // Equal definitions get equal names: composing pictures needs no counter, and two builds write the same text.
    static string Id(string definition) => "i" + Convert.ToHexString(MD5.HashData(Encoding.UTF8.GetBytes(definition)), 0, 8);

    static string Opacity(double opacity) => opacity >= 1 ? "" : Invariant($" opacity=\"{opacity}\"");
}
