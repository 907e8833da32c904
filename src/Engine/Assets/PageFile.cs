using System.IO.Compression;

namespace Engine.Assets;

/// <summary>A texture page: rows from the top, four bytes a pixel, premultiplied alpha.</summary>
public sealed record Page(int Width, int Height, byte[] Pixels);

/// <summary>
/// How pages lie in the package. Deflated pixels unpack several times faster than a PNG, go to the graphics card as
/// they are, and take no more room.
/// </summary>
public static class PageFile
{
    public const string Extension = ".page";
    public const int MaxSide = 4096;

    /// <summary>Stands at the beginning of every page; a new one for every change of the form.</summary>
    public const uint Signature = 0x45474150;

    public static void Write(Stream file, Page page)
    {
        using (var header = new BinaryWriter(file, System.Text.Encoding.UTF8, leaveOpen: true))
        {
            header.Write(Signature);
            header.Write(page.Width);
            header.Write(page.Height);
        }

        using var packed = new ZLibStream(file, CompressionLevel.Optimal, leaveOpen: true);
        packed.Write(page.Pixels);
    }

    public static Page Read(Stream file)
    {
        var (width, height) = ReadSize(file);
        var pixels = new byte[width * height * 4];
        ReadPixels(file, pixels);
        return new Page(width, height, pixels);
    }

    /// <summary>What follows the size.</summary>
    public static void ReadPixels(Stream file, Span<byte> pixels)
    {
        using var packed = new ZLibStream(file, CompressionMode.Decompress, leaveOpen: true);
        packed.ReadExactly(pixels);
    }

    /// <summary>What stands before the pixels.</summary>
    public static (int Width, int Height) ReadSize(Stream file)
    {
        using var header = new BinaryReader(file, System.Text.Encoding.UTF8, leaveOpen: true);
        if (header.ReadUInt32() != Signature)
            throw new InvalidDataException("not a texture page");

        int width = header.ReadInt32(), height = header.ReadInt32();
        if (width is < 1 or > MaxSide || height is < 1 or > MaxSide)
            throw new InvalidDataException($"a page of {width} x {height} pixels");

        return (width, height);
    }
}
