/*
 * Packs bytes with gzip and unpacks them in memory; the text pair wraps the byte pair in UTF-8 and
 * Base64, and null or empty text gives "" without reaching gzip.
 */
using System.IO.Compression;
using System.Text;

namespace Shared.Util;

public static class GZipCompress
{
    public static byte[] Compress(byte[] rawData)
    {
        using var zipped = new MemoryStream();
        using (var gzip = new GZipStream(zipped, CompressionMode.Compress))
            gzip.Write(rawData);
        // Read only after the gzip stream is closed, since closing writes the last block and the
        // trailer; before that the data would be cut short.
        return zipped.ToArray();
    }

    public static byte[] Decompress(byte[] zippedData)
    {
        using var raw = new MemoryStream();
        using (var gzip = new GZipStream(new MemoryStream(zippedData), CompressionMode.Decompress))
            gzip.CopyTo(raw);
        return raw.ToArray();
    }

    public static string GZipCompressString(string? rawString) =>
        string.IsNullOrEmpty(rawString) ? "" : Convert.ToBase64String(Compress(Encoding.UTF8.GetBytes(rawString)));

    public static string GZipDecompressString(string? zippedString) =>
        string.IsNullOrEmpty(zippedString) ? "" : Encoding.UTF8.GetString(Decompress(Convert.FromBase64String(zippedString)));
}
