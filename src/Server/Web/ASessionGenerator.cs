using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Shared.Util;

namespace Server.Web;

/// <summary>Codes that a server hands out and recognises later without storing them.</summary>
public static class ASessionGenerator
{
    /// <summary>The secret in every code. Unless the server has one of its own, codes hold until it ends.</summary>
    public static string session_auth_key { get; set; } = RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>A code that grows old with its session number.</summary>
    public static string generate(int intArg, string strArg, int iSessionArg) =>
        MD5String.Hash32(string.Create(CultureInfo.InvariantCulture, $"{intArg}{strArg}{iSessionArg}{session_auth_key}"));

    public static string generate_still_session(int intArg, string strArg) =>
        MD5String.Hash32(string.Create(CultureInfo.InvariantCulture, $"{intArg}{strArg}{session_auth_key}"));

    /// <summary>
    /// Whether this is the code of a session number near the present one: of up to <paramref name="argLimit"/> earlier ones, which
    /// wrap at <paramref name="limitRange"/>, or as many later ones.
    /// </summary>
    public static bool check_session(string session, int intArg, string strArg, int iSessionArg, int argLimit, int limitRange)
    {
        for (var i = 0; i <= argLimit; i++)
            if (Is(argLimit > 0 && limitRange != 0 ? (iSessionArg + limitRange - i) % limitRange : iSessionArg - i))
                return true;
        for (var i = 1; i <= argLimit; i++)
            if (Is(iSessionArg + i))
                return true;
        return false;

        bool Is(int number) => CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(session), Encoding.UTF8.GetBytes(generate(intArg, strArg, number)));
    }
}
