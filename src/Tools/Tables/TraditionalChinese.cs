namespace Tools.Tables;

/// <summary>
/// Writes simplified Chinese in traditional characters. Many simplified ones stand for several traditional ones, which
/// only the word around them tells apart, so the longest known word counts.
/// </summary>
/// <param name="content">The folder of the game's content.</param>
public sealed class TraditionalChinese(string content)
{
    /// <summary>Where the words come from, below the content.</summary>
    internal const string Words = "node_modules/opencc-js/dist/esm-lib/dict";

    /// <summary>Where the game's own words stand, which go before all others.</summary>
    const string Corrections = "texts/traditional.txt";

    /// <summary>Looked up as part of a text, without copying it.</summary>
    Dictionary<string, string>.AlternateLookup<ReadOnlySpan<char>>? words;
    int longest;

    public string Write(string text)
    {
        var known = words ??= Read().GetAlternateLookup<ReadOnlySpan<char>>();
        var written = new System.Text.StringBuilder(text.Length);
        for (var i = 0; i < text.Length;)
        {
            var length = Math.Min(longest, text.Length - i);
            while (length > 0 && !known.ContainsKey(text.AsSpan(i, length)))
                length--;
            if (length > 0)
                written.Append(known[text.AsSpan(i, length)]);
            else
                written.Append(text[i]);
            i += Math.Max(length, 1);
        }

        return written.ToString();
    }

    /// <summary>The files hold one text each: words with a bar between them, and after each a blank and how it is written.</summary>
    Dictionary<string, string> Read()
    {
        var read = new Dictionary<string, string>();
        var folder = Path.Combine(content, Words);

        // Content elsewhere, such as that of tests, keeps the simplified characters: better than none.
        if (!Directory.Exists(folder))
            return read;
        var today = Entries("TWVariants").ToDictionary(static entry => entry.Word[0], static entry => entry.Written[0]);
        foreach (var (word, written) in new[] { "TWVariants", "STCharacters", "STPhrases" }.SelectMany(Entries))
            read[word] = string.Concat(written.Select(letter => today.GetValueOrDefault(letter, letter)));
        foreach (var (_, cells) in new TableSheet(Path.Combine(content, Corrections), static (line, message) => throw new InvalidDataException($"{Corrections}, line {line}: {message}")).Read(["simplified", "traditional"]))
            read[cells[0]] = cells[1];
        longest = read.Keys.Max(static word => word.Length);
        return read;

        IEnumerable<(string Word, string Written)> Entries(string file) => File.ReadAllText(Path.Combine(folder, $"{file}.js")).Split('"')[1].Split('|')
            .Select(static entry => entry.Split(' ')).Select(static parts => (parts[0], parts[1]));
    }
}
