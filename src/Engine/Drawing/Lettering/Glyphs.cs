using Microsoft.Xna.Framework;

namespace Engine.Drawing.Lettering;

/// <summary>Letters painted at the exact size in which they appear, packed in rows on a few pictures.</summary>
sealed class Glyphs
{
    const int PageSize = 1024;
    const int UsualPages = 6;

    /// <summary>Letters start on quarters of a pixel; finer steps are not visible.</summary>
    public const int Steps = 4;

    // Room for those of a long evening, so that no number above a fighter has to wait until it grows.
    readonly Dictionary<Key, Glyph> known = new(4096);
    readonly List<Picture> pages = [];
    byte[] shape = [];
    byte[] edge = [];
    int x, y, rowHeight, current;
    int mostPages = UsualPages;
    bool settled;

    /// <summary>Counts the new starts; letters of an earlier one are no longer there.</summary>
    public int Start { get; private set; }

    public readonly record struct Key(Font Font, int Index, float Size, int Step, float Edge, float Drop);

    /// <summary>Where a letter lies on its page and, in pixels from its place on the baseline with y up, in the text.</summary>
    public readonly record struct Glyph(Picture? Page, Vector2 UvMin, Vector2 UvMax, Vector2 Min, Vector2 Max);

    public Glyph Get(in Key key)
    {
        if (!known.TryGetValue(key, out var glyph))
            known[key] = glyph = Paint(key);
        return glyph;
    }

    /// <summary>Asked between frames: whether letters that were shown once fill too many pages.</summary>
    public bool IsFull()
    {
        if (current < mostPages)
        {
            settled = true;
            return false;
        }

        // Full again right after a new start: what is visible at once needs as much.
        if (!settled)
            mostPages = current + 2;
        settled = false;
        return true;
    }

    public void Clear()
    {
        Start++;
        known.Clear();
        foreach (var page in pages)
            page.Clear();
        (x, y, rowHeight, current) = (0, 0, 0, 0);
    }

    Glyph Paint(in Key key)
    {
        var shift = key.Step / (float)Steps;
        var (left, top, right, bottom) = key.Font.Box(key.Index, key.Size, shift);
        if (right <= left || bottom <= top)
            return new(null, default, default, default, default);

        int margin = key.Edge > 0 ? (int)MathF.Ceiling(key.Edge) + 1 : 0, below = (int)MathF.Ceiling(key.Drop);
        int width = right - left + margin * 2, height = bottom - top + margin * 2 + below;
        var size = width * height;
        if (shape.Length < size)
            (shape, edge) = (new byte[size * 2], new byte[size * 2]);
        Array.Clear(shape, 0, size);
        key.Font.Paint(key.Index, key.Size, shift, shape.AsSpan(margin * width + margin), right - left, bottom - top, width);
        var result = shape;
        if (key.Edge > 0)
        {
            Array.Clear(edge, 0, size);
            Widen(width, height, key.Edge);
            if (key.Drop > 0)
                Lengthen(width, height, key.Drop);
            result = edge;
        }

        var (page, area) = Place(width, height);
        page.Write(area.X, area.Y, width, height, result);
        return new(page, new Vector2(area.X, area.Y) / PageSize, new Vector2(area.Right, area.Bottom) / PageSize,
            new(left - margin, -(bottom + margin + below)), new(right + margin, -(top - margin)));
    }

    // Puts a soft disc on every pixel of the outline, which gives round joins.
    void Widen(int width, int height, float radius)
    {
        for (var row = 0; row < height; row++)
            for (var column = 0; column < width; column++)
            {
                var at = row * width + column;
                if (shape[at] == 0)
                    continue;
                if (shape[at] == 255 && row > 0 && column > 0 && row < height - 1 && column < width - 1 &&
                    shape[at - 1] == 255 && shape[at + 1] == 255 && shape[at - width] == 255 && shape[at + width] == 255)
                {
                    edge[at] = 255;
                    continue;
                }

                var covered = radius + shape[at] / 255f;
                var reach = (int)covered;
                for (var y = Math.Max(row - reach, 0); y <= Math.Min(row + reach, height - 1); y++)
                    AddToDisc(edge.AsSpan(y * width, width), column, covered, (y - row) * (y - row));
            }
    }

    /// <summary>One line of a disc: whole in the middle, and soft only at its rim.</summary>
    /// <param name="away">Square of the way from the disc's middle to this line.</param>
    static void AddToDisc(Span<byte> line, int middle, float covered, float away)
    {
        var inner = covered - 1;
        var whole = inner > 0 && inner * inner >= away ? (int)MathF.Sqrt(inner * inner - away) : -1;
        if (whole >= 0)
            line[Math.Max(middle - whole, 0)..Math.Min(middle + whole + 1, line.Length)].Fill(255);
        for (var x = whole + 1; covered - MathF.Sqrt(x * x + away) is > 0 and var share; x++)
        {
            var shade = (byte)(Math.Min(share, 1) * 255);
            if (middle >= x)
                line[middle - x] = Math.Max(line[middle - x], shade);
            if (middle + x < line.Length)
                line[middle + x] = Math.Max(line[middle + x], shade);
        }
    }

    // Joins the edge with its own copy a little lower; from the bottom up, so that the source is still untouched.
    void Lengthen(int width, int height, float drop)
    {
        var whole = (int)drop;
        var part = drop - whole;
        for (var row = height - 1; row >= 0; row--)
            for (var column = 0; column < width; column++)
            {
                var near = row >= whole ? edge[(row - whole) * width + column] : 0;
                var far = row > whole ? edge[(row - whole - 1) * width + column] : 0;
                ref var target = ref edge[row * width + column];
                target = Math.Max(target, (byte)(near + (far - near) * part));
            }
    }

    (Picture Page, Rectangle Area) Place(int width, int height)
    {
        if (width + 1 > PageSize || height + 1 > PageSize)
            throw new InvalidOperationException($"A letter of {width} x {height} pixels is larger than a page");
        if (x + width + 1 > PageSize)
            (x, y, rowHeight) = (0, y + rowHeight, 0);
        if (y + height + 1 > PageSize)
        {
            (x, y, rowHeight) = (0, 0, 0);
            current++;
        }

        if (current == pages.Count)
            pages.Add(new(PageSize, PageSize));
        var area = new Rectangle(x, y, width, height);
        x += width + 1;
        rowHeight = Math.Max(rowHeight, height + 1);
        return (pages[current], area);
    }
}
