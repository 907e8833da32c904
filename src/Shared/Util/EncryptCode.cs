namespace Shared.Util;

/// <summary>Codes that show a typing error: the first characters are random and the rest follow from them.</summary>
public static class EncryptCode
{
    // Without I and O, which are read as 1 and 0.
    const string startChars = "7KQ2XBM9ZT4HW0CRJ6NYDF8PVE1LG5SAU3";

    public static string GetEncryptCode(int length, int ikeyCount)
    {
        var key = new string(Random.Shared.GetItems<char>(startChars, Math.Min(length, ikeyCount)));
        return Complete(key, length);
    }

    public static bool DetectEncryptCode(string scode, int ikeyCount) =>
        scode.Length >= ikeyCount && scode == Complete(scode[..ikeyCount], scode.Length);

    static string Complete(string key, int length) =>
        key + string.Concat(Enumerable.Range(0, length - key.Length).Select(i => startChars[CRC.CRC16(key + i) % startChars.Length]));
}
