namespace Shared.Util;

/// <summary>Finds banned words in what players write, and masks them.</summary>
public static class WordFilter
{
    /// <summary>The banned words of the player's language; none until the tables are loaded. Replaced only as a whole.</summary>
    public static string[]? s_filters { get; set; }

    /// <summary>Whether the text holds a banned word.</summary>
    /// <param name="result_str">The text with every banned word masked, or as it was if only checked.</param>
    /// <param name="filter_deep">How many other characters may stand between two letters of a word.</param>
    public static bool filter(string content, out string result_str, int filter_deep, bool check_only, bool bTrim,
        string replace_str, string[]? filters = null)
    {
        result_str = bTrim ? content.Trim() : content;

        var found = false;
        foreach (var banned in filters ?? s_filters ?? [])
        {
            // Without the mask's own characters, what is masked already cannot match again.
            var word = replace_str == "" ? banned : banned.Replace(replace_str, "");
            var start = 0;
            while (word != "" && Find(word, result_str, start, filter_deep) is var (first, end))
            {
                if (check_only)
                    return true;

                found = true;
                var mask = string.Concat(Enumerable.Repeat(replace_str, end - first));
                result_str = result_str[..first] + mask + result_str[end..];
                start = first + mask.Length;
            }
        }

        return found;
    }

    /// <summary>Takes each letter where it first occurs; if that is too far off, the word counts as absent.</summary>
    static (int First, int End)? Find(string word, string text, int start, int maxGap)
    {
        var first = -1;
        var end = start;
        foreach (var letter in word)
        {
            var gap = text.AsSpan(end).IndexOfAny(char.ToLowerInvariant(letter), char.ToUpperInvariant(letter));
            if (gap < 0 || (first >= 0 && gap > maxGap))
                return null;

            if (first < 0)
                first = end + gap;
            end += gap + 1;
        }

        return (first, end);
    }
}
