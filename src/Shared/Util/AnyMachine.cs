using System.Globalization;
using System.Runtime.CompilerServices;

namespace Shared.Util;

/// <summary>
/// Numbers in text look the same wherever a program runs. A Swedish, Arabic or Hebrew system writes another minus sign, which
/// nothing here could read again. The language that people see follows their system all the same.
/// </summary>
static class AnyMachine
{
#pragma warning disable CA2255 // Whoever uses this library is a program of this game or a test of it.
    [ModuleInitializer]
#pragma warning restore CA2255
    internal static void WriteNumbersAlike() => CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
}
