/*
 * Stores bit n in word n / 32 at place n % 32. Set adds zero words up to the one it needs, while
 * Test gives false beyond the last word. ToString writes eight digits per word and FromString
 * reads digits from the right, so text from one can be read by the other.
 */
using System.Globalization;

namespace Shared.Util;

/// <summary>A set of bits that grows as needed, stored as hexadecimal text with the highest bits first.</summary>
public sealed class CSBitFieldDynamic
{
    const int m_uintSize = 32;

    readonly List<uint> m_Bitfield = [];

    public bool Set(uint uBitIndex, bool bValue)
    {
        // Bit 37 lands in word 1 at place 5. Clearing a bit beyond the end extends the list too.
        var word = (int)(uBitIndex / m_uintSize);
        while (m_Bitfield.Count <= word)
            m_Bitfield.Add(0);

        var bit = 1u << (int)(uBitIndex % m_uintSize);
        m_Bitfield[word] = bValue ? m_Bitfield[word] | bit : m_Bitfield[word] & ~bit;
        return true;
    }

    public bool Test(uint uBitIndex) =>
        InRange(uBitIndex) && (m_Bitfield[(int)(uBitIndex / m_uintSize)] >> (int)(uBitIndex % m_uintSize) & 1) == 1;

    /// <summary>
    /// The product is a long, so the comparison cannot overflow.
    /// </summary>
    public bool InRange(uint uBitIndex) => uBitIndex < m_Bitfield.Count * (long)m_uintSize;

    public override string ToString() =>
        string.Concat(m_Bitfield.AsEnumerable().Reverse().Select(word => word.ToString("X8", CultureInfo.InvariantCulture)));

    /// <summary>Overwrites the bits that the text covers, unless it holds anything but hexadecimal digits.</summary>
    public bool FromString(string sValue)
    {
        if (!IsValidStr(sValue))
            return false;

        for (var i = 0; i < sValue.Length; i++)
        {
            // Counts from the last digit: in "1A", A sets bits 1 and 3, then 1 sets bit 4. Bits
            // beyond the text keep their values.
            var nibble = GetNibbleValue(sValue[^(i + 1)].ToString());
            for (var bit = 0; bit < 4; bit++)
                Set((uint)(i * 4 + bit), (nibble >> bit & 1) == 1);
        }

        return true;
    }

    public static bool IsValidStr(string szValue) => szValue.All(char.IsAsciiHexDigit);

    public static uint GetNibbleValue(string cHex) =>
        cHex.Length == 1 && IsValidStr(cHex) ? Convert.ToUInt32(cHex, 16) : 0;

    public static string GetHexValue(uint uNibble) => uNibble > 15 ? "-" : uNibble.ToString("X", CultureInfo.InvariantCulture);
}
