using System.Globalization;
using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;

namespace Shared.Util;

public static partial class CommonUtil
{
    public static bool IsGuidValid(string? inputGuid) => inputGuid != null && GuidText().IsMatch(inputGuid);

    public static string ConvertGuidToString(IEnumerable<Guid> vGuids) => string.Join(',', vGuids.Select(guid => $"'{guid}'"));

    public static string CollectionToString(IEnumerable<long> coll, string separator) =>
        string.Join(separator, coll.Select(value => value.ToString(CultureInfo.InvariantCulture)));

    public static int[] StringToArray(string sContent, char cSeparator) =>
        [.. sContent.Split(cSeparator).Select(part => typeParser.intParse(part))];

    /// <summary>The length that limits on the texts of guilds count: bytes in UTF-8.</summary>
    public static int GetStringLength(string sStr) => Encoding.UTF8.GetByteCount(sStr);

    public static uint BitCountInUint32(uint iParam) => (uint)BitOperations.PopCount(iParam);

    /// <summary>Removes the characters that separate values in stored texts.</summary>
    public static string TrimName(string sNickName) => string.Concat(sNickName.Trim().Split('|', ':', ',', '.'));

    /// <summary>Trims the name and tells whether it then has 3 to 16 bytes.</summary>
    public static bool IsNameValid(ref string sNickName)
    {
        sNickName = TrimName(sNickName);
        return GetStringLength(sNickName) is >= 3 and <= 16;
    }

    public static string dInt2ToString(IEnumerable<KeyValuePair<int, int>> dInt2) =>
        string.Join(',', dInt2.Select(entry => new Int2(entry.Key, entry.Value)));

    /// <summary>Reads entries of key ":" value; the values of a repeated key add up.</summary>
    public static Dictionary<int, int> StringTodInt2(string str)
    {
        var map = new Dictionary<int, int>();
        foreach (var entry in str.Split(','))
        {
            if (entry.Split(':') is not [var keyText, var value])
                continue;
            var key = typeParser.intParse(keyText);
            map[key] = map.GetValueOrDefault(key) + typeParser.intParse(value);
        }

        return map;
    }

    [GeneratedRegex(@"^[0-9a-fA-F]{8}(-[0-9a-fA-F]{4}){3}-[0-9a-fA-F]{12}\z")]
    private static partial Regex GuidText();
}
