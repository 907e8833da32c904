using System.Runtime.InteropServices;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Engine.Drawing.Device;

/// <summary>
/// Pixels that reach the graphics card when they are first drawn, or in small steps before.
/// Without a window they are not even read.
/// </summary>
public sealed class Picture
{
    const int Step = 1 << 20;

    // What is on its way to the graphics card; only the main thread draws.
    static readonly byte[] sending = new byte[Step];

    readonly Lock reading = new();
    readonly Action<Span<byte>>? read;

    // How much of each pixel is painted, for pictures that change.
    readonly MappedMemory? painted;

    // The picture itself and, if it is to be shrunk, ever smaller copies.
    MappedMemory? levels;
    Texture2D? texture;
    Rectangle changed;
    int sentLevel;
    int sentRow;
    int sentBytes;
    bool sent;

    /// <param name="read">Fills in premultiplied RGBA rows from the top.</param>
    public Picture(int width, int height, Action<Span<byte>> read, bool shrinks = true) => (Width, Height, this.read, Shrinks) = (width, height, read, shrinks);

    /// <summary>A picture to paint on bit by bit with <see cref="Write"/>.</summary>
    internal Picture(int width, int height) => (Width, Height, painted, changed) = (width, height, new(width * height), new(0, 0, width, height));

    public static Picture White { get; } = new(4, 4, static pixels => pixels.Fill(255), shrinks: false);

    public int Width { get; }
    public int Height { get; }
    bool Shrinks { get; }

    /// <summary>Bytes of the picture with its copies.</summary>
    int Size
    {
        get
        {
            var size = Width * Height * 4;
            for (var level = 1; Shrinks && (Width >> level | Height >> level) > 0; level++)
                size += Math.Max(Width >> level, 1) * Math.Max(Height >> level, 1) * 4;
            return size;
        }
    }

    /// <summary>Unpacks the pixels. Slow; safe on any thread.</summary>
    public void Read()
    {
        lock (reading)
            if (levels is null && !sent)
            {
                var unpacked = new MappedMemory(Size);
                read!(unpacked.Bytes[..(Width * Height * 4)]);
                if (Shrinks)
                    Shrink(Width, Height, unpacked.Bytes);
                levels = unpacked;
            }
    }

    internal void Write(int x, int y, int width, int height, ReadOnlySpan<byte> coverage)
    {
        for (var row = 0; row < height; row++)
            coverage.Slice(row * width, width).CopyTo(painted!.Bytes[((y + row) * Width + x)..]);
        var area = new Rectangle(x, y, width, height);
        changed = changed.IsEmpty ? area : Rectangle.Union(changed, area);
    }

    internal void Clear()
    {
        painted!.Bytes.Clear();
        changed = new(0, 0, Width, Height);
    }

    /// <summary>The graphics card has all of it as it is now.</summary>
    internal bool IsSent => painted is null ? sent : changed.IsEmpty;

    /// <summary>Its pixels are unpacked, if they have to be.</summary>
    internal bool IsRead => painted is not null || sent || levels is not null;

    /// <summary>Ready to draw with; sends what is still missing.</summary>
    internal Texture2D Upload(GraphicsDevice device)
    {
        if (painted is not null)
            SendPainted(device);
        else
            while (!Send(device)) { }
        return texture!;
    }

    /// <summary>Sends the next part; true when all are there.</summary>
    internal bool Send(GraphicsDevice device)
    {
        if (sent)
            return true;
        Read();
        texture ??= new(device, Width, Height, Shrinks, SurfaceFormat.Color);
        int width = Math.Max(Width >> sentLevel, 1), height = Math.Max(Height >> sentLevel, 1);
        var rows = Math.Min(Step / (width * 4), height - sentRow);
        var size = rows * width * 4;
        levels!.Bytes.Slice(sentBytes, size).CopyTo(sending);
        texture.SetData(sentLevel, new Rectangle(0, sentRow, width, rows), sending, 0, size);
        (sentRow, sentBytes) = (sentRow + rows, sentBytes + size);
        if (sentRow == height)
            (sentLevel, sentRow) = (sentLevel + 1, 0);
        if (sentLevel < texture.LevelCount)
            return false;
        sent = true;
        levels.Dispose();
        levels = null;
        return true;
    }

    void SendPainted(GraphicsDevice device)
    {
        texture ??= new(device, Width, Height, false, SurfaceFormat.Color);
        while (!changed.IsEmpty)
        {
            // Whole rows, which lie in one piece.
            var rows = Math.Min(Step / (Width * 4), changed.Height);
            var pixels = MemoryMarshal.Cast<byte, uint>(sending.AsSpan(0, rows * Width * 4));
            var coverage = painted!.Bytes.Slice(changed.Y * Width, pixels.Length);
            for (var i = 0; i < pixels.Length; i++)
                pixels[i] = coverage[i] * 0x01010101u;
            texture.SetData(0, new Rectangle(0, changed.Y, Width, rows), sending, 0, pixels.Length * 4);
            changed = rows == changed.Height ? default : new(0, changed.Y + rows, Width, changed.Height - rows);
        }
    }

    // Each copy follows the one that it is made from.
    static void Shrink(int width, int height, Span<byte> levels)
    {
        while (width > 1 || height > 1)
        {
            int nextWidth = Math.Max(width / 2, 1), nextHeight = Math.Max(height / 2, 1);
            var from = MemoryMarshal.Cast<byte, uint>(levels[..(width * height * 4)]);
            levels = levels[(width * height * 4)..];
            var to = MemoryMarshal.Cast<byte, uint>(levels);
            int right = width > 1 ? 1 : 0, down = height > 1 ? width : 0;
            for (var y = 0; y < nextHeight; y++)
                for (var x = 0; x < nextWidth; x++)
                {
                    var at = y * 2 * down + x * 2 * right;
                    to[y * nextWidth + x] = Average(from[at], from[at + right], from[at + down], from[at + right + down]);
                }

            (width, height) = (nextWidth, nextHeight);
        }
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
