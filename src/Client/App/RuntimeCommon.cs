using System.Globalization;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using Client.Startup;
using Engine.Assets;
using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.App;

/// <summary>
/// Where the game's files are. What the local file list names was downloaded and lies in the game's own folder; everything
/// else is in the package.
/// </summary>
public static class RuntimeCommon
{
    public const string TableExtension = ".txt";
    const string PackageFolder = "assets/";

    static readonly UTF8Encoding Utf8 = new(encoderShouldEmitUTF8Identifier: false);

    /// <summary>The writable folder of downloads and local records.</summary>
    public static string locaPackPath { get; set; } = "";

    /// <summary>For files on their way.</summary>
    public static string cachePath { get; set; } = "";

    /// <summary>The package: a folder or an archive.</summary>
    public static string streamPath { get; set; } = "";

    public static string ConfigUrl { get; set; } = "";

    /// <summary>The resource server.</summary>
    public static string HttpPath { get; set; } = "";
    public static string NoticeUrl { get; set; } = "";

    /// <summary>Where players get a new client.</summary>
    public static string DownLoadUrl { get; set; } = "";
    public static string Version { get; set; } = "";

    public static string PersistentDataTablePath => Path.Combine(locaPackPath, "tables/");

    /// <summary>With "/" between folders on every system.</summary>
    public static string FormatPath(string? path) => path?.Replace('\\', '/') ?? "";

    /// <summary>Where a file of the game is read from.</summary>
    public static string GetFilePath(string name) => Path.Combine(ResourcesManager.Instance.IsDownloaded(name) ? locaPackPath : Path.Combine(streamPath, PackageFolder), name);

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
        line.Split('=') is [var name, var digest, var size, ..] && FileSource.IsInside(name.Trim())
            ? new(FormatPath(name.Trim()), digest.Trim(), size.Trim(), name.Trim())
            : null;

    /// <summary>Adds the entries of a file list to a table. A missing file adds none.</summary>
    public static void LoadFileMd5(string fileName, IDictionary<string, DownloadFileInfo> table)
    {
        foreach (var line in GetStringByFile(FormatPath(fileName)).Split('\n'))
            if (GetFileMD5(line) is { } entry)
                table[entry.name] = entry;
    }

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

    public static string GetStringByFile(string path) => GetStringByBuffer(GetNormalBuffer(path));

    public static string GetStringByBuffer(byte[]? bytes) => bytes is null ? "" : Utf8.GetString(bytes);

    public static byte[] GetBytesFromString(string text) => Utf8.GetBytes(text);
}
