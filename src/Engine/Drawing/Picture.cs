using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Engine.Drawing;

/// <summary>Pixels that reach the graphics card when they are first drawn; without a window they never do.</summary>
public sealed class Picture : IDisposable
{
    readonly bool changing;
    byte[]? pixels;
    byte[][]? levels;
    Texture2D? texture;
    Rectangle changed;

    /// <summary>Premultiplied RGBA rows from the top. Safe on any thread: smaller copies for shrunk drawing are made here.</summary>
    public Picture(int width, int height, byte[] pixels, bool shrinks = true)
    {
        if (pixels.Length != width * height * 4)
            throw new ArgumentException($"{width} x {height} pixels need {width * height * 4} bytes, not {pixels.Length}");
        (Width, Height, this.pixels) = (width, height, pixels);
        levels = shrinks ? Shrink(width, height, pixels) : [];
    }

    /// <summary>A picture to paint on bit by bit with <see cref="Write"/>.</summary>
    internal Picture(int width, int height)
    {
        (Width, Height, pixels, levels, changing) = (width, height, new byte[width * height * 4], [], true);
    }

    public static Picture White { get; } = new(4, 4, [.. Enumerable.Repeat((byte)255, 64)], shrinks: false);

    public int Width { get; }
    public int Height { get; }

    internal void Write(int x, int y, int width, int height, ReadOnlySpan<byte> coverage)
    {
        for (var row = 0; row < height; row++)
        {
            var target = pixels.AsSpan(((y + row) * Width + x) * 4, width * 4);
            for (var column = 0; column < width; column++)
                target.Slice(column * 4, 4).Fill(coverage[row * width + column]);
        }

        var area = new Rectangle(x, y, width, height);
        changed = changed.IsEmpty ? area : Rectangle.Union(changed, area);
    }

    internal void Clear()
    {
        Array.Clear(pixels!);
        changed = new(0, 0, Width, Height);
    }

    internal Texture2D Upload(GraphicsDevice device)
    {
        if (texture is null)
        {
            texture = new(device, Width, Height, levels!.Length > 0, SurfaceFormat.Color);
            texture.SetData(0, null, pixels, 0, pixels!.Length);
            for (var i = 0; i < levels.Length; i++)
                texture.SetData(i + 1, null, levels[i], 0, levels[i].Length);
            changed = default;
            if (!changing)
                pixels = null;
            levels = null;
        }
        else if (!changed.IsEmpty)
        {
            // Whole rows, so that the block can be sent without copying it first.
            texture.SetData(0, new Rectangle(0, changed.Y, Width, changed.Height), pixels, changed.Y * Width * 4, changed.Height * Width * 4);
            changed = default;
        }

        return texture;
    }

    public void Dispose()
    {
        texture?.Dispose();
        texture = null;
        pixels ??= new byte[Width * Height * 4];
        levels ??= [];
    }

    static byte[][] Shrink(int width, int height, byte[] source)
    {
        var levels = new List<byte[]>();
        while (width > 1 || height > 1)
        {
            int nextWidth = Math.Max(width / 2, 1), nextHeight = Math.Max(height / 2, 1);
            var next = new byte[nextWidth * nextHeight * 4];
            int right = width > 1 ? 4 : 0, down = height > 1 ? width * 4 : 0;
            for (var y = 0; y < nextHeight; y++)
                for (var x = 0; x < nextWidth; x++)
                {
                    var from = (y * 2 * (height > 1 ? 1 : 0) * width + x * 2 * (width > 1 ? 1 : 0)) * 4;
                    var to = (y * nextWidth + x) * 4;
                    for (var c = 0; c < 4; c++, from++)
                        next[to + c] = (byte)((source[from] + source[from + right] + source[from + down] + source[from + right + down] + 2) / 4);
                }

            levels.Add(next);
            (source, width, height) = (next, nextWidth, nextHeight);
        }

        return [.. levels];
    }
}
