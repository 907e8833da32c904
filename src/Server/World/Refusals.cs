using System.Collections.Concurrent;
using System.Reflection;
using Shared.Net.Packets;

namespace Server.World;

/// <summary>
/// Makes the answer to a command that cannot be served: empty, with a code that is no success, so that the client's prompt
/// closes and nothing pretends to have worked.
/// </summary>
public static class Refusals
{
    static readonly string[] ResultNames = ["eResult", "result", "iResult", "Result"];
    static readonly string[] Preferred = ["SystemError", "SysErr", "SystemErr", "Failed", "Fail", "Error"];

    static readonly ConcurrentDictionary<Type, (PropertyInfo Result, object Code)?> Codes = new();

    /// <param name="code">Takes the place of the failure code.</param>
    public static PacketBase Create(Type answer, int? code = null)
    {
        var packet = (PacketBase)Activator.CreateInstance(answer)!;
        if (Codes.GetOrAdd(answer, FindCode) is var (result, failure))
            result.SetValue(packet, code is not { } wanted ? failure : result.PropertyType.IsEnum ? Enum.ToObject(result.PropertyType, wanted) : wanted);
        return packet;
    }

    // A flag is false by itself; an enumeration and a number need a value.
    static (PropertyInfo, object)? FindCode(Type answer)
    {
        var result = answer.GetProperties().FirstOrDefault(p => p.PropertyType.IsEnum && p.PropertyType.Name is "EResult" or "EDTRewardResult")
            ?? ResultNames.Select(answer.GetProperty).FirstOrDefault(p => p is not null);
        if (result is null || result.PropertyType == typeof(bool))
            return null;
        if (!result.PropertyType.IsEnum)
            return result.PropertyType == typeof(int) ? (result, 1) : null;

        var names = Enum.GetNames(result.PropertyType);
        var failure = Preferred.FirstOrDefault(names.Contains) ?? names.FirstOrDefault(name => !name.Contains("Succ", StringComparison.OrdinalIgnoreCase));
        return failure is null ? null : (result, Enum.Parse(result.PropertyType, failure));
    }
}
