using System.Globalization;

namespace Shared.Model;

/// <summary>Lists and maps packed into the text of one parameter. Pieces of another shape are skipped, so that a damaged text loses no more than them.</summary>
public static class PackedText
{
    /// <summary>Nothing reads as -1, anything that is no number as 0.</summary>
    public static int Int(string? text) =>
        string.IsNullOrEmpty(text) ? -1 : int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : 0;

    public static string Format(long value) => value.ToString(CultureInfo.InvariantCulture);

    public static IEnumerable<int> Ints(string text, char separator = ',') => text.Split(separator).Select(Int);

    /// <summary>The entries that consist of exactly two parts.</summary>
    public static IEnumerable<(string Key, string Value)> Pairs(string text, char between, char separator = ',') =>
        from entry in text.Split(separator)
        let parts = entry.Split(between)
        where parts.Length == 2
        select (parts[0], parts[1]);

    public static string Join<T>(IEnumerable<T> items, char separator = ',') =>
        string.Join(separator, items.Select(item => Convert.ToString(item, CultureInfo.InvariantCulture)));

    public static string JoinPairs<TKey, TValue>(IEnumerable<KeyValuePair<TKey, TValue>> items, char between, char separator = ',') =>
        string.Join(separator, items.Select(item => string.Create(CultureInfo.InvariantCulture, $"{item.Key}{between}{item.Value}")));
}
