/*
 * Breaks styled letters into lines and gives each a font, glyph and position. Arrange fills two
 * lists: placed holds the letters in reading order, and each line is an unbroken range of it, one
 * following the other. Letters go down greedily; when one does not fit, EndLine closes the line at
 * the last permitted break and the rest moves down. EndParagraph may first pull a character over
 * to a lonely last one, and Shorten cuts what is too tall or too wide. Each call to Arrange clears
 * and refills the same lists.
 */
namespace Engine.Drawing.Lettering;

/// <summary>
/// Places letters in lines, in canvas units from the upper left corner, x to the right and y down.
/// Independent of the device, so that a text breaks alike in every window.
/// </summary>
sealed class TextLayout
{
    /// <summary>Letters where they stand; blanks and line breaks included, so that a caret can stand beside them.</summary>
    public struct Placed
    {
        public Letter Letter;
        public Font Font;
        /// <summary>
        /// Zero for a line break, or where no font in the fallback chain has the letter.
        /// </summary>
        public int Glyph;
        /// <summary>
        /// After size tag and fallback scale, so it can differ from the size that sets the line's
        /// height.
        /// </summary>
        public float Size;
        public float X;
        public float Advance;
        public int Line;
    }

    public struct Line
    {
        public int First;
        /// <summary>
        /// Includes trailing blanks and the line break, which Width leaves out.
        /// </summary>
        public int Count;
        public float Width;
        public float Height;
        public float Top;

        /// <summary>Letters' feet, from the top of the text.</summary>
        public float Baseline;
    }

    /// <summary>
    /// Consulted for breaks beside an ideograph, and by IsLonely; after a blank or hyphen a line
    /// may start with any of these.
    /// </summary>
    const string NeverFirst = "!%),.:;?]}¢°·’”…‰′″℃、。々〉》」』】〕！％），．：；？］｝～";
    const string NeverLast = "$([{£¥‘“〈《「『【〔（［｛￥";

    readonly List<Placed> placed = [];
    readonly List<Line> lines = [];

    public IReadOnlyList<Placed> Letters => placed;
    public IReadOnlyList<Line> Lines => lines;
    public float Width { get; private set; }
    public float Height { get; private set; }

    /// <param name="room">Widest line; longer ones are broken.</param>
    /// <param name="mostHeight">What lies below is cut off and the last line ends in an ellipsis.</param>
    public void Arrange(List<Letter> letters, Font font, float size, float spacing, float blank, float room, float mostHeight = float.PositiveInfinity)
    {
        placed.Clear();
        lines.Clear();
        float x = 0, top = 0;
        // first and lastBreak are indices into placed, paragraph is one into lines. A lastBreak
        // not beyond first belongs to an earlier line and no longer counts.
        int first = 0, lastBreak = -1, paragraph = 0;
        for (var i = 0; i < letters.Count; i++)
        {
            var next = Place(letters[i], font, size, blank);
            if (placed.Count > first && placed[^1].Font == next.Font && placed[^1].Size == next.Size)
                x += next.Font.Kern(placed[^1].Glyph, next.Glyph) * next.Size;
            if (placed.Count > first && CanBreak(placed[^1].Letter.Code, next.Letter.Code))
                lastBreak = placed.Count;

            // Blanks and line breaks may hang over the edge. A line needs one letter before it can
            // break, so a letter wider than the room still gets its place.
            if (x + next.Advance > room + 0.01f && placed.Count > first && next.Letter.Code is not (' ' or '\n'))
            {
                // Without a permitted break the word is split here. With letters 10 wide and room
                // 50, "ab cdef" overflows at e: the break is at index 3, c and d move from 30 and
                // 40 to 0 and 10, and e follows at 20.
                var start = lastBreak > first ? lastBreak : placed.Count;
                EndLine(first, start, size, spacing, ref top);
                var offset = start < placed.Count ? placed[start].X : x;
                for (var k = start; k < placed.Count; k++)
                    placed[k] = placed[k] with { X = placed[k].X - offset };
                (x, first) = (x - offset, start);
            }

            next.X = x;
            x += next.Advance;
            placed.Add(next);
            if (next.Letter.Code == '\n')
            {
                EndParagraph(paragraph, first, size, spacing, room, ref top);
                (x, first, paragraph) = (0, placed.Count, lines.Count);
            }
        }

        // Runs even for empty text or after a final line break, so there is at least one line and
        // lines[^1] below exists.
        EndParagraph(paragraph, first, size, spacing, room, ref top);
        if (lines.Count > 1 && top > mostHeight + 0.01f || float.IsFinite(mostHeight) && lines[^1].Width > room + 0.01f)
            Shorten(font, size, room, mostHeight);
        Height = lines[^1].Top + lines[^1].Height;
        Width = 0;
        foreach (var line in lines)
            Width = Math.Max(Width, line.Width);
    }

    static Placed Place(Letter letter, Font font, float size, float blank)
    {
        size = letter.Style.Size ?? size;
        // Bold is chosen before the search, so the fallback chain is that of the bold font.
        if (letter.Style.Bold && font.Bold is { } bold)
            font = bold;
        if (letter.Code == '\n')
            return new() { Letter = letter, Font = font, Size = size };
        var (glyph, advance) = font.Find(letter.Code);
        while (glyph == 0 && font.Fallback is { } other)
        {
            // Scales multiply along the chain: two steps of 0.9 turn size 20 into 16.2.
            size *= font.FallbackScale;
            font = other;
            (glyph, advance) = font.Find(letter.Code);
        }

        return new() { Letter = letter, Font = font, Glyph = glyph, Size = size, Advance = advance * size * (letter.Code == ' ' ? blank : 1) };
    }

    /// <summary>Ends the last line of a paragraph. A single character does not stand there alone: the one before it comes along.</summary>
    /// <param name="paragraph">Its first line.</param>
    void EndParagraph(int paragraph, int first, float size, float spacing, float room, ref float top)
    {
        // Only a paragraph that has already wrapped has a line to borrow from.
        if (lines.Count > paragraph && IsLonely(first))
        {
            var before = lines[^1];
            var start = first - 1;
            // Steps back to a permitted break, so that a whole word or a sign with its punctuation
            // comes along.
            while (start > before.First && !CanBreak(placed[start - 1].Letter.Code, placed[start].Letter.Code))
                start--;
            var (offset, width) = (placed[start].X, placed[first - 1].X + placed[first - 1].Advance - placed[start].X);
            // The line before must keep something and the joined line must fit. Five characters 10
            // wide in room 40 turn from 4 and 1 into 3 and 2.
            if (start > before.First && width + placed[^1].X + placed[^1].Advance <= room)
            {
                for (var k = start; k < placed.Count; k++)
                    placed[k] = placed[k] with { X = k < first ? placed[k].X - offset : placed[k].X + width };
                // The line before is taken back and ended anew at its old top, which also renews
                // its width, height and the letters' line numbers.
                lines.RemoveAt(lines.Count - 1);
                top = before.Top;
                EndLine(before.First, start, size, spacing, ref top);
                first = start;
            }
        }

        EndLine(first, placed.Count, size, spacing, ref top);
    }

    /// <summary>Words may be short; a Chinese character alone, perhaps with a full stop, looks forgotten.</summary>
    bool IsLonely(int first)
    {
        if (first == placed.Count || !IsIdeograph(placed[first].Letter.Code))
            return false;
        for (var i = first + 1; i < placed.Count; i++)
            if (placed[i].Letter.Code is not (' ' or '\n') && !NeverFirst.Contains((char)placed[i].Letter.Code))
                return false;
        return true;
    }

    void EndLine(int first, int end, float size, float spacing, ref float top)
    {
        var line = new Line { First = first, Count = end - first, Top = top };
        // An empty line takes the default size; otherwise only its letters count, so a line of
        // small text is lower.
        float largest = first == end ? size : 0, caps = 0;
        for (var i = first; i < end; i++)
        {
            var letter = placed[i];
            letter.Line = lines.Count;
            placed[i] = letter;
            // Takes the size asked for, not the one scaled for a fallback font, so a foreign
            // letter does not change the line's height.
            largest = Math.Max(largest, letter.Letter.Style.Size ?? size);
            caps = Math.Max(caps, letter.Font.CapHeight * letter.Size);
            if (letter.Letter.Code is not (' ' or '\n'))
                line.Width = letter.X + letter.Advance;
        }

        // With size 20, spacing 1.5 and capitals 14 high, the line is 30 high and its baseline at
        // (30 + 14) / 2 = 22, leaving 8 above and below the capitals.
        line.Height = largest * spacing;

        // Capitals stand in the middle of the line, which looks centred on buttons and plates.
        line.Baseline = top + (line.Height + (caps > 0 ? caps : largest * 0.72f)) / 2;
        top += line.Height;
        lines.Add(line);
    }

    void Shorten(Font font, float size, float room, float mostHeight)
    {
        // The first line stays even if it alone is too tall.
        while (lines.Count > 1 && lines[^1].Top + lines[^1].Height > mostHeight + 0.01f)
            lines.RemoveAt(lines.Count - 1);
        var line = lines[^1];
        placed.RemoveRange(line.First + line.Count, placed.Count - line.First - line.Count);
        var last = line.Count > 0 ? placed[^1].Letter : new(' ', 0, default);

        // The typeface's own ellipsis stands at half height, as Chinese wants it.
        var chinese = IsIdeograph(last.Code);
        // The dots inherit style and source index from the last letter kept before trimming.
        var dot = Place(last with { Code = chinese ? '…' : '.' }, font, size, 1);
        var count = chinese ? 1 : 3;
        // With room 100 and three dots of 4, a letter ending at 95 goes, one ending at 85 stays,
        // and the line ends at 97. If nothing is left, the dots start at 0.
        while (placed.Count > line.First && (placed[^1].X + placed[^1].Advance + dot.Advance * count > room || placed[^1].Letter.Code is ' ' or '\n' or '.' or ',' or '。' or '，'))
            placed.RemoveAt(placed.Count - 1);
        dot.X = placed.Count > line.First ? placed[^1].X + placed[^1].Advance : 0;
        dot.Line = lines.Count - 1;
        for (; count > 0; count--)
        {
            placed.Add(dot);
            dot.X += dot.Advance;
        }

        lines[^1] = line with { Count = placed.Count - line.First, Width = dot.X };
    }

    static bool CanBreak(int before, int after)
    {
        // Blanks stay at the end of the line before, so in a run of them the break comes after the
        // last.
        if (after is ' ' or '\n')
            return false;
        if (before is ' ' or '-')
            return true;
        return (IsIdeograph(before) || IsIdeograph(after)) && !NeverFirst.Contains((char)after) && !NeverLast.Contains((char)before);
    }

    /// <summary>
    /// Wider than its name: kana, Hangul and full-width signs count too, so lines may break between
    /// them.
    /// </summary>
    static bool IsIdeograph(int letter) => letter is >= 0x2e80 and <= 0xffef or >= 0x20000;
}
