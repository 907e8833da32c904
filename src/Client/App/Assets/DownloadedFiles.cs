using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using Engine.Assets;
using Shared.Util;

namespace Client.App.Assets;

/// <summary>
/// What was downloaded to this device, and the record of it. A file counts only while the record names it, so an
/// interrupted download never hides the package's copy. Safe on any thread.
/// </summary>
public sealed class DownloadedFiles : FileSource
{
    /// <summary>The record, and the list of all files that packages and servers have.</summary>
    internal const string ListName = "files.txt";

    readonly Lock gate = new(), writing = new();
    readonly OrderedDictionary<string, DownloadFileInfo> files = new(StringComparer.OrdinalIgnoreCase);

    public IReadOnlyList<DownloadFileInfo> All
    {
        get
        {
            lock (gate)
                return [.. files.Values];
        }
    }

    public bool Contains(string name) => TryGet(name, out _);

    public bool TryGet(string name, [NotNullWhen(true)] out DownloadFileInfo? file)
    {
        lock (gate)
            return files.TryGetValue(name, out file);
    }

    /// <summary>Adds or replaces a file, which then has its place by when its name came first.</summary>
    public void Add(DownloadFileInfo file)
    {
        lock (gate)
            files[file.name] = file;
    }

    /// <summary>Reads the record of earlier runs.</summary>
    public void Load()
    {
        var table = new OrderedDictionary<string, DownloadFileInfo>();
        RuntimeCommon.LoadFileMd5(Path.Combine(RuntimeCommon.locaPackPath, ListName), table);
        lock (gate)
        {
            files.Clear();
            foreach (var file in table.Values)
                files[file.name] = file;
        }
    }

    /// <summary>Writes the record. The old one stays whole until the new one is.</summary>
    public void Save()
    {
        // Several threads may find damaged files at the same moment, and whoever writes last has to know of all of them.
        lock (writing)
            RuntimeCommon.CreateFile(Path.Combine(RuntimeCommon.locaPackPath, ListName), RuntimeCommon.GetBytesFromString(string.Join('\n', All.Select(file => $"{file.name}={file.md5}={file.size}"))));
    }

    /// <summary>A file and a folder cannot bear the same name, so what an earlier update has left in the way of a new one goes.</summary>
    public void MakeRoom(IReadOnlyCollection<DownloadFileInfo> coming)
    {
        var names = coming.Select(static file => RuntimeCommon.FormatPath(file.name)).ToHashSet(StringComparer.OrdinalIgnoreCase);
        var folders = names.SelectMany(FoldersOf).ToHashSet(StringComparer.OrdinalIgnoreCase);
        var gone = All.Where(file => folders.Contains(file.name) || FoldersOf(file.name).Any(names.Contains)).ToList();
        lock (gate)
            gone.ForEach(file => files.Remove(file.name));
        if (gone.Count > 0)
            Save();
        foreach (var file in gone)
            File.Delete(Path.Combine(RuntimeCommon.locaPackPath, file.name));
        foreach (var folder in names.Where(FileSource.IsInside).Select(static name => Path.Combine(RuntimeCommon.locaPackPath, name)).Where(Directory.Exists))
            if (!Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Any())
                Directory.Delete(folder, recursive: true);

        static IEnumerable<string> FoldersOf(string name)
        {
            for (var end = name.LastIndexOf('/'); end > 0; end = name.LastIndexOf('/', end - 1))
                yield return name[..end];
        }
    }

    /// <summary>Forgets the other files and clears the folder of whatever is not known.</summary>
    /// <param name="records">Names of files that are no downloads and stay.</param>
    public void KeepOnly(IReadOnlySet<string> listed, IReadOnlyCollection<string> records)
    {
        var gone = All.Where(file => !listed.Contains(file.name)).ToList();
        lock (gate)
            gone.ForEach(file => files.Remove(file.name));
        if (gone.Count > 0)
            Save();
        if (!Directory.Exists(RuntimeCommon.locaPackPath))
            return;
        foreach (var path in Directory.GetFiles(RuntimeCommon.locaPackPath, "*", SearchOption.AllDirectories))
        {
            var name = RuntimeCommon.FormatPath(Path.GetRelativePath(RuntimeCommon.locaPackPath, path));
            if (!Contains(name) && !records.Contains(name))
                Delete(path);
        }

        static void Delete(string path)
        {
            try
            {
                File.Delete(path);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                // Somebody reads it. It is not used any more and goes with the next start.
                AOutput.LogError(error.Message);
            }
        }
    }

    public override Stream? Open(string path)
    {
        if (!TryGet(path, out var file))
            return null;
        try
        {
            // Windows would let no update replace a file that is in use, such as an archive that the game reads from.
            var place = Path.Combine(RuntimeCommon.locaPackPath, file.name);
            return OperatingSystem.IsWindows() ? new MemoryStream(File.ReadAllBytes(place)) : File.OpenRead(place);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Forget(file, error.Message);
            return null;
        }
    }

    /// <summary>Opens a file only if its content is what the record means; for those of which a damaged one does harm.</summary>
    public Stream? OpenChecked(string path)
    {
        if (Open(path) is not { } stream || !TryGet(path, out var file))
            return null;
        if (Convert.ToHexString(MD5.HashData(stream)).Equals(file.md5, StringComparison.OrdinalIgnoreCase))
        {
            stream.Position = 0;
            return stream;
        }

        stream.Dispose();
        Forget(file, "its content is not what the server announced");
        return null;
    }

    /// <summary>The package's copy serves until the next update fetches the file again.</summary>
    void Forget(DownloadFileInfo file, string reason)
    {
        AOutput.LogError($"{file.name} cannot be used: {reason}");
        lock (gate)
            files.Remove(file.name);
        try
        {
            Save();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Found again at the next start.
            AOutput.LogError(error.Message);
        }
    }
}
