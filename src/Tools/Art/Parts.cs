/*
 * Reads SVG part files into Part records and keeps them by file name, so that figures sharing a
 * file parse it once. Of is the way in, Shapes picks one part out of its result, and Read and
 * Shape do the parsing. Faults in the markup are reported with the file and the element.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Xml.Linq;
using Tools.Build;

namespace Tools.Art;

/// <summary>Reads the flat part files below content/art/parts.</summary>
public sealed class Parts(ContentFolder content)
{
    static readonly XNamespace Namespace = "http://www.w3.org/2000/svg";

    /// <summary>
    /// Safe to share between threads, though two of them asking at once may both read the file; one
    /// result is kept. Later changes to a file are not noticed.
    /// </summary>
    readonly ConcurrentDictionary<string, IReadOnlyList<Part>> files = [];

    /// <summary>The parts of a file such as "puppet/mage", from back to front.</summary>
    public IReadOnlyList<Part> Of(string file) => files.GetOrAdd(file, Read);

    /// <summary>
    /// An unknown part gives an empty list, not an error.
    /// </summary>
    public IReadOnlyList<FlatShape> Shapes(string file, string part) =>
        Of(file).FirstOrDefault(candidate => candidate.Name == part)?.Shapes ?? [];

    public bool Exists(string file) => File.Exists(content.Full(Path(file)));

    static string Path(string file) => $"art/parts/{file}.svg";

    /// <summary>
    /// Takes the groups directly below the root and the paths directly below each group; anything
    /// nested deeper is left out.
    /// </summary>
    Part[] Read(string file) => [.. content.Xml(Path(file)).Elements(Namespace + "g").Select(group =>
    {
        // Two numbers with a single space between them, as in "12 -40.5"; without the attribute
        // the joint is at 0, 0.
        var joint = ((string?)group.Attribute("data-joint"))?.Split(' ')
            .Select(text => double.Parse(text, CultureInfo.InvariantCulture)).ToArray() ?? [0, 0];
        return new Part((string?)group.Attribute("id") ?? throw Fault(group, "a part needs an id"), joint[0], joint[1],
            [.. group.Elements(Namespace + "path").Select(path => Shape(file, path))]);

        ContentException Fault(XElement place, string message) => content.Fault(Path(file), place, message);
    })];

    FlatShape Shape(string file, XElement path)
    {
        // The first word is the colour name and the others are styles: "skin small in" gives skin
        // with Small and In.
        var words = ((string?)path.Attribute("class") ?? "").Split(' ');
        var style = PartStyle.None;
        foreach (var word in words.Skip(1))
            style |= Enum.TryParse<PartStyle>(word, ignoreCase: true, out var known)
                ? known
                : throw content.Fault(Path(file), path, $"unknown word {word} in class");
        return new FlatShape(words[0], style, (string?)path.Attribute("fill"),
            (string?)path.Attribute("d") ?? throw content.Fault(Path(file), path, "a path needs d"));
    }
}
