using System.Globalization;
using System.Xml.Linq;
using Tools.Build;

namespace Tools.Art;

/// <summary>All pictures by the names that atlases use for them, such as "ui/window".</summary>
public sealed class Gallery(ContentFolder content)
{
    public IEnumerable<string> In(string folder) =>
        content.Files($"art/sprites/{folder}", "*.svg").Select(file => $"{folder}/{Path.GetFileNameWithoutExtension(file)}");

    public Drawing? Find(string name) =>
        File.Exists(content.Full($"art/sprites/{name}.svg")) ? Finished($"art/sprites/{name}.svg") : null;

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

    static double[]? Numbers(XElement element, string attribute) =>
        ((string?)element.Attribute(attribute))?.Split(' ').Select(text => double.Parse(text, CultureInfo.InvariantCulture)).ToArray();
}
