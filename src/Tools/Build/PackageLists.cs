using System.Security.Cryptography;

namespace Tools.Build;

/// <summary>The lists by which the game knows what came with it and what an update has to bring.</summary>
static class PackageLists
{
    const string Files = "files.txt";

    public static bool Exist(string assets) => File.Exists(Path.Combine(assets, Files));

    /// <summary>Without its list an unfinished package is not taken for a good one.</summary>
    public static void Delete(string assets) => File.Delete(Path.Combine(assets, Files));

    public static void Write(string assets, IEnumerable<string> files)
    {
        var lines = files.Order(StringComparer.Ordinal).AsParallel().AsOrdered().Select(file => Line(assets, file));
        File.WriteAllText(Path.Combine(assets, Files), string.Join('\n', lines));

        // Heroes and chapters that need no download of their own: none, because everything is in the package.
        File.WriteAllText(Path.Combine(assets, "packageassets.json"), """{"existHeroList":[],"existChapterList":[]}""");
    }

    static string Line(string assets, string file)
    {
        var content = File.ReadAllBytes(Path.Combine(assets, file));
        return $"{file}={Convert.ToHexStringLower(MD5.HashData(content))}={(content.Length + 1023) / 1024}";
    }
}
