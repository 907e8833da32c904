using System.Text.Json;
using System.Text.Json.Serialization;
using Engine.Assets;
using Tools.Build;

namespace Tools.Art;

/// <summary>Draws pictures onto common pages and writes atlases that name them.</summary>
public static class AtlasWriter
{
    public static readonly JsonSerializerOptions Json = new()
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault,
    };

    /// <param name="sheet">Names the page files.</param>
    /// <param name="drawings">All pictures of the sheet.</param>
    /// <param name="atlases">By atlas path: the sprites' names and which drawing each shows.</param>
    public static void Write(
        PackageWriter package, string sheet, IReadOnlyDictionary<string, Drawing> drawings,
        IEnumerable<(string Path, IEnumerable<(string Name, string Drawing)> Sprites)> atlases)
    {
        var names = drawings.Keys.Order(StringComparer.Ordinal).ToList();
        var drawn = ContentException.CollectFrom(names, name => Softness.Shrink(drawings[name], Draw(name, drawings[name])));
        var pictures = drawn.Select(pair => pair.Picture).ToList();
        var soft = pictures.Select(Softness.IsSoft).ToList();
        var (pages, placements) = Sheet.Pack(pictures, [.. drawn.Select(pair => pair.Drawing.Apart)], soft);

        var files = pages.Select((_, i) => $"pages/{sheet}-{i}{PageFile.Extension}").ToArray();
        for (var i = 0; i < pages.Count; i++)
            using (var file = package.Create(files[i]))
                PageFile.Write(file, pages[i](), soft[Array.FindIndex(placements, place => place.Page == i)] ? null : BlockEncoder.Encode);

        foreach (var (path, sprites) in atlases)
        {
            var shown = sprites.Select(sprite => (sprite.Name, Index: names.BinarySearch(sprite.Drawing, StringComparer.Ordinal))).ToList();
            var used = shown.Select(sprite => placements[sprite.Index].Page).Distinct().Order().ToList();
            var records = shown.Select(sprite =>
            {
                var place = placements[sprite.Index];
                return Record(sprite.Name, drawn[sprite.Index].Drawing, pictures[sprite.Index], place with { Page = used.IndexOf(place.Page) });
            });
            package.Write($"{path}.atlas.json", JsonSerializer.SerializeToUtf8Bytes(new AtlasFile { Pages = [.. used.Select(i => files[i])], Sprites = [.. records] }, Json));
        }
    }

    static Picture Draw(string name, Drawing drawing)
    {
        try
        {
            var picture = Raster.Draw(drawing);
            return drawing.Markup == "" || picture.Pixels.AsSpan().ContainsAnyExcept((byte)0)
                ? picture
                : throw new InvalidDataException("nothing of it can be seen");
        }
        catch (Exception error) when (error is InvalidDataException or FormatException)
        {
            throw new ContentException(name, 0, error.Message, error);
        }
    }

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
        Reach = drawing.Backdrop ? ReachOf(drawing, picture) : drawing.Reach,
        Slice = drawing.Slice,
    };

    /// <summary>Below zero where empty borders were cut off.</summary>
    static float[] ReachOf(Drawing drawing, Picture picture)
    {
        var left = (float)(picture.OriginX / drawing.Scale + drawing.Box.X);
        var top = (float)(picture.OriginY / drawing.Scale + drawing.Box.Y);
        return [left, top, picture.Width / drawing.Scale - left - (float)drawing.Box.Width, picture.Height / drawing.Scale - top - (float)drawing.Box.Height];
    }
}
