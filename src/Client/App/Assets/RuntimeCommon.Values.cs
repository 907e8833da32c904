/*
 * Turns texts and bytes into typed values and describes bytes by size or MD5 digest. The vector
 * readers split at commas through GetArray and pass each part to GetFloat with the matching
 * component of the fallback; GetColor goes through GetVector4. Text that does not fit therefore
 * yields a fallback, while the length-prefixed ReadString throws when its data is cut short.
 */
using System.Globalization;
using System.Security.Cryptography;
using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.App.Assets;

/// <summary>Values in texts and files, with a fallback for anything that is not one.</summary>
public static partial class RuntimeCommon
{
    public static int GetInt(string? text, int fallback) => typeParser.intParse(text, fallback);

    public static float GetFloat(string? text, float fallback) => typeParser.floatParse(text, fallback);

    /// <summary>Any number but 0 is true.</summary>
    public static bool GetBool(string? text, bool fallback) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number != 0 : bool.TryParse(text, out var value) ? value : fallback;

    /// <summary>
    /// Null and "" give an empty list rather than one empty part, but gaps inside count: "1,,2"
    /// gives three parts, the middle one empty. Parts are not trimmed.
    /// </summary>
    public static List<string> GetArray(string? text) => string.IsNullOrEmpty(text) ? [] : [.. text.Split(',')];

    /// <summary>
    /// Too few parts give the whole fallback: "5" with the fallback (1, 2) yields (1, 2), not (5,
    /// 2). Parts beyond the second are ignored.
    /// </summary>
    public static Vector2 GetVector2(string? text, Vector2 fallback) =>
        GetArray(text) is [var x, var y, ..] ? new(GetFloat(x, fallback.X), GetFloat(y, fallback.Y)) : fallback;

    public static Vector3 GetVector3(string? text, Vector3 fallback) =>
        GetArray(text) is [var x, var y, var z, ..] ? new(GetFloat(x, fallback.X), GetFloat(y, fallback.Y), GetFloat(z, fallback.Z)) : fallback;

    public static Vector4 GetVector4(string? text, Vector4 fallback) =>
        GetArray(text) is [var x, var y, var z, var w, ..] ? new(GetFloat(x, fallback.X), GetFloat(y, fallback.Y), GetFloat(z, fallback.Z), GetFloat(w, fallback.W)) : fallback;

    /// <summary>Red, green, blue and opacity, each from 0 to 1.</summary>
    public static Color GetColor(string? text, Color fallback) => new(GetVector4(text, fallback.ToVector4()));

    /// <summary>A text with its length in bytes in front.</summary>
    public static string ReadString(BinaryReader reader)
    {
        // A zero or negative length gives "", with only the four bytes of the length consumed.
        var count = reader.ReadInt32();
        if (count < 1)
            return "";
        // ReadBytes would quietly return fewer bytes at the end of the stream, so the remainder is
        // compared first: a length of 10 with 6 bytes left throws. Length and Position require a
        // seekable stream.
        var bytes = reader.BaseStream.Length - reader.BaseStream.Position >= count ? reader.ReadBytes(count) : throw new EndOfStreamException($"A text of {count} bytes reaches beyond the end");
        return Utf8.GetString(bytes);
    }

    /// <summary>A text that ends with a zero or with the bytes.</summary>
    public static string ReadString(byte[] bytes) => Utf8.GetString(bytes.AsSpan() is var all && all.IndexOf((byte)0) is >= 0 and var end ? all[..end] : all);

    /// <summary>A number of bytes for people.</summary>
    public static string GetSize(long bytes) => bytes switch
    {
        >= 1 << 30 => string.Create(CultureInfo.InvariantCulture, $"{bytes / (double)(1 << 30):0.00}GB"),
        >= 1 << 20 => string.Create(CultureInfo.InvariantCulture, $"{bytes / (double)(1 << 20):0.00}MB"),
        _ => string.Create(CultureInfo.InvariantCulture, $"{bytes / (double)(1 << 10):0.00}KB"),
    };

    /// <summary>
    /// Null gives false, "" and 0. An empty array still counts as content: it gives true, length 0
    /// and a regular digest of 32 lowercase hex digits.
    /// </summary>
    public static bool GetMD5HashFromBuffer(byte[]? bytes, out string digest, out int length)
    {
        (digest, length) = bytes is null ? ("", 0) : (Convert.ToHexStringLower(MD5.HashData(bytes)), bytes.Length);
        return bytes is not null;
    }

    /// <summary>
    /// Reads the whole file into memory. A missing or unreadable one arrives as null and so gives
    /// false.
    /// </summary>
    public static bool GetMD5HashFromFile(string path, out string digest, out int length) => GetMD5HashFromBuffer(GetNormalBuffer(path), out digest, out length);

    public static string GetMD5FromString(string text) => MD5String.Hash32(text);
}
