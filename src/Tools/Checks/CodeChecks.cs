using System.Text.RegularExpressions;
using Tools.Build;
using Tools.Tables;

namespace Tools.Checks;

/// <summary>Finds assets and texts that the client's code names and nobody made.</summary>
static partial class CodeChecks
{
    /// <param name="assets">None while parts of the package are missing.</param>
    public static IEnumerable<ContentFault> Run(ContentFolder content, AssetIndex? assets, IReadOnlySet<string> texts) =>
        from file in Directory.EnumerateFiles(Path.Combine(content.Project, "src", "Client"), "*.cs", SearchOption.AllDirectories)
        where !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}")
        from line in File.ReadLines(file).Index()
        from missing in AssetPath().Matches(line.Item).Select(static match => match.Groups[1].Value).Where(path => assets?.Has(path) == false)
            .Concat(TextKey().Matches(line.Item).Select(static match => match.Groups[1].Value).Where(key => !texts.Contains(key)).Select(static key => $"text {key}"))
        select new ContentFault(content.Named(file), line.Index + 1, $"there is no {missing}");

    /// <summary>Whole paths only: what ends in a slash or holds a value is put together while the game runs.</summary>
    [GeneratedRegex("\"(Game/(?:Sound|Effect|Model|UIAtlas|Scene)/[^\"{]*[^\"{/])\"")]
    private static partial Regex AssetPath();

    [GeneratedRegex("(?:\\bGetValue|\\bGameCommon\\.Format)\\(\"(\\w+)\"")]
    private static partial Regex TextKey();
}
