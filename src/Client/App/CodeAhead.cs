using System.Reflection;
using System.Runtime.CompilerServices;
using Shared.Battle;
using Shared.Net.Packets;

namespace Client.App;

/// <summary>
/// Code is compiled when it first runs. That would be the moment in which a screen opens, or that of a fight's first blow, first
/// shot and first number, each for longer than a frame lasts, so a worker compiles it while the player is in the city.
/// </summary>
static class CodeAhead
{
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly string[] Needed = ["Client.Battle", "Client.Ui", "Shared.Battle"];
    static int hasBegun;

    public static void Compile()
    {
        if (Interlocked.Exchange(ref hasBegun, 1) == 0)
            new Thread(Run) { Name = nameof(CodeAhead), IsBackground = true, Priority = ThreadPriority.BelowNormal }.Start();
    }

    static void Run()
    {
        var types = new[] { typeof(CodeAhead).Assembly, typeof(BattleUnits).Assembly }.SelectMany(static assembly => assembly.GetTypes())
            .Where(static type => !type.ContainsGenericParameters && !type.IsSubclassOf(typeof(Delegate)) && Array.Exists(Needed, place => type.Namespace?.StartsWith(place, StringComparison.Ordinal) == true));
        foreach (var method in types.SelectMany(static type => type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own))))
            if (!method.IsAbstract && !method.ContainsGenericParameters && !method.Attributes.HasFlag(MethodAttributes.PinvokeImpl))
            {
                // What is only called through an interface, such as the steps of every routine, is passed over until it has an address.
                if (method is { IsVirtual: true, IsFinal: true })
                    method.MethodHandle.GetFunctionPointer();
                RuntimeHelpers.PrepareMethod(method.MethodHandle);
            }

        // The report of the first victory looks its packet up among all there are.
        RuntimeHelpers.RunClassConstructor(typeof(PacketCatalog).TypeHandle);
    }
}
