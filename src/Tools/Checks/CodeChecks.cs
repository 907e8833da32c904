using System.Text.RegularExpressions;
using Tools.Build;
using Tools.Tables;

namespace Tools.Checks;

/// <summary>Finds assets that the client's code names and the package lacks.</summary>
static partial class CodeChecks
{
    public static IEnumerable<ContentFault> Run(ContentFolder content, AssetIndex assets) =>
        from file in Directory.EnumerateFiles(Path.Combine(content.Project, "src", "Client"), "*.cs", SearchOption.AllDirectories)
        where !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}")
        from line in File.ReadLines(file).Index()
        from Match match in AssetPath().Matches(line.Item)
        let path = match.Groups[1].Value
        where !assets.Has(path)
        select new ContentFault(content.Named(file), line.Index + 1, $"there is no {path}");

    /// <summary>Whole paths only: what ends in a slash or holds a value is put together while the game runs.</summary>
    [GeneratedRegex("\"(Game/(?:Sound|Effect|Model|UIAtlas|Scene)/[^\"{]*[^\"{/])\"")]
    private static partial Regex AssetPath();
}
