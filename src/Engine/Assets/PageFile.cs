using System.IO.Compression;

namespace Engine.Assets;

/// <summary>A texture page: rows from the top, four bytes a pixel, premultiplied alpha.</summary>
public sealed record Page(int Width, int Height, byte[] Pixels);

/// <summary>
/// How pages lie in the package: with their ever smaller copies, each as it goes to the graphics card, and deflated.
/// That unpacks several times faster than a PNG and leaves nothing to work out while people play.
/// </summary>
public static class PageFile
{
    public const string Extension = ".page";
    public const int MaxSide = 4096;

    /// <summary>Stands at the beginning of every page; a new one for every change of the form.</summary>
    public const uint Signature = 0x32474150;

    /// <param name="pack">Makes <see cref="Blocks"/> of a width and a height of pixels; without it they stay as they are.</param>
    public static void Write(Stream file, Page page, Func<ReadOnlyMemory<byte>, int, int, byte[]>? pack = null)
    {
        using (var header = new BinaryWriter(file, System.Text.Encoding.UTF8, leaveOpen: true))
        {
            header.Write(Signature);
            header.Write(page.Width);
            header.Write(page.Height);
            header.Write(pack is not null);
        }

        using var packed = new ZLibStream(file, CompressionLevel.Optimal, leaveOpen: true);
        var shape = new PageShape(page.Width, page.Height, IsPacked: false);
        var pixels = page.Pixels;
        for (var level = 0; level < shape.Levels; level++)
        {
            var (width, height) = shape.SizeOf(level);
            packed.Write(pack is null ? pixels : pack(pixels, width, height));
            pixels = Shrinking.Halve(pixels, width, height);
        }
    }

    /// <summary>The picture itself, whatever its form.</summary>
    public static Page Read(Stream file)
    {
        var shape = ReadShape(file);
        var levels = new byte[shape.Bytes];
        ReadLevels(file, levels);
        var pixels = levels[..shape.BytesOf(0)];
        if (shape.IsPacked)
        {
            pixels = new byte[shape.Width * shape.Height * 4];
            Blocks.Unpack(levels, shape.Width, shape.Height, pixels);
        }

        return new Page(shape.Width, shape.Height, pixels);
    }

    /// <summary>What follows the shape.</summary>
    public static void ReadLevels(Stream file, Span<byte> levels)
    {
        using var packed = new ZLibStream(file, CompressionMode.Decompress, leaveOpen: true);
        packed.ReadExactly(levels);
    }

    /// <summary>What stands before the pixels.</summary>
    public static PageShape ReadShape(Stream file)
    {
        using var header = new BinaryReader(file, System.Text.Encoding.UTF8, leaveOpen: true);
        if (header.ReadUInt32() != Signature)
            throw new InvalidDataException("not a texture page");

        int width = header.ReadInt32(), height = header.ReadInt32();
        if (width is < 1 or > MaxSide || height is < 1 or > MaxSide)
            throw new InvalidDataException($"a page of {width} x {height} pixels");

        return new(width, height, header.ReadBoolean());
    }
}
