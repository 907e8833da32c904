/*
 * Runs a text console on the process's standard streams or on a given reader and writer,
 * registering help before `clr`.
 */
using Shared.Util;

namespace Client.App.Developer;

/// <summary>The client's text console.</summary>
public class ConsoleCmdBase : AConsoleBase
{
    public ConsoleCmdBase() : this(Console.In, Console.Out)
    {
    }

    public ConsoleCmdBase(TextReader input, TextWriter output) : base(input, output)
    {
        RegistHelp();
        RegistConsoleCmd("clr", static _ => { });
    }
}
