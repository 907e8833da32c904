using System.Text.Json;
using System.Text.Json.Serialization;
using System.Xml.Linq;
using Engine.Assets;
using Tools.Build;

namespace Tools.Art;

/// <summary>Draws the sheets of atlases.xml and writes the atlases that name their pictures.</summary>
public sealed class Atlases(ContentFolder content, Gallery gallery)
{
    const string Map = "art/atlases.xml";

    static readonly JsonSerializerOptions Json = new() { DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull };

    public IEnumerable<Product> Products()
    {
        var inputs = content.Files("art", "*").ToList();
        return content.Xml(Map).Elements("Sheet").Select(sheet =>
            new Product($"sheet {(string?)sheet.Attribute("name")}", inputs, package => Write(sheet, package)));
    }

    void Write(XElement sheet, PackageWriter package)
    {
        var atlases = sheet.Elements("Atlas").Select(atlas => (Path: Required(atlas, "path"), Sprites: Sprites(atlas).ToList())).ToList();
        var names = atlases.SelectMany(atlas => atlas.Sprites).Select(sprite => sprite.Drawing).Distinct().ToList();
        var drawings = names.AsParallel().AsOrdered().Select(name => gallery.Find(name)!).ToList();
        var pictures = drawings.AsParallel().AsOrdered().Select(Raster.Draw).ToList();
        var (pages, placements) = Sheet.Pack(pictures);

        var files = pages.Select((_, i) => $"pages/{Required(sheet, "name")}-{i}{PageFile.Extension}").ToArray();
        for (var i = 0; i < pages.Count; i++)
            using (var file = package.Create(files[i]))
                PageFile.Write(file, pages[i]);

        foreach (var (path, sprites) in atlases)
        {
            var records = sprites.Select(sprite =>
            {
                var i = names.IndexOf(sprite.Drawing);
                return Record(sprite.Name, drawings[i], pictures[i], placements[i]);
            });
            var atlas = new AtlasFile { Pages = files, Sprites = [.. records] };
            package.Write($"{path}.atlas.json", JsonSerializer.SerializeToUtf8Bytes(atlas, Json));
        }
    }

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

    static SpriteRecord Record(string name, Drawing drawing, Picture picture, Placement place) => new()
    {
        Name = name,
        Page = place.Page,
        X = place.X,
        Y = place.Y,
        Width = picture.Width,
        Height = picture.Height,
        Scale = drawing.Scale,
        OriginX = (float)(picture.OriginX / drawing.Scale),
        OriginY = (float)(picture.OriginY / drawing.Scale),
        Reach = drawing.Reach,
        Slice = drawing.Slice,
    };
}
