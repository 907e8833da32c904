using System.Drawing;
using Engine.Assets;

namespace Tools.Art;

/// <summary>Where a picture of a sheet ended up.</summary>
public readonly record struct Placement(int Page, int X, int Y);

/// <summary>Packs pictures onto as few and small pages as they need.</summary>
public static class Sheet
{
    /// <summary>Each picture's outermost pixels are repeated this far, so that filtering and small levels never mix neighbours.</summary>
    const int Border = 4;

    /// <summary>Fine steps, because every empty row costs the game's memory.</summary>
    const int HeightStep = 64;

    /// <param name="soft">Which pictures share no page with the others.</param>
    /// <returns>Pages to be drawn one after the other, because all of them together take a lot of memory.</returns>
    public static (List<Func<Page>> Pages, Placement[] Placements) Pack(IReadOnlyList<Picture> pictures, IReadOnlyList<bool> soft)
    {
        var placements = new Placement[pictures.Count];
        var pages = new List<Func<Page>>();
        foreach (var group in Enumerable.Range(0, pictures.Count).GroupBy(i => soft[i]))
        {
            var waiting = group
                .OrderByDescending(i => Math.Max(pictures[i].Width, pictures[i].Height))
                .ThenByDescending(i => pictures[i].Width * pictures[i].Height)
                .ToList();
            while (waiting.Count > 0)
            {
                var (size, places) = BestPage(pictures, waiting);
                if (places.Count == 0)
                    throw new InvalidDataException($"a picture of {pictures[waiting[0]].Width} x {pictures[waiting[0]].Height} pixels does not fit on a page");
                Add(size, places);
                waiting.RemoveAll(places.ContainsKey);
            }
        }

        return (pages, placements);

        void Add(Size size, Dictionary<int, Point> places)
        {
            foreach (var (i, place) in places)
                placements[i] = new Placement(pages.Count, place.X + Border, place.Y + Border);
            pages.Add(() => Draw(size, places.Select(pair => (pictures[pair.Key], pair.Value))));
        }
    }

    /// <summary>A page for a single picture, so that the game loads it only when it shows that.</summary>
    public static (Page Page, Placement Place) PackAlone(Picture picture) =>
        (Draw(RoomFor(picture), [(picture, Point.Empty)]), new Placement(0, Border, Border));

    static Page Draw(Size size, IEnumerable<(Picture Picture, Point Place)> pictures)
    {
        var pixels = new byte[size.Width * size.Height * Picture.PixelSize];
        foreach (var (picture, place) in pictures)
            Copy(picture, pixels, size.Width, place);
        return new Page(size.Width, size.Height, pixels);
    }

    /// <summary>The smallest page that holds everything, or the largest with as much as goes on it.</summary>
    static (Size Size, Dictionary<int, Point> Places) BestPage(IReadOnlyList<Picture> pictures, List<int> waiting)
    {
        var area = waiting.Sum(i => (long)RoomFor(pictures[i]).Width * RoomFor(pictures[i]).Height);
        var heights = Enumerable.Range(1, PageFile.MaxSide / HeightStep).Select(step => step * HeightStep).ToList();
        var sizes = heights.Where(int.IsPow2).SelectMany(width => heights.Select(height => new Size(width, height)))
            .Where(size => (long)size.Width * size.Height >= area)
            .OrderBy(size => (long)size.Width * size.Height)
            .ThenBy(size => Math.Abs(size.Width - size.Height));
        foreach (var size in sizes)
            if (Fill(size, pictures, waiting) is var places && places.Count == waiting.Count)
                return (size, places);

        var largest = new Size(PageFile.MaxSide, PageFile.MaxSide);
        return (largest, Fill(largest, pictures, waiting));
    }

    static Dictionary<int, Point> Fill(Size page, IReadOnlyList<Picture> pictures, List<int> waiting)
    {
        var packer = new PagePacker(page.Width, page.Height);
        var places = new Dictionary<int, Point>();
        foreach (var i in waiting)
            if (packer.Place(RoomFor(pictures[i])) is { } place)
                places[i] = place;
        return places;
    }

    /// <summary>Multiples of eight, so that no block has pixels of two pictures, neither on the page nor on its half.</summary>
    static Size RoomFor(Picture picture) =>
        new((picture.Width + Border * 2 + 7) & ~7, (picture.Height + Border * 2 + 7) & ~7);

    static void Copy(Picture picture, byte[] page, int pageWidth, Point place)
    {
        var room = RoomFor(picture);
        for (var y = 0; y < room.Height; y++)
        {
            var source = Math.Clamp(y - Border, 0, picture.Height - 1) * picture.Width;
            var target = (place.Y + y) * pageWidth + place.X;
            for (var x = 0; x < room.Width; x++)
                picture.Pixels.AsSpan((source + Math.Clamp(x - Border, 0, picture.Width - 1)) * Picture.PixelSize, Picture.PixelSize)
                    .CopyTo(page.AsSpan((target + x) * Picture.PixelSize));
        }
    }
}
