using System.Text;

namespace Shared.Util;

/// <summary>CRC-16/XMODEM: the id of every packet class and the key of every parameter is this checksum of its name.</summary>
public static class CRC
{
    static readonly ushort[] CRC16Table = BuildTable();

    public static int CRC16(string str)
    {
        var bytes = Encoding.ASCII.GetBytes(str);
        return CRC16(bytes, bytes.Length);
    }

    public static int CRC16(byte[] dat, int count) => CRC16(dat, 0, count);

    /// <summary>Whether bytes 3 and 4 carry the checksum of bytes 1 and 2.</summary>
    public static bool Check(byte[] portData) => CRC16(portData, 1, 2) == (portData[3] << 8 | portData[4]);

    public static bool Check(string str) => Check(Encoding.ASCII.GetBytes(str));

    static int CRC16(byte[] data, int start, int count)
    {
        var crc = 0;
        for (var i = start; i < start + count; i++)
            crc = CRC16Table[crc >> 8 ^ data[i]] ^ crc << 8 & 0xFFFF;
        return crc;
    }

    static ushort[] BuildTable()
    {
        var table = new ushort[256];
        for (var i = 0; i < table.Length; i++)
        {
            var crc = i << 8;
            for (var bit = 0; bit < 8; bit++)
                crc = (crc & 0x8000) != 0 ? crc << 1 ^ 0x1021 : crc << 1;
            table[i] = (ushort)crc;
        }

        return table;
    }
}
