using System.IO.Compression;
using System.Text;
using Engine.Assets;

namespace Client.App.Assets;

/// <summary>
/// Where the game's files are. What the local file list names was downloaded and lies in the game's own folder; everything
/// else is in the package.
/// </summary>
public static partial class RuntimeCommon
{
    public const string TableExtension = ".txt";
    const string PackageFolder = "assets/";

    /// <summary>Where the resource server keeps files that are fetched only when they are needed.</summary>
    internal const string ReserveResourcesPath = "ReserveRes";

    static readonly UTF8Encoding Utf8 = new(encoderShouldEmitUTF8Identifier: false);

    /// <summary>The writable folder of downloads and local records.</summary>
    public static string locaPackPath { get; set; } = "";

    /// <summary>For files on their way.</summary>
    public static string cachePath { get; set; } = "";

    /// <summary>The package: a folder or an archive.</summary>
    public static string streamPath { get; set; } = "";

    /// <summary>The version configuration.</summary>
    public static string ConfigUrl { get; set; } = "";

    /// <summary>The resource server.</summary>
    public static string HttpPath { get; set; } = "";
    public static string NoticeUrl { get; set; } = "";

    /// <summary>Where players get a new client.</summary>
    public static string DownLoadUrl { get; set; } = "";
    public static string Version { get; set; } = "";

    public static string PersistentDataTablePath => Path.Combine(locaPackPath, "tables/");
    public static string StreamDataTablePath => Path.Combine(streamPath, PackageFolder, "tables/");

    /// <summary>With "/" between folders on every system.</summary>
    public static string FormatPath(string? path) => path?.Replace('\\', '/') ?? "";

    /// <summary>Where a file of the game is read from.</summary>
    public static string GetFilePath(string name) =>
        ResourcesManager.Instance.finalFileMd5.Contains(name) ? Path.Combine(locaPackPath, name) : Path.Combine(streamPath, PackageFolder, name);

    /// <summary>A file of the package as it was installed.</summary>
    public static Stream GetOrgFile(string name)
    {
        try
        {
            using var package = FileSource.Package(streamPath);
            if (FileSource.IsInside(name) && package.Open(name) is { } file)
                return file;
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            throw new FileNotFoundException($"org file not found :{name}", error);
        }

        throw new FileNotFoundException($"org file not found :{name}");
    }

    /// <summary>Reads a line of a file list. Null for one that is incomplete or whose name leads out of the game's folder.</summary>
    public static DownloadFileInfo? GetFileMD5(string line) =>
        line.Split('=') is [var name, var digest, var size, ..] && FormatPath(name.Trim()) is var path && FileSource.IsInside(path)
            ? new(path, digest.Trim(), size.Trim(), name.Trim())
            : null;

    /// <summary>Adds the entries of a file list to a table. A missing file adds none.</summary>
    public static void LoadFileMd5(string fileName, IDictionary<string, DownloadFileInfo> table) => ReadFileList(GetStringByFile(FormatPath(fileName)), table);

    internal static void ReadFileList(string list, IDictionary<string, DownloadFileInfo> table)
    {
        foreach (var line in list.Split('\n'))
            if (GetFileMD5(line) is { } entry)
                table[entry.name] = entry;
    }

    /// <summary>Adds the files that heroes and scenes need beyond the package.</summary>
    public static void LoadDownLoadPointFileMd5(IDictionary<string, DownloadFileInfo> table)
    {
        if (ResourcesManager.Instance.assetsTable is not { } relations)
            return;
        foreach (var hero in relations.heroInfoTable)
            if (Add(hero.modelInfo))
                Add(hero.skillInfo);
        foreach (var scene in relations.sceneTexInfoTable)
            Add(scene.sceneTexInfo);

        bool Add(string line)
        {
            if (line.Split('=').Length != 3 || GetFileMD5(line) is not { } file)
                return false;
            table[file.name] = file with { url = $"{ReserveResourcesPath}/{file.url}" };
            return true;
        }
    }

    public static void SaveFileList() => ResourcesManager.Instance.finalFileMd5.Save();

    /// <summary>The unpacked content of a data table.</summary>
    public static byte[]? GetZipBuffer(string name)
    {
        var file = $"tables/{name}{TableExtension}";
        using var archive = ResourcesManager.Instance.finalFileMd5.Open(file) ?? GetOrgFile(file);
        return Unzip(archive);
    }

    /// <summary>A script. One that was downloaded is code from outside and has to be the one that the server announced.</summary>
    public static byte[]? GetLuaBuffer(string name)
    {
        var file = $"lua/{name}{TableExtension}";
        using var source = ResourcesManager.Instance.OpenChecked(file);
        if (source is null)
            return null;
        var script = StreamToBytes(source);
        return script is [(byte)'P', (byte)'K', ..] ? Unzip(new MemoryStream(script)) : script;
    }

    static byte[] Unzip(Stream stream)
    {
        using var archive = new ZipArchive(stream);
        using var entry = (archive.Entries.FirstOrDefault() ?? throw new InvalidDataException("The archive is empty")).Open();
        return StreamToBytes(entry);
    }
}
