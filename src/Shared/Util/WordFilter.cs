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

    /// <summary>Where the word first occurs, with its letters no further apart than that.</summary>
    static (int First, int End)? Find(string word, string text, int start, int maxGap)
    {
        for (var first = start; (first = Next(word[0], first, text.Length)) >= 0; first++)
        {
            var last = first;
            for (var i = 1; i < word.Length && last >= 0; i++)
                last = Next(word[i], last + 1, last + 2 + maxGap);
            if (last >= 0 && IsMeant(word, text, first, last + 1))
                return (first, last + 1);
        }

        return null;

        int Next(char letter, int from, int to)
        {
            var place = text.AsSpan(from..Math.Min(to, text.Length)).IndexOfAny(char.ToLowerInvariant(letter), char.ToUpperInvariant(letter));
            return place < 0 ? place : from + place;
        }
    }

    /// <summary>Other words between its letters are no disguise: neither "training gear" nor "去打死它" holds an insult.</summary>
    static bool IsMeant(string word, string text, int first, int end)
    {
        // A Chinese character is a word already, other letters need a blank for that.
        if (text[first..end].Count(IsChinese) > word.Count(IsChinese))
            return false;
        if (!text[first..end].Any(char.IsWhiteSpace))
            return true;
        while (first > 0 && char.IsAsciiLetter(text[first - 1]))
            first--;
        while (end < text.Length && char.IsAsciiLetter(text[end]))
            end++;

        // There may be several "gold sellers".
        return text[first..end].Count(char.IsAsciiLetter) <= word.Count(char.IsAsciiLetter) + 1;
    }

    static bool IsChinese(char letter) => letter is >= '\u4E00' and <= '\u9FFF';
}
