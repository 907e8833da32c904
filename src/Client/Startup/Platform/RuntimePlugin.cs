using System.Globalization;
using Shared.Util;

namespace Client.Startup.Platform;

/// <summary>
/// Functions of the platform that the game runs on, by name. A call never fails: what the platform cannot answer is logged,
/// and the caller gets nothing, false or 0.
/// </summary>
public static class RuntimePlugin
{
    /// <summary>Answers calls; set by the program that hosts the game.</summary>
    public static Func<string, IReadOnlyList<string>, object?>? Host { get; set; }

    public static void CallFunctionNoReturn(string function, params object[] args) => Call<object?>(function, args, null);

    public static string CallFunctionReturnString(string function, params object[] args) => Call(function, args, "");

    public static bool CallFunctionReturnBool(string function, params object[] args) => Call(function, args, false);

    public static int CallFunctionReturnInt(string function, params object[] args) => Call(function, args, 0);

    public static float CallFunctionReturnFloat(string function, params object[] args) => Call(function, args, 0f);

    public static long CallFunctionReturnLong(string function, params object[] args) => Call(function, args, 0L);

    static T Call<T>(string function, object[] args, T otherwise)
    {
        try
        {
            var host = Host ?? throw new PlatformNotSupportedException("There is no platform");
            return host(function, [.. args.Select(Text)]) is T answer ? answer : otherwise;
        }
        catch (Exception error)
        {
            AOutput.LogError($"Call function {function} failed. {error.Message}");
            return otherwise;
        }
    }

    static string Text(object value) => value is bool yes ? yes ? "true" : "false" : Convert.ToString(value, CultureInfo.InvariantCulture)!;
}
