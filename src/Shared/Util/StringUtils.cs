using System.Globalization;
using System.Text;

namespace Shared.Util;

public static class StringUtils
{
    const string PlainUrlCharacters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-_.~";

    static readonly Encoding Gb2312 = CodePagesEncodingProvider.Instance.GetEncoding(936)!;

    /// <summary>The width of a text as shown: 1 for each Latin letter and 2 for each Chinese character.</summary>
    public static int GetRealLength(string str) => Gb2312.GetByteCount(str);

    /// <summary>Reads a date, with up to three numbers for the time of day behind it.</summary>
    public static DateTime StringToDateTime(string str, params char[] seperates)
    {
        var separators = seperates.Length > 0 ? seperates : ['-', ' ', ':'];
        var fields = str.Split(separators, StringSplitOptions.RemoveEmptyEntries).Select(field => typeParser.intParse(field)).ToArray();
        if (fields.Length is < 3 or > 6)
            throw new FormatException("invalid formate string");

        Array.Resize(ref fields, 6);
        return new(fields[0], fields[1], fields[2], fields[3], fields[4], fields[5]);
    }

    /// <summary>Drops line breaks and tabs, also those written as a backslash and a letter.</summary>
    public static string ReplaceAllSpaceCharacters(string str) =>
        string.Concat(str.Split(["\r", "\n", "\t", "\\r", "\\n", "\\t"], StringSplitOptions.None));

    public static string StringToBase64String(string str) => Convert.ToBase64String(Encoding.UTF8.GetBytes(str));

    public static string StringToBase64(string content) => UrlEncode(StringToBase64String(content));

    public static string Base64ToString(string base64) => Encoding.UTF8.GetString(Convert.FromBase64String(UrlDecode(base64)));

    /// <summary>Writes special characters as "%" and their 16-bit code, not as UTF-8.</summary>
    public static string UrlEncode(string value) =>
        string.Concat(value.Select(c => PlainUrlCharacters.Contains(c) ? c.ToString() : $"%{(int)c:X2}"));

    public static string UrlDecode(string str) => UrlDecode(str, Encoding.UTF8);

    /// <summary>Reads "+", "%" with a byte, and "%u" with a character; a "%" before anything else stands for itself.</summary>
    public static string UrlDecode(string s, Encoding e)
    {
        if (!s.Contains('%') && !s.Contains('+'))
            return s;

        var bytes = new List<byte>();
        var characters = new StringBuilder();

        void EncodeCharacters()
        {
            bytes.AddRange(e.GetBytes(characters.ToString()));
            characters.Clear();
        }

        for (var i = 0; i < s.Length; i++)
        {
            if (s[i] == '%' && i + 5 < s.Length && s[i + 1] == 'u' && GetChar(s, i + 2, 4) is >= 0 and var character)
            {
                characters.Append((char)character);
                i += 5;
            }
            else if (s[i] == '%' && i + 2 < s.Length && GetChar(s, i + 1, 2) is >= 0 and var value)
            {
                EncodeCharacters();
                WriteCharBytes(bytes, (char)value, e);
                i += 2;
            }
            else
            {
                characters.Append(s[i] == '+' ? ' ' : s[i]);
            }
        }

        EncodeCharacters();
        return e.GetString([.. bytes]);
    }

    /// <summary>The value of hexadecimal digits inside a text, or -1 if there is anything else among them.</summary>
    public static int GetChar(string str, int offset, int length) =>
        int.TryParse(str.AsSpan(offset, length), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value) ? value : -1;

    public static int GetInt(byte b) => GetChar(((char)b).ToString(), 0, 1);

    public static void WriteCharBytes(List<byte> buf, char ch, Encoding e) =>
        buf.AddRange(ch > 255 ? e.GetBytes([ch]) : [(byte)ch]);
}
