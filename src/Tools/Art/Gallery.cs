using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Tools.Build;

namespace Tools.Art;

/// <summary>All pictures by name: drawn ones such as "ui/window", and those that are made by rule.</summary>
public sealed partial class Gallery(ContentFolder content, Studio studio)
{
    const string Icons = "icons", Snowy = "snowy/";

    readonly Kit kit = new(studio, new Lettering(content));
    readonly Portraits portraits = new(studio);

    /// <summary>The names of all pictures of a folder.</summary>
    public IEnumerable<string> In(string folder) =>
        content.Files(folder == Icons ? "art/parts/icons" : $"art/sprites/{folder}", "*.svg")
            .Select(file => $"{folder}/{Path.GetFileNameWithoutExtension(file)}")
            .Concat(portraits.In(folder));

    public Drawing? Find(string name)
    {
        if (File.Exists(content.Full($"art/sprites/{name}.svg")))
            return Finished($"art/sprites/{name}.svg");
        if (name.StartsWith(Icons + '/') && studio.Parts.Exists(name))
            return Icon(name[(Icons.Length + 1)..]);
        if (name.StartsWith(Snowy))
            return Find(name[Snowy.Length..]) is { } summer ? summer with { Markup = ColorCode().Replace(summer.Markup, static code => Colors.Snowed(code.Value)) } : null;
        return kit.Draw(name) ?? portraits.Draw(name);
    }

    /// <summary>Icons are drawn in a box of 60 units and shown in one of 64.</summary>
    Drawing Icon(string name) => new(Box.Around(36, 36), Svg.Place(0, 0, kit.Icon(name), 0, 64 / 60d)) { Reach = [4, 4, 4, 4] };

    Drawing Finished(string path)
    {
        var svg = content.Xml(path);
        if (Numbers(svg, "viewBox") is not [var x, var y, var width, var height])
            throw content.Fault(path, svg, "a picture needs a viewBox of four numbers");

        return new Drawing(new Box(x, y, width, height), string.Concat(svg.Elements()))
        {
            Reach = Numbers(svg, "data-reach") is { } reach ? [.. reach.Select(edge => (float)edge)] : null,
            Slice = Numbers(svg, "data-slice") is { } slice ? [.. slice.Select(edge => (int)edge)] : null,
        };
    }

    [GeneratedRegex("#[0-9a-fA-F]{6}\\b")]
    private static partial Regex ColorCode();

    static double[]? Numbers(XElement element, string attribute) =>
        ((string?)element.Attribute(attribute))?.Split(' ').Select(text => double.Parse(text, CultureInfo.InvariantCulture)).ToArray();
}
