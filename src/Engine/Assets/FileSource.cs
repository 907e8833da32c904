using System.IO.Compression;

namespace Engine.Assets;

/// <summary>Somewhere files can be read from by a path that ignores case. Safe on any thread.</summary>
public abstract class FileSource : IDisposable
{
    /// <summary>The game's package: a folder, or an archive, with its files under "assets".</summary>
    public static FileSource Package(string path) =>
        File.Exists(path) ? new ArchiveSource(File.OpenRead(path), "assets/") : new FolderSource(Path.Combine(path, "assets"));

    public abstract Stream? Open(string path);

    public virtual void Dispose() => GC.SuppressFinalize(this);

    /// <summary>Paths may come from a server: none leaves its source, and none has a second spelling that a list of names would miss.</summary>
    public static bool IsInside(string path) =>
        path.Length > 0 && !Path.IsPathRooted(path) && !path.Contains(':') && !path.Split('/', '\\').Any(static part => part is "." or "..");
}

sealed class FolderSource(string root) : FileSource
{
    static readonly EnumerationOptions AnyCase = new() { MatchCasing = MatchCasing.CaseInsensitive };

    public override Stream? Open(string path)
    {
        var exact = Path.Combine(root, path);
        if (File.Exists(exact))
            return File.OpenRead(exact);
        var folder = root;
        var parts = path.Split('/');
        foreach (var part in parts[..^1])
            if (Find(folder, part, Directory.EnumerateDirectories) is { } found)
                folder = found;
            else
                return null;
        return Find(folder, parts[^1], Directory.EnumerateFiles) is { } file ? File.OpenRead(file) : null;
    }

    static string? Find(string folder, string name, Func<string, string, EnumerationOptions, IEnumerable<string>> list) =>
        Directory.Exists(folder) && !name.AsSpan().ContainsAny('*', '?') ? list(folder, name, AnyCase).FirstOrDefault() : null;
}

/// <summary>The files of a zip archive below one of its folders. Closes the archive with itself.</summary>
sealed class ArchiveSource : FileSource
{
    readonly ZipArchive archive;
    readonly Dictionary<string, ZipArchiveEntry> entries = new(StringComparer.OrdinalIgnoreCase);

    public ArchiveSource(Stream file, string root = "")
    {
        archive = new(file);
        foreach (var entry in archive.Entries)
            if (entry.FullName.StartsWith(root, StringComparison.OrdinalIgnoreCase) && entry.Name.Length > 0)
                entries[entry.FullName[root.Length..]] = entry;
    }

    // Entries share the archive's file position, so each is taken out whole before another thread has its turn.
    public override Stream? Open(string path)
    {
        if (!entries.TryGetValue(path, out var entry))
            return null;
        lock (archive)
        {
            var copy = new MemoryStream((int)entry.Length);
            using (var packed = entry.Open())
                packed.CopyTo(copy);
            copy.Position = 0;
            return copy;
        }
    }

    public override void Dispose()
    {
        archive.Dispose();
        base.Dispose();
    }
}
