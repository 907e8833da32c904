/*
 * Writes PNG files by which people can check the built assets. Every page file is laid on a plain
 * backdrop first, and then the skeletons are split by whether they have the first clip of Moments.
 * Those that have it share numbered sheets with a fixed set of poses; each of the others gets a
 * sheet of its own, with poses taken from its own clips.
 */
using Engine.Assets;
using SkiaSharp;

namespace Tools.Art;

/// <summary>Pictures for people who want to see what the build made.</summary>
public static class ContactSheets
{
    const int RowsOfFigures = 6;

    static readonly SKColor Backdrop = new(0x8f, 0xb4, 0xdc);

    /// <summary>
    /// The first clip also decides which skeletons count as figures, so another one in its place
    /// would regroup the sheets.
    /// </summary>
    static readonly (string Clip, float Time)[] Moments =
    [
        ("breath", 0), ("walk2", 0.16f), ("walk2", 0.32f), ("attack1", 0.2f), ("attack1", 0.3f), ("attack3", 0.3f),
        ("Hit", 0.1f), ("win", 0.22f), ("death", 0.5f),
    ];

    public static void Write(string assets, string folder)
    {
        Directory.CreateDirectory(folder);
        foreach (var file in Directory.GetFiles(assets, "*" + PageFile.Extension, SearchOption.AllDirectories))
        {
            using var stream = File.OpenRead(file);
            using var page = Image(PageFile.Read(stream));
            using var surface = SKSurface.Create(new SKImageInfo(page.Width, page.Height));
            surface.Canvas.Clear(Backdrop);
            surface.Canvas.DrawImage(page, 0, 0, SKSamplingOptions.Default);
            Save(surface.Snapshot(), Path.Combine(folder, Path.GetFileNameWithoutExtension(file) + ".png"));
        }

        var sheets = new FigureSheets(assets);
        var figures = Directory.GetFiles(Path.Combine(assets, Figures.Folder), "*.skeleton.json")
            .Select(file => $"{Figures.Folder}/{Path.GetFileName(file).Replace(".skeleton.json", "")}").Order(StringComparer.Ordinal)
            .ToLookup(figure => sheets.ClipsOf(figure).Any(clip => clip.Name == Moments[0].Clip));
        // Fourteen figures give sheets of six, six and two rows, numbered from 1. The ordinal
        // order above keeps the numbering independent of the machine's culture.
        foreach (var (i, rows) in figures[true].Chunk(RowsOfFigures).Index())
            Save(sheets.Draw(rows, Moments, 0.85f), Path.Combine(folder, $"figures-{i + 1}.png"));
        foreach (var prop in figures[false])
        {
            // Poses are taken just before each key but the first: keys at 0, 0.5 and 1 give 0.49
            // and 0.99. A clip with a single key adds nothing.
            var moments = sheets.ClipsOf(prop).SelectMany(clip => clip.Keys.Skip(1).Select(key => (clip.Name, key.Time - 0.01f))).ToList();
            Save(sheets.Draw([prop], moments, 1.2f, ground: 130), Path.Combine(folder, $"{Path.GetFileName(prop)}.png"));
        }
    }

    public static SKImage Image(Page page) =>
        SKImage.FromPixelCopy(new SKImageInfo(page.Width, page.Height, SKColorType.Rgba8888, SKAlphaType.Premul), page.Pixels);

    /// <summary>
    /// Takes over the picture and disposes it, so callers can pass a fresh one without keeping it.
    /// </summary>
    static void Save(SKImage picture, string file)
    {
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        using var target = File.Create(file);
        png.SaveTo(target);
        picture.Dispose();
    }
}
