using System.Runtime.InteropServices;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Engine.Drawing;

/// <summary>
/// Pixels that reach the graphics card when they are first drawn, or in small steps before.
/// Without a window they are not even read.
/// </summary>
public sealed class Picture
{
    readonly Lock reading = new();
    readonly Func<byte[]>? read;
    readonly bool changing;

    // The picture itself and, if it is to be shrunk, ever smaller copies.
    byte[][]? levels;
    Texture2D? texture;
    Rectangle changed;
    int sentLevel;
    int sentRow;
    bool sent;

    /// <summary>Premultiplied RGBA rows from the top.</summary>
    public Picture(int width, int height, byte[] pixels, bool shrinks = true) : this(width, height, () => pixels, shrinks) => Read();

    public Picture(int width, int height, Func<byte[]> read, bool shrinks = true) => (Width, Height, this.read, Shrinks) = (width, height, read, shrinks);

    /// <summary>A picture to paint on bit by bit with <see cref="Write"/>.</summary>
    internal Picture(int width, int height) => (Width, Height, levels, changing) = (width, height, [new byte[width * height * 4]], true);

    public static Picture White { get; } = new(4, 4, [.. Enumerable.Repeat((byte)255, 64)], shrinks: false);

    public int Width { get; }
    public int Height { get; }
    bool Shrinks { get; }

    /// <summary>Unpacks the pixels. Slow; safe on any thread.</summary>
    public void Read()
    {
        lock (reading)
            if (levels is null && !sent)
            {
                var pixels = read!();
                if (pixels.Length != Width * Height * 4)
                    throw new InvalidDataException($"{Width} x {Height} pixels need {Width * Height * 4} bytes, not {pixels.Length}");
                levels = Shrinks ? [pixels, .. Shrink(Width, Height, pixels)] : [pixels];
            }
    }

    internal void Write(int x, int y, int width, int height, ReadOnlySpan<byte> coverage)
    {
        for (var row = 0; row < height; row++)
        {
            var target = MemoryMarshal.Cast<byte, uint>(levels![0].AsSpan(((y + row) * Width + x) * 4, width * 4));
            for (var column = 0; column < width; column++)
                target[column] = coverage[row * width + column] * 0x01010101u;
        }

        var area = new Rectangle(x, y, width, height);
        changed = changed.IsEmpty ? area : Rectangle.Union(changed, area);
    }

    internal void Clear()
    {
        Array.Clear(levels![0]);
        changed = new(0, 0, Width, Height);
    }

    /// <summary>The graphics card has all of it as it is now.</summary>
    internal bool IsSent => sent && changed.IsEmpty;

    /// <summary>Ready to draw with; sends what is still missing.</summary>
    internal Texture2D Upload(GraphicsDevice device)
    {
        if (!sent)
            while (!Send(device, int.MaxValue)) { }
        else if (!changed.IsEmpty)
        {
            // Whole rows, so that the block can be sent without copying it first.
            texture!.SetData(0, new Rectangle(0, changed.Y, Width, changed.Height), levels![0], changed.Y * Width * 4, changed.Height * Width * 4);
            changed = default;
        }

        return texture!;
    }

    /// <summary>Sends about so many bytes; true when all are there.</summary>
    internal bool Send(GraphicsDevice device, int most)
    {
        if (sent)
            return true;
        Read();
        texture ??= new(device, Width, Height, Shrinks, SurfaceFormat.Color);
        int width = Math.Max(Width >> sentLevel, 1), height = Math.Max(Height >> sentLevel, 1);
        var rows = Math.Clamp(most / (width * 4), 1, height - sentRow);
        texture.SetData(sentLevel, new Rectangle(0, sentRow, width, rows), levels![sentLevel], sentRow * width * 4, rows * width * 4);
        sentRow += rows;
        if (sentRow == height)
            (sentLevel, sentRow) = (sentLevel + 1, 0);
        if (sentLevel < levels.Length)
            return false;
        (sent, changed) = (true, default);
        if (!changing)
            levels = null;
        return true;
    }

    static List<byte[]> Shrink(int width, int height, byte[] source)
    {
        var levels = new List<byte[]>();
        while (width > 1 || height > 1)
        {
            int nextWidth = Math.Max(width / 2, 1), nextHeight = Math.Max(height / 2, 1);
            var next = new byte[nextWidth * nextHeight * 4];
            var from = MemoryMarshal.Cast<byte, uint>(source);
            var to = MemoryMarshal.Cast<byte, uint>(next.AsSpan());
            int right = width > 1 ? 1 : 0, down = height > 1 ? width : 0;
            for (var y = 0; y < nextHeight; y++)
                for (var x = 0; x < nextWidth; x++)
                {
                    var at = y * 2 * down + x * 2 * right;
                    to[y * nextWidth + x] = Average(from[at], from[at + right], from[at + down], from[at + right + down]);
                }

            levels.Add(next);
            (source, width, height) = (next, nextWidth, nextHeight);
        }

        return levels;
    }

    // Two of the four bytes at a time, each with room to spare for the sum.
    static uint Average(uint a, uint b, uint c, uint d)
    {
        const uint Even = 0x00ff00ff, Half = 0x00020002;
        var low = (a & Even) + (b & Even) + (c & Even) + (d & Even) + Half;
        var high = (a >> 8 & Even) + (b >> 8 & Even) + (c >> 8 & Even) + (d >> 8 & Even) + Half;
        return low >> 2 & Even | (high >> 2 & Even) << 8;
    }
}
