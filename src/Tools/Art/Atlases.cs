/*
 * Turns each Sheet element of the map into a build product that writes its pictures together with
 * the atlases that name them. Products only reads the map; the drawing waits in a callback that
 * gets the package. Write then gathers the entries of the sheet's atlases, looks up their drawings
 * in the gallery, adjusts these by the sheet's attributes and hands all to AtlasWriter.
 */
using System.Xml.Linq;
using Tools.Build;

namespace Tools.Art;

/// <summary>The sheets and atlases of atlases.xml.</summary>
public sealed class Atlases(ContentFolder content, Gallery gallery)
{
    const string Map = "art/atlases.xml";

    /// <summary>A name in an atlas, the picture that it shows, and where that was written.</summary>
    sealed record Entry(string Name, string Drawing, XElement Place);

    public IEnumerable<Product> Products()
    {
        var inputs = content.Files("art", "*").ToList();
        return content.Xml(Map).Elements("Sheet").Select(sheet =>
            new Product($"sheet {Required(sheet, "name")}", inputs, package => Write(sheet, package)) { Programs = ["Art", "Assets"] });
    }

    void Write(XElement sheet, PackageWriter package)
    {
        var atlases = sheet.Elements("Atlas").Select(atlas => (Path: Required(atlas, "path"), Entries: Entries(atlas).ToList())).ToList();
        // Entries that show the same picture share one drawing. The Zip below pairs by position,
        // so pictures and drawings have to keep the same order.
        var pictures = atlases.SelectMany(atlas => atlas.Entries).DistinctBy(entry => entry.Drawing).ToList();
        var drawings = ContentException.CollectFrom(pictures, entry =>
            gallery.Find(entry.Drawing) ?? throw content.Fault(Map, entry.Place, $"there is no picture {entry.Drawing}"));
        AtlasWriter.Write(
            package, Required(sheet, "name"),
            pictures.Zip(drawings).ToDictionary(pair => pair.First.Drawing, pair => Adjusted(pair.Second, sheet)),
            atlases.Select(atlas => (atlas.Path, atlas.Entries.Select(entry => (entry.Name, entry.Drawing)))));
    }

    /// <summary>
    /// Areas are compared, before scaling: with company at 100, a box of 200 by 40 (8000) stays
    /// with the others and one of 200 by 60 (12000) goes apart. Missing attributes reset Apart and
    /// Backdrop to false, whereas Scale falls back to the drawing's own.
    /// </summary>
    static Drawing Adjusted(Drawing drawing, XElement sheet) => drawing with
    {
        Apart = (double?)sheet.Attribute("company") is { } most && drawing.Box.Width * drawing.Box.Height > most * most || (bool?)sheet.Attribute("apart") == true,
        Backdrop = (bool?)sheet.Attribute("backdrops") ?? false,
        Scale = (float?)sheet.Attribute("scale") ?? drawing.Scale,
    };

    /// <summary>
    /// Names lose the folder and the character after it: "icons/coin" from "icons" becomes "coin".
    /// </summary>
    IEnumerable<Entry> Entries(XElement atlas) =>
    [
        .. (string?)atlas.Attribute("all") is { } folder
            ? gallery.In(folder).Select(name => new Entry(name[(folder.Length + 1)..], name, atlas))
            : [],
        .. atlas.Elements("Sprite").Select(sprite => new Entry(Required(sprite, "name"), Required(sprite, "drawing"), sprite)),
    ];

    string Required(XElement element, string attribute) =>
        (string?)element.Attribute(attribute) ?? throw content.Fault(Map, element, $"<{element.Name}> needs {attribute}");
}
