/*
 * Turns cell values into text and text into the bytes of table files. Write splits a list and
 * hands each item to WriteItem, which checks it against the column type and throws a
 * FormatException if it does not fit. Format and Write must agree on separators, escaped line
 * feeds and the invariant culture.
 */
using System.Collections;
using System.Globalization;
using System.Text;

namespace Shared.Tables;

/// <summary>Cells as text: lists have "," between their items, tuples ":" between their numbers, texts "\n" for a line feed.</summary>
public static class CellText
{
    /// <summary>
    /// Text must be matched before IEnumerable, since a string is also a sequence of characters:
    /// "ab" would become "a,b". The invariant culture keeps a decimal comma from passing for a list
    /// separator.
    /// </summary>
    public static string Format(object value) => value switch
    {
        string text => text.Replace("\n", "\\n"),
        IEnumerable list => string.Join(',', list.Cast<object>().Select(Format)),
        IFormattable number => number.ToString(null, CultureInfo.InvariantCulture),
        _ => value.ToString() ?? "",
    };

    /// <summary>Writes a cell as table files hold it; an empty text is a blank cell.</summary>
    public static void Write(BinaryWriter writer, TableColumn column, string text)
    {
        if (!column.IsList)
        {
            WriteItem(writer, column, text);
            return;
        }

        // Splitting "" would give one blank item instead of none. "1,,2" still gives three, the
        // middle one blank.
        string[] items = text == "" ? [] : text.Split(',');
        writer.Write(items.Length);
        foreach (var item in items)
            WriteItem(writer, column, item);
    }

    static void WriteItem(BinaryWriter writer, TableColumn column, string text)
    {
        if (column.Type == CellType.String)
        {
            // The length counts UTF-8 bytes, not characters: "é" is written as 2 and two bytes.
            var bytes = Encoding.UTF8.GetBytes(text.Replace("\\n", "\n"));
            writer.Write(bytes.Length);
            writer.Write(bytes);
            return;
        }

        if (column.Type == CellType.Bool)
        {
            writer.Write(text.ToLowerInvariant() switch
            {
                "" or "0" or "false" => false,
                "1" or "true" => true,
                _ => throw Wrong(),
            });
            return;
        }

        var (count, real) = Numbers(column.Type);
        // A blank tuple repeats this number for each part and parses it like typed text, so
        // column.Blank must be a single number of the column's kind.
        var blank = column.Blank ?? (real ? "-1" : "2147483647");
        string[] numbers = text != "" ? text.Split(':') : [.. Enumerable.Repeat(blank, count)];
        if (numbers.Length != count)
            throw Wrong();
        foreach (var number in numbers)
        {
            if (real && float.TryParse(number, NumberStyles.Float, CultureInfo.InvariantCulture, out var single))
                writer.Write(single);
            else if (!real && int.TryParse(number, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var integer))
                writer.Write(integer);
            else
                throw Wrong();
        }

        FormatException Wrong() => new($"\"{text}\" is no {column.Type.ToString().ToLowerInvariant()}");
    }

    /// <summary>
    /// Works out the size from the enum's order, so Int2 to Int7 and Float2 to Float7 must stay
    /// consecutive: Int4 is 2 past Int2 and gives 4. String and Bool throw here and must be handled
    /// before.
    /// </summary>
    static (int Count, bool Real) Numbers(CellType type) => type switch
    {
        CellType.Int => (1, false),
        CellType.Float => (1, true),
        >= CellType.Int2 and <= CellType.Int7 => (type - CellType.Int2 + 2, false),
        >= CellType.Float2 and <= CellType.Float7 => (type - CellType.Float2 + 2, true),
        _ => throw new ArgumentOutOfRangeException(nameof(type)),
    };
}
