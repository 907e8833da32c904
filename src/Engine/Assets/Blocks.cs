using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Engine.Assets;

/// <summary>
/// Pixels as graphics cards can read them without unpacking (BC3): sixteen bytes for each square of four by four, a
/// quarter of the room. Its colours lie on the line between two, and so does its alpha.
/// </summary>
public static class Blocks
{
    public const int Side = 4;
    public const int Size = 16;

    /// <summary>Blocks beside each other for so many pixels.</summary>
    public static int Count(int pixels) => (pixels + Side - 1) / Side;

    /// <summary>For the few cards that cannot, and for tools.</summary>
    public static void Unpack(ReadOnlySpan<byte> blocks, int width, int height, Span<byte> pixels)
    {
        var all = MemoryMarshal.Cast<byte, uint>(pixels);
        Span<uint> colors = stackalloc uint[4];
        Span<uint> alphas = stackalloc uint[8];
        for (var y = 0; y < height; y += Side)
            for (var x = 0; x < width; x += Side)
            {
                ReadColors(blocks[8..], colors);
                ReadAlphas(blocks, alphas);
                var colorCodes = BinaryPrimitives.ReadUInt32LittleEndian(blocks[12..]);
                var alphaCodes = BinaryPrimitives.ReadUInt64LittleEndian(blocks) >> 16;
                for (var row = y; row < Math.Min(y + Side, height); row++)
                {
                    var line = all.Slice(row * width + x, Math.Min(Side, width - x));
                    for (var i = 0; i < line.Length; i++)
                        line[i] = colors[(int)(colorCodes >> i * 2 & 3)] | alphas[(int)(alphaCodes >> i * 3 & 7)] << 24;
                    colorCodes >>= Side * 2;
                    alphaCodes >>= Side * 3;
                }

                blocks = blocks[Size..];
            }
    }

    /// <summary>An end of five, six and five bits, as red, green and blue of eight bits.</summary>
    public static (int Red, int Green, int Blue) Widen(int end) =>
        (Widen(end >> 11, 5), Widen(end >> 5 & 63, 6), Widen(end & 31, 5));

    public static int Widen(int value, int bits) => value << 8 - bits | value >> bits * 2 - 8;

    static void ReadColors(ReadOnlySpan<byte> ends, Span<uint> colors)
    {
        var from = Widen(BinaryPrimitives.ReadUInt16LittleEndian(ends));
        var to = Widen(BinaryPrimitives.ReadUInt16LittleEndian(ends[2..]));
        colors[0] = Mixed(3, 0);
        colors[1] = Mixed(0, 3);
        colors[2] = Mixed(2, 1);
        colors[3] = Mixed(1, 2);

        uint Mixed(int first, int second) => (uint)(
            (from.Red * first + to.Red * second + 1) / 3 | (from.Green * first + to.Green * second + 1) / 3 << 8 | (from.Blue * first + to.Blue * second + 1) / 3 << 16);
    }

    static void ReadAlphas(ReadOnlySpan<byte> ends, Span<uint> alphas)
    {
        uint from = ends[0], to = ends[1];
        var steps = from > to ? 7u : 5u;
        (alphas[0], alphas[1], alphas[6], alphas[7]) = (from, to, 0, 255);
        for (var i = 1u; i < steps; i++)
            alphas[(int)i + 1] = ((steps - i) * from + i * to) / steps;
    }
}
