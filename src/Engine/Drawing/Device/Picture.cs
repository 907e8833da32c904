using System.Runtime.InteropServices;
using Engine.Assets;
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

    /// <summary>The graphics card reads <see cref="Blocks"/> as they are.</summary>
    internal static bool StaysPacked { get; set; } = true;

    readonly Lock reading = new();
    readonly Action<Span<byte>>? read;

    // How much of each pixel is painted, for pictures that change.
    readonly MappedMemory? painted;

    // As it is stored, and as it goes to the graphics card.
    readonly PageShape stored;
    PageShape shape;
    MappedMemory? levels;
    Texture2D? texture;
    Rectangle changed;
    int sentLevel;
    int sentRow;
    int sentBytes;
    bool sent;

    /// <param name="read">Fills in the picture and its smaller copies.</param>
    public Picture(PageShape shape, Action<Span<byte>> read) => (stored, this.shape, this.read) = (shape, shape, read);

    /// <summary>A picture to paint on bit by bit with <see cref="Write"/>.</summary>
    internal Picture(int width, int height) => (stored, shape, painted, changed) = (new(width, height, IsPacked: false), new(width, height, IsPacked: false), new(width * height), new(0, 0, width, height));

    public static Picture White { get; } = new(new(4, 4, IsPacked: false), static pixels => pixels.Fill(255));

    public int Width => shape.Width;
    public int Height => shape.Height;

    /// <summary>What it takes on a graphics card that reads <see cref="Blocks"/>.</summary>
    public int Bytes => painted is null ? stored.Bytes : stored.BytesOf(0);

    /// <summary>Unpacks the pixels. Slow; safe on any thread.</summary>
    public void Read()
    {
        lock (reading)
            if (levels is null && !sent)
            {
                var unpacked = new MappedMemory(shape.Bytes);
                read!(unpacked.Bytes);
                levels = shape.IsPacked && !StaysPacked ? Unpack(unpacked) : unpacked;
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
        texture ??= new(device, Width, Height, true, shape.IsPacked ? SurfaceFormat.Dxt5 : SurfaceFormat.Color);
        var (width, height) = shape.SizeOf(sentLevel);
        var stripe = shape.StripeBytes(sentLevel);
        var rows = Math.Min(Step / stripe * shape.Stripe, height - sentRow);
        var size = (rows + shape.Stripe - 1) / shape.Stripe * stripe;
        levels!.Bytes.Slice(sentBytes, size).CopyTo(sending);

        // A small copy need not be made of whole blocks, and only goes as a whole.
        texture.SetData(sentLevel, rows == height ? null : new Rectangle(0, sentRow, width, rows), sending, 0, size);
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

    MappedMemory Unpack(MappedMemory packed)
    {
        using (packed)
        {
            var plain = shape with { IsPacked = false };
            var unpacked = new MappedMemory(plain.Bytes);
            Span<byte> from = packed.Bytes, to = unpacked.Bytes;
            for (var level = 0; level < shape.Levels; level++)
            {
                var (width, height) = shape.SizeOf(level);
                Blocks.Unpack(from, width, height, to);
                from = from[shape.BytesOf(level)..];
                to = to[plain.BytesOf(level)..];
            }

            shape = plain;
            return unpacked;
        }
    }
}
