using System.Globalization;
using Shared.Util;

namespace Client.Startup;

/// <summary>Functions of the platform that the game runs on, by name. A platform without one answers with nothing.</summary>
public static partial class RuntimePlugin
{
    /// <summary>Answers calls; set by the program that hosts the game.</summary>
    public static Func<string, IReadOnlyList<string>, object?>? Host { get; set; }

    public static void CallFunctionNoReturn(string function, params object[] args) => Call(function, args);

    public static string CallFunctionReturnString(string function, params object[] args) => Call(function, args) as string ?? "";

    static object? Call(string function, object[] args)
    {
        try
        {
            return Host?.Invoke(function, [.. args.Select(arg => arg is bool yes ? yes ? "true" : "false" : Convert.ToString(arg, CultureInfo.InvariantCulture) ?? "")]);
        }
        catch (Exception error)
        {
            AOutput.LogError($"Call function {function} failed. {error.Message}");
            return null;
        }
    }
}
