using System.Text.RegularExpressions;
using Tools.Build;
using Tools.Tables;

namespace Tools.Checks;

/// <summary>Finds assets and texts that the code names and nobody made.</summary>
static partial class CodeChecks
{
    /// <param name="assets">None while parts of the package are missing.</param>
    public static IEnumerable<ContentFault> Run(ContentFolder content, AssetIndex? assets, IReadOnlySet<string> texts)
    {
        var families = texts.Select(FamilyOf).ToHashSet();
        return from program in new[] { "Client", "Server" }
               from file in Directory.EnumerateFiles(Path.Combine(content.Project, "src", program), "*.cs", SearchOption.AllDirectories)
               where !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}")
               from line in File.ReadLines(file).Index()
               from missing in Named(AssetPath(), line.Item).Where(path => assets?.Has(path) == false).Concat(LostKeys(line.Item).Select(static key => $"text {key}"))
               select new ContentFault(content.Named(file), line.Index + 1, $"there is no {missing}");

        // Keys are handed on before anybody asks for their text. They are known by their first word, which they share with others.
        IEnumerable<string> LostKeys(string line) => line.Contains("Analytics", StringComparison.Ordinal) ? [] :
            Named(Word(), line).Where(word => FamilyOf(word) is { } family && families.Contains(family) && assets?.Has($"Game/UIAtlas/CommonImage/{word}") == false)
                .Union(Named(TextKey(), line)).Where(key => !IsText(key));

        // A key with a value in it stands for at least one text.
        bool IsText(string key) => key.Contains('{') ? texts.Any(new Regex($"^{Value().Replace(key, ".+")}$").IsMatch) : texts.Contains(key);
    }

    static string? FamilyOf(string key) => key.StartsWith("Common", StringComparison.Ordinal) ? "Common" : key.IndexOf('_') is > 0 and var end ? key[..end] : null;

    static IEnumerable<string> Named(Regex pattern, string line) => pattern.Matches(line).Select(static match => match.Groups[1].Value);

    /// <summary>
    /// Whole paths only: what ends in a slash or holds a value is put together while the game runs. Panels that are registered
    /// by hand wait for an update with their layout.
    /// </summary>
    [GeneratedRegex("(?<!\\bRegister\\(UITYPE\\.\\w+, )\"(Game/(?:Sound|Effect|Model|UI|UIAtlas|Scene)/[^\"{]*[^\"{/])\"")]
    private static partial Regex AssetPath();

    [GeneratedRegex("(?:\\bGetValue|\\bFormat|\\bRefuse|\\bGameCommon\\.Tell)\\(\"(\\w+)\"")]
    private static partial Regex TextKey();

    [GeneratedRegex("\"((?:\\w|\\{[^\"{}]*\\})+)\"")]
    private static partial Regex Word();

    [GeneratedRegex("\\{.*?\\}")]
    private static partial Regex Value();
}
