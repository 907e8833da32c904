/*
 * Turns lines of text into calls of registered handlers: run reads a line, and OnParseCmd finds
 * the handler by the first word and passes it all words, that name included. Handlers and help
 * texts sit in two collections that RegistConsoleCmd fills together.
 */
namespace Shared.Util;

/// <summary>Runs commands that somebody types, whatever their case.</summary>
public class AConsoleBase(TextReader input, TextWriter output)
{
    public delegate void CmdFuncion(string[] sCmds);

    readonly Dictionary<string, CmdFuncion> dFunctions = new(StringComparer.OrdinalIgnoreCase);
    readonly OrderedDictionary<string, string> dFunctionsDes = [];

    public AConsoleBase() : this(Console.In, Console.Out)
    {
    }

    public void RegistHelp()
    {
        RegistConsoleCmd("?", _ => log(GetCmdHelp()), "列出所有控制台项");
        RegistConsoleCmd("Help", _ => log(GetCmdHelp()), "列出所有控制台项");
    }

    public void RegistConsoleCmd(string sCmd, CmdFuncion cf, string sDes = "")
    {
        // Throws on a name that is taken in any case, before the help text is added, so both
        // collections stay in step.
        dFunctions.Add(sCmd, cf);
        dFunctionsDes.Add(sCmd, sDes);
    }

    /// <summary>Reads until the input ends.</summary>
    public void run()
    {
        while (input.ReadLine() is { } line)
        {
            try
            {
                OnParseCmd(line);
            }
            catch (Exception error)
            {
                // A command that throws is reported, and the loop goes on to the next line.
                log($">>>>>>>>\n{error.Message}\n{error.StackTrace}\n<<<<<<<<");
            }
        }
    }

    public void OnParseCmd(string scmd)
    {
        var words = scmd.Split(' ');
        // A blank line or a leading space gives an empty first word.
        if (words[0].Length == 0)
            return;
        if (dFunctions.TryGetValue(words[0], out var function))
            function(words);
        else
            log($"Not registed cmd:{words[0].ToLowerInvariant()}");
    }

    public string GetCmdHelp() =>
        "控制台命令不区分大小写。\n" + string.Join('\n', dFunctionsDes.Select(command => $"{command.Key}\t{command.Value}"));

    public void log(string sLog) => output.WriteLine(sLog);
}
