using System.Globalization;

namespace Client.Gallery;

static class CommandLine
{
    /// <summary>The numbers between the commas of a word; none if anything else stands there.</summary>
    public static T[] Numbers<T>(string word) where T : struct, ISpanParsable<T>
    {
        var parts = word.Split(',');
        var numbers = new T[parts.Length];
        for (var i = 0; i < parts.Length; i++)
            if (!T.TryParse(parts[i], CultureInfo.InvariantCulture, out numbers[i]))
                return [];
        return numbers;
    }
}
