/*
 * Moves whole files between disk, archives and memory. The byte readers turn an I/O failure into a
 * logged error and null, which the text readers turn into an empty string, so a list that cannot
 * be read looks like one without entries. Writers hand their content to Replace, which fills a
 * neighbouring file and renames it only once it is complete. Writing, copying and deleting catch
 * nothing, so a full disk or a locked file reaches the caller as an exception.
 */
using System.IO.Compression;
using Shared.Util;

namespace Client.App.Assets;

public static partial class RuntimeCommon
{
    /// <summary>A whole file; null when there is none or it cannot be read.</summary>
    public static byte[]? GetNormalBuffer(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllBytes(path) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AOutput.LogError($"GetNormalBuffer is error : {error}");
            return null;
        }
    }

    /// <summary>The first file of an archive; null when it cannot be read.</summary>
    public static byte[]? GetNormalBufferFromZip(string path)
    {
        try
        {
            // No check for existence comes first: a missing file throws an IOException here and is
            // logged, whereas GetNormalBuffer returns null for it silently. Unzip throws
            // InvalidDataException both for bytes that are no archive and for an archive without
            // entries.
            using var file = File.OpenRead(path);
            return Unzip(file);
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            AOutput.LogError($"GetNormalBufferFromZip is error : {error}");
            return null;
        }
    }

    public static string GetStringByFile(string path) => GetStringByBuffer(GetNormalBuffer(path));

    /// <summary>
    /// Null becomes "", so callers cannot tell a missing or unreadable file from an empty one.
    /// </summary>
    public static string GetStringByBuffer(byte[]? bytes) => bytes is null ? "" : Utf8.GetString(bytes);

    public static byte[] GetBytesFromString(string text) => Utf8.GetBytes(text);

    /// <summary>Writes a file whole: whoever reads it, also after a crash, sees the old content or the new.</summary>
    public static void CreateFile(string path, byte[] bytes)
    {
        if (path != "")
            Replace(path, stream => stream.Write(bytes));
    }

    public static void CreateZipFile(string path, IEnumerable<KeyValuePair<string, byte[]>> entries)
    {
        if (path == "")
            return;
        Replace(path, stream =>
        {
            // Disposing of the archive writes its directory of entries, which has to happen before
            // Replace flushes; leaveOpen keeps the stream usable for that flush.
            using var archive = new ZipArchive(stream, ZipArchiveMode.Create, leaveOpen: true);
            foreach (var (name, bytes) in entries)
            {
                // An archive being created allows one open entry at a time, so each is closed
                // before the next begins.
                using var entry = archive.CreateEntry(name, CompressionLevel.SmallestSize).Open();
                entry.Write(bytes);
            }
        });
    }

    /// <summary>Copies a file out of the package.</summary>
    public static void OrgToLocal(string name, string destination)
    {
        // Throws FileNotFoundException when the package lacks the file, before the destination is
        // touched.
        using var source = GetOrgFile(name);
        Replace(destination, source.CopyTo);
    }

    /// <summary>Copies the matching files of a folder and of all below it.</summary>
    public static void CopyFolder(string source, string destination, string pattern = "*")
    {
        Directory.CreateDirectory(destination);
        foreach (var file in Directory.EnumerateFiles(source, pattern))
            File.Copy(file, Path.Combine(destination, Path.GetFileName(file)), overwrite: true);
        // The pattern filters files only, so every subfolder is created at the destination even if
        // nothing in it matches.
        foreach (var folder in Directory.EnumerateDirectories(source))
            CopyFolder(folder, Path.Combine(destination, Path.GetFileName(folder)), pattern);
    }

    /// <param name="keep">Names of files that stay.</param>
    public static void DelFiles(string folder, string pattern, IReadOnlyCollection<string>? keep = null)
    {
        if (!Directory.Exists(folder))
            return;
        // Looks at this folder only, not below it. Without a keep list the comparison is null !=
        // true, so each match is deleted.
        foreach (var file in Directory.GetFiles(folder, pattern))
            if (keep?.Contains(Path.GetFileName(file)) != true)
                File.Delete(file);
    }

    public static byte[] StreamToBytes(Stream stream)
    {
        // Copies from the stream's current position, not from its start, and leaves the stream
        // open for its owner.
        using var copy = new MemoryStream();
        stream.CopyTo(copy);
        return copy.ToArray();
    }

    static void Replace(string path, Action<Stream> write)
    {
        // The full path is taken first because a bare name such as "a.txt" has an empty folder
        // part, which CreateDirectory rejects.
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var next = path + ".new";
        using (var stream = File.Create(next))
        {
            write(stream);
            // The bytes must be on the disk before the rename, or a crash could leave the final
            // name on incomplete content. If writing throws, the move is never reached: the old
            // file stays, and the next attempt overwrites the leftover ".new" file.
            stream.Flush(flushToDisk: true);
        }

        File.Move(next, path, overwrite: true);
    }
}
