using Shared.Util;

namespace Client.Startup.Updates;

/// <summary>A file of the resource server or of this device.</summary>
/// <param name="name">Path within the package, with "/" between folders.</param>
/// <param name="md5">Hexadecimal, as the server wrote it.</param>
/// <param name="size">As the list gives it.</param>
/// <param name="url">Where it is fetched from, below the resource server's address.</param>
public sealed record DownloadFileInfo(string name, string md5, string size, string url)
{
    public float Kilobytes => typeParser.floatParse(size, 0);

    /// <summary>Bytes that may arrive: lists give sizes in kilobytes, some of them rounded. Without a size there is no limit.</summary>
    public long MostBytes => Kilobytes > 0 ? (long)(Kilobytes * 1024) + 1024 : long.MaxValue;
}
