/*
 * Turns a variant of a face component from the package's JSON into SVG markup whose paths the
 * caller paints. The public Draw finds the variant and wraps it in the component's transform. The
 * private Draw and Element call each other down the tree of elements: groups are written as they
 * are, while paths and ellipses go to the painter, whose result is inserted in their place.
 */
using System.Globalization;
using System.Text;
using System.Text.Json;
using Tools.Build;

namespace Tools.Art;

/// <summary>Faces, hair and glasses from the face package, to be painted in our own way.</summary>
public sealed class FacePackage(ContentFolder content)
{
    /// <summary>Paints one path. Color is the package's name for it, or a literal one; attributes begin with a blank.</summary>
    public delegate string PathPainter(string color, string path, string attributes);

    const string File = "node_modules/@dicebear/styles/dist/adventurer.min.json";

    /// <summary>
    /// Parsed at first use and then kept, so creating the object needs no installed package. The
    /// document is not disposed, because the elements read from it depend on it. If loading fails,
    /// Lazy throws the same exception on each later use.
    /// </summary>
    readonly Lazy<JsonElement> package = new(() => JsonDocument.Parse(System.IO.File.ReadAllBytes(content.Full(File))).RootElement);

    /// <summary>Where a component such as "hair" sits on the head.</summary>
    public string TransformOf(string component) => package.Value.GetProperty("canvas").GetProperty("elements").EnumerateArray()
        .First(element => element.GetProperty("name").ValueEquals(component))
        .GetProperty("attributes").GetProperty("transform").GetString()!;

    /// <summary>
    /// An unknown component already fails in TransformOf, so the message here is for an unknown
    /// variant.
    /// </summary>
    public string Draw(string component, string variant, PathPainter paint) =>
        Svg.Group(TransformOf(component), Variants(component).TryGetProperty(variant, out var drawing)
            ? Draw(drawing.GetProperty("elements"), paint)
            : throw new InvalidDataException($"the face package has no {component} {variant}"));

    JsonElement Variants(string component) =>
        package.Value.GetProperty("components").GetProperty(component).GetProperty("variants");

    /// <summary>
    /// Elements of type "component" are skipped at every depth. The rest keep their order, as SVG
    /// paints later elements over earlier ones.
    /// </summary>
    static string Draw(JsonElement elements, PathPainter paint) => string.Concat(elements.EnumerateArray()
        .Where(element => !element.GetProperty("type").ValueEquals("component"))
        .Select(element => Element(element, paint)));

    static string Element(JsonElement element, PathPainter paint)
    {
        // Attributes may come in any order, so all are gathered before the element is written.
        // Without a fill, the painter gets an empty colour.
        string color = "", path = "";
        var others = new StringBuilder();
        foreach (var attribute in element.GetProperty("attributes").EnumerateObject())
            switch (attribute.Name)
            {
                case "fill":
                    // A fill is either an object that names one of the package's colours or a
                    // literal string.
                    color = (attribute.Value.ValueKind == JsonValueKind.Object ? attribute.Value.GetProperty("name") : attribute.Value).GetString()!;
                    break;
                case "d":
                    path = attribute.Value.GetString()!;
                    break;
                default:
                    others.Append($" {attribute.Name}=\"{attribute.Value}\"");
                    break;
            }

        // An ellipse reaches the painter as a path with no further attributes, because cx or rx
        // would mean nothing on a path.
        return element.GetProperty("name").GetString() switch
        {
            "g" => $"<g{others}>{Draw(element.TryGetProperty("elements", out var inner) ? inner : element.GetProperty("children"), paint)}</g>",
            "path" => paint(color, path, others.ToString()),
            "ellipse" => paint(color, Ellipse(element.GetProperty("attributes")), ""),
            var other => throw new NotSupportedException($"<{other}> in the face package"),
        };
    }

    static string Ellipse(JsonElement attributes)
    {
        return Paths.Ellipse(Number("cx"), Number("cy"), Number("rx"), Number("ry"));

        // ToString gives the text of JSON numbers and strings alike, so 12.5 and "12.5" both
        // parse. A missing attribute throws.
        double Number(string name) => double.Parse(attributes.GetProperty(name).ToString(), CultureInfo.InvariantCulture);
    }
}
