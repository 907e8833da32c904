using System.Runtime.InteropServices;

namespace Engine.Assets;

public static class Shrinking
{
    /// <summary>The same picture of half the size. A side of one pixel stays.</summary>
    public static byte[] Halve(ReadOnlySpan<byte> pixels, int width, int height)
    {
        int halfWidth = Math.Max(width / 2, 1), halfHeight = Math.Max(height / 2, 1);
        var result = new byte[halfWidth * halfHeight * 4];
        var from = MemoryMarshal.Cast<byte, uint>(pixels);
        var to = MemoryMarshal.Cast<byte, uint>(result.AsSpan());
        int right = width > 1 ? 1 : 0, down = height > 1 ? width : 0;
        for (var y = 0; y < halfHeight; y++)
            for (var x = 0; x < halfWidth; x++)
            {
                var at = y * 2 * down + x * 2 * right;
                to[y * halfWidth + x] = Average(from[at], from[at + right], from[at + down], from[at + right + down]);
            }

        return result;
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
