using System.Text.Json;
using Engine.Assets;

namespace Tools.Checks;

/// <summary>Everything in a built package by the path under which the game asks for it.</summary>
public sealed class AssetIndex
{
    static readonly string[] Endings = [".skeleton.json", ".effect.json", ".scene.json", ".wav", ".xml", ".ttf"];

    readonly HashSet<string> paths = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<string, string> files = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<string, HashSet<string>> clips = new(StringComparer.OrdinalIgnoreCase);
    readonly HashSet<string> roots;

    public AssetIndex(string package)
    {
        Package = package;
        var assets = Path.Combine(package, "assets");
        foreach (var file in Directory.EnumerateFiles(assets, "*", SearchOption.AllDirectories))
        {
            var path = Path.GetRelativePath(assets, file).Replace('\\', '/');
            if (path.EndsWith(".atlas.json"))
                AddAtlas(path[..^".atlas.json".Length], JsonSerializer.Deserialize<AtlasFile>(File.ReadAllBytes(file))!);
            else if (Endings.FirstOrDefault(path.EndsWith) is { } ending)
            {
                paths.Add(path[..^ending.Length]);
                files[path[..^ending.Length] + ending] = file;
            }
        }

        roots = [.. paths.Select(path => path.Split('/')[0])];
    }

    public string Package { get; }

    public bool Has(string path) => paths.Contains(path);

    /// <summary>Whether there is a file of this kind, such as ".effect.json", below the path.</summary>
    public bool Has(string path, string ending) => files.ContainsKey(path + ending);

    /// <summary>Everything of one kind, such as ".effect.json".</summary>
    public IEnumerable<(string Path, T Content)> All<T>(string ending) =>
        from file in files
        where file.Key.EndsWith(ending, StringComparison.Ordinal)
        select (file.Key[..^ending.Length], JsonSerializer.Deserialize<T>(File.ReadAllBytes(file.Value))!);

    /// <summary>Whether a figure can play a clip.</summary>
    public bool HasClip(string figure, string clip)
    {
        if (!clips.TryGetValue(figure, out var names))
            clips[figure] = names = files.TryGetValue($"{figure}.skeleton.json", out var file)
                ? [.. JsonSerializer.Deserialize<SkeletonFile>(File.ReadAllBytes(file))!.Clips.Select(known => known.Name)]
                : [];
        return names.Contains(clip);
    }

    /// <summary>Whether a text is meant to be the path of an asset.</summary>
    public bool IsPath(string text) => text.Contains('/') && !text.Contains(' ') && roots.Contains(text.Split('/')[0]);

    void AddAtlas(string path, AtlasFile atlas)
    {
        paths.Add(path);
        paths.UnionWith(atlas.Sprites.Select(sprite => $"{path}/{sprite.Name}"));
    }
}
