/*
 * Turns drawings into packed page files and writes one JSON atlas for each requested path. Write
 * first packs the drawings that may share pages, then gives those marked Apart a page each. Both
 * routes go through Draw, Record and Pack, and fill two locals: the list of page paths and the
 * sprite records by drawing name. The atlases come last, because they look up those records and
 * renumber the pages for themselves.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Engine.Assets;
using Tools.Build;

namespace Tools.Art;

/// <summary>Draws pictures onto common pages and writes atlases that name them.</summary>
public static class AtlasWriter
{
    /// <summary>
    /// Members with their type's default, such as 0 or null, are left out, so a reader must take a
    /// missing member as that default.
    /// </summary>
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
        // Ordinal sorting keeps packing and page numbers independent of the dictionary's order. A
        // lookup gives an empty sequence for a missing key, so either group may be absent.
        var names = drawings.Keys.Order(StringComparer.Ordinal).ToLookup(name => drawings[name].Apart);
        var pages = new List<string>();
        var records = new Dictionary<string, SpriteRecord>();
        // Must run while the page list is empty: the placements' page numbers go into the records
        // unchanged and match the list only if these pages are added first.
        WriteTogether();

        // These are the largest by far: none stays in memory once its page is packed.
        foreach (var (record, page) in ContentException.CollectFrom([.. names[true]], PackAlone))
            records.Add(record.Name, record with { Page = Add(page) });

        foreach (var (path, sprites) in atlases)
        {
            // Copies the record under the sprite's own name, so several sprites can show one
            // drawing. A drawing without a record throws here.
            var shown = sprites.Select(sprite => records[sprite.Drawing] with { Name = sprite.Name }).ToList();
            // An atlas lists just the pages it uses, and its sprites index that list: sprites on
            // pages 4, 1, 4 give pages [1, 4] and indexes 1, 0, 1.
            var used = shown.Select(sprite => sprite.Page).Distinct().Order().ToList();
            package.Write($"{path}.atlas.json", JsonSerializer.SerializeToUtf8Bytes(
                new AtlasFile
                {
                    Pages = [.. used.Select(page => pages[page])],
                    Sprites = [.. shown.Select(sprite => sprite with { Page = used.IndexOf(sprite.Page) })],
                },
                Json));
        }

        void WriteTogether()
        {
            var drawn = ContentException.CollectFrom([.. names[false]], name => (Name: name, Final: Draw(name, drawings[name])));
            var pictures = drawn.Select(item => item.Final.Picture).ToList();
            var soft = pictures.Select(Softness.IsSoft).ToList();
            var (sheets, placements) = Sheet.Pack(pictures, soft);
            // Each page is built right before it is encoded. It takes the softness of the first
            // picture placed on it, so this relies on Pack keeping soft and other pictures apart.
            for (var i = 0; i < sheets.Count; i++)
                Add(Pack(sheets[i](), soft[Array.FindIndex(placements, place => place.Page == i)]));
            // Matches by position, so drawings, pictures and placements must stay in the same
            // order.
            foreach (var ((name, (drawing, picture)), place) in drawn.Zip(placements))
                records.Add(name, Record(name, drawing, picture, place));
        }

        (SpriteRecord Record, byte[] Page) PackAlone(string name)
        {
            // The drawing that comes back may differ from the one passed in, and the record needs
            // the one that fits the picture.
            var (drawing, picture) = Draw(name, drawings[name]);
            var (page, place) = Sheet.PackAlone(picture);
            return (Record(name, drawing, picture, place), Pack(page, Softness.IsSoft(picture)));
        }

        int Add(byte[] page)
        {
            // The count before adding is the number in the file name, so it equals the index
            // returned below.
            pages.Add($"pages/{sheet}-{pages.Count}{PageFile.Extension}");
            package.Write(pages[^1], page);
            return pages.Count - 1;
        }
    }

    static byte[] Pack(Page page, bool soft)
    {
        // Soft pages are written without the block encoder.
        using var file = new MemoryStream();
        PageFile.Write(file, page, soft ? null : BlockEncoder.Encode);
        return file.ToArray();
    }

    static (Drawing Drawing, Picture Picture) Draw(string name, Drawing drawing)
    {
        try
        {
            // A drawing with markup must leave at least one nonzero byte; one with empty markup
            // may be blank.
            var picture = Raster.Draw(drawing);
            return drawing.Markup == "" || picture.Pixels.AsSpan().ContainsAnyExcept((byte)0)
                ? Softness.Shrink(drawing, picture)
                : throw new InvalidDataException("nothing of it can be seen");
        }
        catch (Exception error) when (error is InvalidDataException or FormatException)
        {
            // Adds the drawing's name, which the original error lacks, and keeps that error as the
            // cause.
            throw new ContentException(name, 0, error.Message, error);
        }
    }

    /// <summary>
    /// Width and height stay in picture pixels, while the origin is divided by the scale into the
    /// drawing's units: 10 pixels at scale 2 become 5.
    /// </summary>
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
        // In the drawing's units, reach is how far the picture extends past the box on the left,
        // top, right and bottom. With scale 2, width 240, origin 20 and a box 100 wide at 0, left
        // is 10 and right is 120 - 10 - 100 = 10.
        var left = (float)(picture.OriginX / drawing.Scale + drawing.Box.X);
        var top = (float)(picture.OriginY / drawing.Scale + drawing.Box.Y);
        return [left, top, picture.Width / drawing.Scale - left - (float)drawing.Box.Width, picture.Height / drawing.Scale - top - (float)drawing.Box.Height];
    }
}
