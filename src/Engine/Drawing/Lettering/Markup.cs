/*
 * Turns tagged text into a flat list of letters, each with its own style, which TextLayout then
 * places in lines. Read walks the text once with a current style and a stack of open tags. TryOpen
 * judges an opening tag and works out the style inside it, with TryColor reading the colours, as
 * it also does for scenery tints. What does not parse as a tag stays in the list as ordinary
 * letters.
 */
using System.Globalization;
using System.Text;
using Microsoft.Xna.Framework;

namespace Engine.Drawing.Lettering;

/// <summary>Letter of a text with the look that the tags around it ask for. Index counts chars of the source.</summary>
readonly record struct Letter(int Code, int Index, LetterStyle Style);

readonly record struct LetterStyle(bool Bold, bool Italic, float? Size, Color? Color);

/// <summary>Reads the tags b, i, size=points and color=#rrggbb or #rrggbbaa. Anything else between angle brackets is text.</summary>
static class Markup
{
    public static void Read(string text, bool tags, List<Letter> letters)
    {
        letters.Clear();
        var style = default(LetterStyle);
        List<(string Tag, LetterStyle Before)>? open = null;
        for (var i = 0; i < text.Length;)
        {
            // The end counts from i and must exceed 1, so the tag has at least one char and tag[0]
            // can be read. A failed tag gives up only its first sign: in "<<b>" the first '<'
            // becomes a letter and the second opens bold.
            if (tags && text[i] == '<' && text.AsSpan(i).IndexOf('>') is > 1 and var end)
            {
                var tag = text.AsSpan(i + 1, end - 1);
                // Only the innermost open tag can be closed, by its name without the value; a
                // crossed or surplus closing tag is text.
                if (tag[0] == '/' && open is { Count: > 0 } && open[^1].Tag.AsSpan().SequenceEqual(tag[1..]))
                {
                    style = open[^1].Before;
                    open.RemoveAt(open.Count - 1);
                    i += end + 1;
                    continue;
                }

                if (TryOpen(tag, style, out var name, out var inside))
                {
                    (open ??= []).Add((name, style));
                    style = inside;
                    i += end + 1;
                    continue;
                }
            }

            if (text[i] == '\r')
            {
                // Before a line feed the carriage return is dropped, so the pair gives one break;
                // alone it becomes a break itself.
                if (i + 1 == text.Length || text[i + 1] != '\n')
                    letters.Add(new('\n', i, style));
                i++;
                continue;
            }

            // A surrogate pair becomes one letter and moves i by two. Half a pair yields U+FFFD
            // with length 1, so the loop still moves on.
            Rune.DecodeFromUtf16(text.AsSpan(i), out var rune, out var length);
            if (!IsInvisible(rune.Value))
                letters.Add(new(rune.Value, i, style));
            i += length;
        }
    }

    /// <summary>Signs that only say how others are to be joined, broken or coloured. Fonts have nothing but a box for them.</summary>
    public static bool IsInvisible(int code) =>
        code >= 0xad && (code is >= 0xfe00 and <= 0xfe0f || CharUnicodeInfo.GetUnicodeCategory(code) == UnicodeCategory.Format);

    static bool TryOpen(ReadOnlySpan<char> tag, LetterStyle style, out string name, out LetterStyle inside)
    {
        (name, inside) = ("", style);
        var equals = tag.IndexOf('=');
        var value = equals < 0 ? default : tag[(equals + 1)..].Trim('"');
        switch (equals < 0 ? tag : tag[..equals])
        {
            case "b" when equals < 0:
                (name, inside) = ("b", style with { Bold = true });
                return true;
            case "i" when equals < 0:
                (name, inside) = ("i", style with { Italic = true });
                return true;
            // A missing or unreadable number, NaN or a size out of range falls through to default,
            // and the tag is shown as text.
            case "size" when float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out var size) && size is > 0 and <= 200:
                (name, inside) = ("size", style with { Size = size });
                return true;
            case "color" when TryColor(value, out var color):
                (name, inside) = ("color", style with { Color = color });
                return true;
            default:
                return false;
        }
    }

    public static bool TryColor(ReadOnlySpan<char> text, out Color color)
    {
        color = default;
        if (text.Length is not (7 or 9) || text[0] != '#' || !uint.TryParse(text[1..], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value))
            return false;
        // Six digits get full alpha: #ff8000 becomes 0xff8000ff, split below into 255, 128, 0 and
        // 255.
        if (text.Length == 7)
            value = value << 8 | 0xff;
        color = new((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value);
        return true;
    }
}
