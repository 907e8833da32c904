using System.Text.Json;

namespace Engine.Assets;

/// <summary>
/// Archives that each bring everything below a path: "Game/Model/bram" lies in "game/model/bram.assetbundle". Their manifest
/// says which others each one needs. One that lacks any of them is passed over as a whole, so old and new pictures never mix.
/// </summary>
/// <param name="find">Opens an archive or the manifest by name; null when there is none.</param>
/// <param name="report">Told of an archive that cannot be read.</param>
public sealed class AssetBundles(Func<string, Stream?> find, Action<string> report) : FileSource
{
    public const string Manifest = "StreamingAssets";

    static readonly char[] Ends = ['/', '.'];

    readonly Lock gate = new();
    readonly Dictionary<string, ArchiveSource?> opened = [];
    Dictionary<string, string[]>? needed;

    public static string NameOf(string path) => $"{path.ToLowerInvariant()}.assetbundle";

    /// <summary>From the archive whose path comes closest.</summary>
    public override Stream? Open(string path)
    {
        lock (gate)
        {
            needed ??= ReadManifest();
            for (var end = path.LastIndexOfAny(Ends); end > 0 && needed.Count > 0; end = path.LastIndexOfAny(Ends, end - 1))
                if (Get(NameOf(path[..end]))?.Open(path) is { } file)
                    return file;
            return null;
        }
    }

    /// <summary>Looks anew at what there is.</summary>
    public void Reload()
    {
        lock (gate)
        {
            foreach (var archive in opened.Values)
                archive?.Dispose();
            opened.Clear();
            needed = null;
        }
    }

    public override void Dispose()
    {
        Reload();
        base.Dispose();
    }

    ArchiveSource? Get(string name)
    {
        if (opened.TryGetValue(name, out var known) || !needed!.TryGetValue(name, out var others))
            return known;

        // Remembered first: those that need each other would ask for ever.
        opened[name] = null;
        return opened[name] = Array.TrueForAll(others, other => Get(other) is not null) ? Read(name, file => new ArchiveSource(file)) : null;
    }

    Dictionary<string, string[]> ReadManifest() => Read(Manifest, file =>
    {
        using (file)
            return JsonSerializer.Deserialize<Dictionary<string, string[]>>(file);
    }) ?? [];

    T? Read<T>(string name, Func<Stream, T?> read) where T : class
    {
        Stream? file = null;
        try
        {
            file = find(name);
            return file is null ? null : read(file);
        }
        catch (Exception error) when (error is IOException or InvalidDataException or JsonException)
        {
            // An update could not replace a file that is still open.
            file?.Dispose();
            report($"{name} cannot be used: {error.Message}");
            return null;
        }
    }
}
