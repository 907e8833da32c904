/*
 * Turns a part's flat shapes into SVG markup, in list order, so that later shapes lie on top.
 * Paint sends lines, plain fills and gleams straight to Svg, and hands other shapes to Finished
 * together with the pattern shapes that follow them. ColorOf finds the paint for shapes and
 * patterns alike.
 */
using System.Text;

namespace Tools.Art;

/// <summary>Turns flat shapes into finished ones.</summary>
public static class PartPainter
{
    const string PatternShade = "#3c2490";
    const string LightString = "#f4ead6";

    /// <param name="size">Headgear is drawn several times larger than bodies; edge and shade grow with it.</param>
    public static string Paint(IReadOnlyList<FlatShape> shapes, IReadOnlyDictionary<string, string> colors, double size = 1)
    {
        var result = new StringBuilder();
        for (var i = 0; i < shapes.Count; i++)
        {
            var shape = shapes[i];
            if (shape.Color == "line")
            {
                // Lines take no colour from the palette: they are ink, or light with String.
                var width = shape.Style.HasFlag(PartStyle.Thin) ? 2 : 3;
                result.Append(Svg.Line(shape.Path, width * size, shape.Style.HasFlag(PartStyle.String) ? LightString : Colors.Ink));
                continue;
            }

            var color = ColorOf(shape, colors);
            if (shape.Style.HasFlag(PartStyle.Flat))
                result.Append(Svg.Fill(shape.Path, color));
            else if (shape.Style.HasFlag(PartStyle.Soft))
                result.Append(Svg.Fill(shape.Path, color, 0.5));
            else
            {
                // The unbroken run of In shapes after this one is drawn within it, and the loop
                // then skips them. After a line, a Flat or a Soft shape nothing collects them, so
                // they are painted as shapes of their own.
                var patterns = shapes.Skip(i + 1).TakeWhile(next => next.Style.HasFlag(PartStyle.In)).ToList();
                result.Append(Finished(shape, color, patterns, colors, size));
                i += patterns.Count;
            }
        }

        return result.ToString();
    }

    static string Finished(FlatShape shape, string color, List<FlatShape> patterns, IReadOnlyDictionary<string, string> colors, double size)
    {
        var small = shape.Style.HasFlag(PartStyle.Small);
        var shade = small ? new Offset(2.5 * size, 3.5 * size) : new Offset(6 * size, 6 * size);
        var light = small ? new Offset(2 * size, 2.5 * size) : new Offset(4.5 * size, 4.5 * size);
        var inside = string.Concat(patterns.Select(pattern => Svg.Fill(pattern.Path, ColorOf(pattern, colors))));
        // Patterns are plain fills, so shade is laid over them again. The outline moves by the
        // negative shade offset, for example -6 and -6, which leaves a dark band along its right
        // and lower side.
        if (inside != "")
            inside += Svg.Fill(Paths.OutsideOf(shape.Path, -shade.X, -shade.Y), PatternShade, 0.34, evenOdd: true);
        return Finish.Shape(shape.Path, Colors.TonesOf(color), (small ? 3.5 : 5) * size, shade, light, inside, shape.Style.HasFlag(PartStyle.Hole));
    }

    /// <summary>
    /// A fill written on the path wins over the palette. A name without either stops the build with
    /// an exception instead of painting a wrong colour.
    /// </summary>
    static string ColorOf(FlatShape shape, IReadOnlyDictionary<string, string> colors) =>
        shape.Fill ?? colors.GetValueOrDefault(shape.Color) ?? throw new InvalidDataException($"no colour is called {shape.Color}");
}
