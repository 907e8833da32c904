using System.Xml.Linq;
using Tools.Build;

namespace Tools.Art;

/// <summary>The sheets and atlases of atlases.xml.</summary>
public sealed class Atlases(ContentFolder content, Gallery gallery)
{
    const string Map = "art/atlases.xml";

    public IEnumerable<Product> Products()
    {
        var inputs = content.Files("art", "*").ToList();
        return content.Xml(Map).Elements("Sheet").Select(sheet =>
            new Product($"sheet {Required(sheet, "name")}", inputs, package => Write(sheet, package)));
    }

    void Write(XElement sheet, PackageWriter package)
    {
        var atlases = sheet.Elements("Atlas").Select(atlas => (Required(atlas, "path"), Sprites: (IEnumerable<(string, string Drawing)>)[.. Sprites(atlas)])).ToList();
        var drawings = atlases.SelectMany(atlas => atlas.Sprites).Select(sprite => sprite.Drawing).Distinct()
            .ToDictionary(name => name, name => Adjusted(gallery.Find(name)!, sheet));
        AtlasWriter.Write(package, Required(sheet, "name"), drawings, atlases);
    }

    static Drawing Adjusted(Drawing drawing, XElement sheet) => drawing with
    {
        Backdrop = (bool?)sheet.Attribute("backdrops") ?? false,
        Scale = (float?)sheet.Attribute("scale") ?? drawing.Scale,
    };

    IEnumerable<(string Name, string Drawing)> Sprites(XElement atlas)
    {
        if ((string?)atlas.Attribute("all") is { } folder)
            foreach (var name in gallery.In(folder))
                yield return (name[(folder.Length + 1)..], name);

        foreach (var sprite in atlas.Elements("Sprite"))
        {
            var drawing = Required(sprite, "drawing");
            if (gallery.Find(drawing) is null)
                throw content.Fault(Map, sprite, $"there is no picture {drawing}");
            yield return (Required(sprite, "name"), drawing);
        }
    }

    string Required(XElement element, string attribute) =>
        (string?)element.Attribute(attribute) ?? throw content.Fault(Map, element, $"<{element.Name}> needs {attribute}");
}
