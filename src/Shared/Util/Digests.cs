using System.Security.Cryptography;
using System.Text;

namespace Shared.Util;

public static class MD5String
{
    public static string Hash32(string sInput) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(sInput)));
}

public static class Encrypter
{
    public static class MD5
    {
        /// <summary>The digest as 32 digits, or its middle 16 for any other <paramref name="stype"/>.</summary>
        /// <remarks>Feeds one byte for each character, so characters above 255 are refused.</remarks>
        public static string Encrypt(string sMessage, int stype)
        {
            var bytes = Array.ConvertAll(sMessage.ToCharArray(), character => checked((byte)character));
            var digits = Convert.ToHexStringLower(System.Security.Cryptography.MD5.HashData(bytes));
            return stype == 32 ? digits : digits[8..24];
        }
    }

    public static class MyMD5
    {
        public static string Encrypt(string sMessage, int stype) => MD5.Encrypt(sMessage, stype);
    }
}

public static class SignHelper
{
    public static string HmacSha1(string text, string key) => Convert.ToBase64String(Mac(text, key));

    /// <summary>The code as a byte array, or as lower-case hexadecimal text.</summary>
    public static object hash_hmac(string signatureString, string secretKey, bool raw_output = false)
    {
        var mac = Mac(signatureString, secretKey);
        return raw_output ? mac : Convert.ToHexStringLower(mac);
    }

    static byte[] Mac(string text, string key) => HMACSHA1.HashData(Encoding.UTF8.GetBytes(key), Encoding.UTF8.GetBytes(text));
}

public static class ByteToHexStr
{
    public static string DoConvert(byte[]? bytes) => Convert.ToHexString(bytes ?? []);
}
