using System.Runtime.InteropServices;
using static StbTrueTypeSharp.StbTrueType;

namespace Engine.Drawing.Lettering;

/// <summary>One weight of a typeface. All measures are shares of the font size.</summary>
public sealed unsafe class Font
{
    readonly MappedMemory data;
    readonly stbtt_fontinfo info = new();
    readonly Dictionary<int, (int Glyph, float Advance)> letters = [];
    readonly Dictionary<(int, int), float> kerning = [];
    readonly float unit;

    public Font(string name, Stream file)
    {
        data = Hold(file);
        if (stbtt_InitFont(info, data.Start, 0) == 0)
            throw new InvalidDataException($"{name} is not a font file");
        unit = stbtt_ScaleForMappingEmToPixels(info, 1);
        int x0, y0, x1, y1;
        stbtt_GetGlyphBox(info, stbtt_FindGlyphIndex(info, 'H'), &x0, &y0, &x1, &y1);
        CapHeight = y1 * unit;
    }

    /// <summary>Draws letters that are missing here, at its own share of the size.</summary>
    public Font? Fallback { get; init; }
    public float FallbackScale { get; init; } = 1;

    /// <summary>For bold parts of a text; without one letters are thickened.</summary>
    public Font? Bold { get; init; }

    internal float CapHeight { get; }

    internal (int Glyph, float Advance) Find(int letter)
    {
        if (!letters.TryGetValue(letter, out var found))
        {
            var glyph = stbtt_FindGlyphIndex(info, letter);
            int advance, bearing;
            stbtt_GetGlyphHMetrics(info, glyph, &advance, &bearing);
            letters[letter] = found = (glyph, advance * unit);
        }

        return found;
    }

    internal float Kern(int left, int right)
    {
        if (!kerning.TryGetValue((left, right), out var found))
            kerning[(left, right)] = found = stbtt_GetGlyphKernAdvance(info, left, right) * unit;
        return found;
    }

    /// <summary>Pixel box around the baseline's start, y down; empty for blanks.</summary>
    internal (int Left, int Top, int Right, int Bottom) Box(int glyph, float size, float shift)
    {
        int left, top, right, bottom;
        stbtt_GetGlyphBitmapBoxSubpixel(info, glyph, unit * size, unit * size, shift, 0, &left, &top, &right, &bottom);
        return (left, top, right, bottom);
    }

    internal void Paint(int glyph, float size, float shift, Span<byte> coverage, int width, int height, int stride)
    {
        fixed (byte* target = &MemoryMarshal.GetReference(coverage))
            stbtt_MakeGlyphBitmapSubpixel(info, target, width, height, stride, unit * size, unit * size, shift, 0, glyph);
    }

    // Of a font with thousands of letters a few hundred are used. Windows would let no update replace a file that is in use.
    static MappedMemory Hold(Stream file)
    {
        if (file.Length == 0)
            throw new InvalidDataException("it is empty");
        if (file is FileStream onDisk && !OperatingSystem.IsWindows())
            return new(onDisk);
        var copy = new MappedMemory((int)file.Length);
        file.ReadExactly(copy.Bytes);
        return copy;
    }
}
