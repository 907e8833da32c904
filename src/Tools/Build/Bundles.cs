using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;
using Engine.Assets;

namespace Tools.Build;

/// <summary>
/// Packs parts of the package for players who have an older one. Pages get names by their content: others of the older
/// package may still need the page that was there before.
/// </summary>
public sealed class Bundles(string package, string folder)
{
    static readonly DateTimeOffset SameEveryTime = new(2018, 1, 1, 0, 0, 0, TimeSpan.Zero);

    readonly string assets = Path.Combine(package, "assets");
    readonly SortedDictionary<string, string[]> manifest = new(StringComparer.Ordinal);

    /// <param name="paths">An asset, or a folder with all below it, each as the game names it.</param>
    public static int Write(string package, string folder, IReadOnlyList<string> paths)
    {
        var bundles = new Bundles(package, folder);
        var list = Path.Combine(folder, AssetBundles.Manifest);
        if (File.Exists(list))
            foreach (var (name, needed) in JsonSerializer.Deserialize<Dictionary<string, string[]>>(File.ReadAllBytes(list)) ?? [])
                bundles.manifest.Add(name, needed);

        foreach (var path in paths)
            if (!bundles.Add(path))
            {
                Console.Error.WriteLine($"The package has no {path}. Assets are named without an ending, such as Game/UI/BackPack/UI_BackPack.");
                return 1;
            }

        File.WriteAllBytes(list, JsonSerializer.SerializeToUtf8Bytes(bundles.manifest));
        Console.WriteLine($"{string.Join('\n', bundles.manifest.Keys)}\nlie in {folder}");
        return 0;
    }

    bool Add(string path)
    {
        var files = new SortedDictionary<string, byte[]>(StringComparer.Ordinal);
        var needed = new SortedSet<string>(StringComparer.Ordinal);
        foreach (var file in Directory.EnumerateFiles(assets, "*", SearchOption.AllDirectories))
        {
            var name = Path.GetRelativePath(assets, file).Replace('\\', '/');
            if (!name.StartsWith(path, StringComparison.OrdinalIgnoreCase) || name.AsSpan(path.Length) is not ['.' or '/', ..])
                continue;
            files[name] = name.EndsWith(".atlas.json", StringComparison.Ordinal) ? WithOwnPages(file, needed) : File.ReadAllBytes(file);
        }

        if (files.Count > 0)
            Write(path, files, [.. needed]);
        return files.Count > 0;
    }

    byte[] WithOwnPages(string file, SortedSet<string> needed)
    {
        var atlas = JsonSerializer.Deserialize<AtlasFile>(File.ReadAllBytes(file))!;
        return JsonSerializer.SerializeToUtf8Bytes(atlas with { Pages = [.. atlas.Pages.Select(PageByContent)] });

        string PageByContent(string page)
        {
            var content = File.ReadAllBytes(Path.Combine(assets, page));
            var path = $"pages/{Convert.ToHexStringLower(MD5.HashData(content))}";
            if (needed.Add(AssetBundles.NameOf(path)))
                Write(path, new() { [path + PageFile.Extension] = content }, []);
            return path + PageFile.Extension;
        }
    }

    void Write(string path, SortedDictionary<string, byte[]> files, string[] needed)
    {
        var name = AssetBundles.NameOf(path);
        var target = Path.Combine(folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        using var archive = new ZipArchive(File.Create(target), ZipArchiveMode.Create);
        foreach (var (file, content) in files)
        {
            var entry = archive.CreateEntry(file);
            entry.LastWriteTime = SameEveryTime;
            using var stream = entry.Open();
            stream.Write(content);
        }

        manifest[name] = needed;
    }
}
