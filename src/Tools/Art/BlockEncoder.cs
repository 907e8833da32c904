using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Assets;

namespace Tools.Art;

/// <summary>Packs pixels into <see cref="Blocks"/>, choosing the ends of each line so that as little as possible changes.</summary>
public static class BlockEncoder
{
    const int Pixels = Blocks.Side * Blocks.Side;
    const int Rounds = 3;

    /// <summary>Colours that lie closer together are part of something soft.</summary>
    const float Slope = 32;

    /// <summary>A sum of squares that nobody sees.</summary>
    const float Unseen = Pixels * 3;

    // How the four colours between two ends are written, in the order in which they lie there.
    static readonly uint[] Codes = [0, 2, 3, 1];

    // Where red, green and blue lie in an end, and their largest values.
    static readonly (int Shift, int Most)[] Channels = [(11, 31), (5, 63), (0, 31)];

    // The two ends whose first mixed colour comes closest to a value, by the bits that an end has.
    static readonly (byte From, byte To)[] Closest5 = ClosestEnds(5), Closest6 = ClosestEnds(6);

    /// <param name="pixels">Premultiplied RGBA rows.</param>
    public static byte[] Encode(ReadOnlyMemory<byte> pixels, int width, int height)
    {
        int columns = Blocks.Count(width), rows = Blocks.Count(height);
        var blocks = new byte[columns * rows * Blocks.Size];
        Parallel.For(0, rows, row =>
        {
            var all = MemoryMarshal.Cast<byte, uint>(pixels.Span);
            Span<uint> square = stackalloc uint[Pixels], last = stackalloc uint[Pixels];
            for (var column = 0; column < columns; column++)
            {
                for (var i = 0; i < Pixels; i++)
                {
                    int x = column * Blocks.Side + i % Blocks.Side, y = row * Blocks.Side + i / Blocks.Side;
                    square[i] = all[Math.Min(y, height - 1) * width + Math.Min(x, width - 1)];
                }

                // Skies change from row to row and hardly within one.
                var block = blocks.AsSpan((row * columns + column) * Blocks.Size, Blocks.Size);
                var isRepeated = column > 0 && square.SequenceEqual(last);
                square.CopyTo(last);
                if (isRepeated)
                    blocks.AsSpan((row * columns + column - 1) * Blocks.Size, Blocks.Size).CopyTo(block);
                else if (!square.ContainsAnyExcept(square[0]))
                    EncodeFlat(square[0], block);
                else
                {
                    EncodeColors(square, block[8..]);
                    EncodeAlpha(Weighed(square, block), block);
                }
            }
        });
        return blocks;
    }

    static void EncodeFlat(uint pixel, Span<byte> block)
    {
        block[0] = block[1] = (byte)(pixel >> 24);
        var (first, second) = EndsAround((byte)pixel, (byte)(pixel >> 8), (byte)(pixel >> 16));
        WriteColors(first, second, 0xaaaaaaaa, block[8..]);
    }

    static (ushort First, ushort Second) EndsAround(byte red, byte green, byte blue)
    {
        var (r, g, b) = (Closest5[red], Closest6[green], Closest5[blue]);
        return ((ushort)(r.From << 11 | g.From << 5 | b.From), (ushort)(r.To << 11 | g.To << 5 | b.To));
    }

    /// <summary>
    /// Colours have fewer steps than alpha. Where they became brighter or darker at a soft edge, alpha has to follow, or
    /// white edges would fray before a bright background.
    /// </summary>
    static ReadOnlySpan<uint> Weighed(Span<uint> square, ReadOnlySpan<byte> block)
    {
        Span<byte> colors = stackalloc byte[Pixels * 4];
        Blocks.Unpack(block, Blocks.Side, Blocks.Side, colors);
        for (var i = 0; i < Pixels; i++)
            if (square[i] >> 24 is > 0 and < 255 and var alpha)
            {
                var brighter = colors[i * 4] - (byte)square[i] + colors[i * 4 + 1] - (byte)(square[i] >> 8) + colors[i * 4 + 2] - (byte)(square[i] >> 16);
                square[i] = square[i] & 0xffffff | (uint)Math.Clamp((int)alpha + brighter / 3, 1, 254) << 24;
            }

        return square;
    }

    static void EncodeAlpha(ReadOnlySpan<uint> square, Span<byte> block)
    {
        // Either eight steps between the ends, or six with nothing and everything beside them.
        int least = 255, most = 0, leastInside = 255, mostInside = 0;
        foreach (var pixel in square)
        {
            var alpha = (int)(pixel >> 24);
            (least, most) = (Math.Min(least, alpha), Math.Max(most, alpha));
            if (alpha is > 0 and < 255)
                (leastInside, mostInside) = (Math.Min(leastInside, alpha), Math.Max(mostInside, alpha));
        }

        if (leastInside > mostInside)
            (leastInside, mostInside) = (0, 255);
        Span<byte> other = stackalloc byte[8];
        var error = WriteAlpha(square, most, least, block);
        if (error > 0 && (least == 0 || most == 255) && WriteAlpha(square, leastInside, mostInside, other) < error)
            other.CopyTo(block);
    }

    static int WriteAlpha(ReadOnlySpan<uint> square, int first, int second, Span<byte> block)
    {
        Span<int> steps = [first, second, 0, 0, 0, 0, 0, 255];
        var between = first > second ? 7 : 5;
        for (var i = 1; i < between; i++)
            steps[i + 1] = ((between - i) * first + i * second + between / 2) / between;

        var (codes, sum) = (0ul, 0);
        for (var i = 0; i < Pixels; i++)
        {
            var (best, code) = (int.MaxValue, 0);
            for (var k = 0; k < steps.Length; k++)
            {
                var distance = (int)(square[i] >> 24) - steps[k];
                if (distance * distance < best)
                    (best, code) = (distance * distance, k);
            }

            codes |= (ulong)code << i * 3;
            sum += best;
        }

        BinaryPrimitives.WriteUInt64LittleEndian(block, codes << 16 | (uint)(second << 8 | first));
        return sum;
    }

    static void EncodeColors(ReadOnlySpan<uint> square, Span<byte> block)
    {
        Span<Vector3> colors = stackalloc Vector3[Pixels];
        var middle = Vector3.Zero;
        for (var i = 0; i < Pixels; i++)
            middle += colors[i] = new((byte)square[i], (byte)(square[i] >> 8), (byte)(square[i] >> 16));
        middle /= Pixels;

        var best = float.MaxValue;
        var ends = Farthest(colors, middle, AxisOf(colors, middle));
        Improve(colors, ends, ref best, block);
        if (Vector3.DistanceSquared(ends.From, ends.To) < Slope * Slope)
        {
            var (first, second) = EndsAround((byte)MathF.Round(middle.X), (byte)MathF.Round(middle.Y), (byte)MathF.Round(middle.Z));
            Fit(colors, first, second, ref best, block);
            Vary(colors, ref best, block);
        }
        else
        {
            // Where three colours meet, the line between the two that lie farthest apart may be the better one.
            var end = Farthest(colors, colors[0]);
            Improve(colors, (end, Farthest(colors, end)), ref best, block);
        }
    }

    /// <summary>Soft slopes would show steps unless the ends suit what lies between them, so the ends next to them are tried as well.</summary>
    static void Vary(ReadOnlySpan<Vector3> colors, ref float best, Span<byte> block)
    {
        for (var before = float.MaxValue; best < before && best > Unseen;)
        {
            before = best;
            foreach (var (shift, most) in Channels)
                for (var move = 0; move < 9; move++)
                {
                    int first = BinaryPrimitives.ReadUInt16LittleEndian(block), second = BinaryPrimitives.ReadUInt16LittleEndian(block[2..]);
                    int from = (first >> shift & most) + move / 3 - 1, to = (second >> shift & most) + move % 3 - 1;
                    if (from >= 0 && to >= 0 && from <= most && to <= most)
                        Fit(colors, (ushort)(first & ~(most << shift) | from << shift), (ushort)(second & ~(most << shift) | to << shift), ref best, block);
                }
        }
    }

    static Vector3 AxisOf(ReadOnlySpan<Vector3> colors, Vector3 middle)
    {
        Vector3 x = default, y = default, z = default;
        foreach (var color in colors)
        {
            var offset = color - middle;
            (x, y, z) = (x + offset * offset.X, y + offset * offset.Y, z + offset * offset.Z);
        }

        var axis = x.X >= y.Y && x.X >= z.Z ? x : y.Y >= z.Z ? y : z;
        for (var i = 0; i < 6 && axis != Vector3.Zero; i++)
        {
            axis = Vector3.Normalize(axis);
            axis = new(Vector3.Dot(x, axis), Vector3.Dot(y, axis), Vector3.Dot(z, axis));
        }

        return axis == Vector3.Zero ? Vector3.One : Vector3.Normalize(axis);
    }

    static (Vector3 From, Vector3 To) Farthest(ReadOnlySpan<Vector3> colors, Vector3 middle, Vector3 axis)
    {
        var (least, most) = (float.MaxValue, float.MinValue);
        foreach (var color in colors)
        {
            var way = Vector3.Dot(color - middle, axis);
            (least, most) = (Math.Min(least, way), Math.Max(most, way));
        }

        return (middle + axis * least, middle + axis * most);
    }

    static Vector3 Farthest(ReadOnlySpan<Vector3> colors, Vector3 from)
    {
        var end = from;
        foreach (var color in colors)
            if (Vector3.DistanceSquared(color, from) > Vector3.DistanceSquared(end, from))
                end = color;
        return end;
    }

    /// <summary>Moves the ends to where the pixels want them, as long as that helps.</summary>
    static void Improve(ReadOnlySpan<Vector3> colors, (Vector3 From, Vector3 To) ends, ref float best, Span<byte> block)
    {
        for (var round = 0; round < Rounds; round++)
            if (Fit(colors, Pack(ends.From), Pack(ends.To), ref best, block) is { } better)
                ends = better;
            else
                return;
    }

    /// <summary>Gives each pixel the closest of the four colours. Writes the block if that is the best so far, and returns the ends that would suit these choices.</summary>
    static (Vector3 From, Vector3 To)? Fit(ReadOnlySpan<Vector3> colors, ushort first, ushort second, ref float best, Span<byte> block)
    {
        Vector3 from = Unpack(first), to = Unpack(second), way = to - from;
        var scale = first == second ? 0 : 3 / way.LengthSquared();

        uint codes = 0;
        float sum = 0, fromFrom = 0, fromTo = 0, toTo = 0;
        Vector3 fromColor = default, toColor = default;
        for (var i = 0; i < Pixels; i++)
        {
            var step = (int)Math.Clamp(Vector3.Dot(colors[i] - from, way) * scale + 0.5f, 0, 3);
            var share = step / 3f;
            codes |= Codes[step] << i * 2;
            sum += Vector3.DistanceSquared(from + way * share, colors[i]);
            fromFrom += (1 - share) * (1 - share);
            fromTo += (1 - share) * share;
            toTo += share * share;
            fromColor += colors[i] * (1 - share);
            toColor += colors[i] * share;
        }

        if (sum >= best)
            return null;
        best = sum;
        WriteColors(first, second, codes, block);
        var determinant = fromFrom * toTo - fromTo * fromTo;
        return determinant < 0.01f ? null : ((fromColor * toTo - toColor * fromTo) / determinant, (toColor * fromFrom - fromColor * fromTo) / determinant);
    }

    /// <summary>The larger end goes first; the other way round, some cards leave out one of the four colours.</summary>
    static void WriteColors(ushort first, ushort second, uint codes, Span<byte> block)
    {
        if (first < second)
            (first, second, codes) = (second, first, codes ^ 0x55555555);
        BinaryPrimitives.WriteUInt16LittleEndian(block, first);
        BinaryPrimitives.WriteUInt16LittleEndian(block[2..], second);
        BinaryPrimitives.WriteUInt32LittleEndian(block[4..], first == second ? 0 : codes);
    }

    static ushort Pack(Vector3 color)
    {
        color = Vector3.Clamp(color, Vector3.Zero, new(255)) / 255;
        return (ushort)((int)(color.X * 31 + 0.5f) << 11 | (int)(color.Y * 63 + 0.5f) << 5 | (int)(color.Z * 31 + 0.5f));
    }

    static Vector3 Unpack(ushort end)
    {
        var (red, green, blue) = Blocks.Widen(end);
        return new(red, green, blue);
    }

    static (byte, byte)[] ClosestEnds(int bits)
    {
        var pairs = from first in Enumerable.Range(0, 1 << bits) from second in Enumerable.Range(first - 3, 7) where second >= 0 && second < 1 << bits select (first, second);
        var mixed = pairs.Select(pair => (Ends: ((byte)pair.first, (byte)pair.second), Value: (2 * Blocks.Widen(pair.first, bits) + Blocks.Widen(pair.second, bits)) / 3f)).ToList();
        return [.. Enumerable.Range(0, 256).Select(value => mixed.MinBy(pair => Math.Abs(pair.Value - value)).Ends)];
    }
}
