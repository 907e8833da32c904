/*
 * Runs commands typed as lines of text. Handlers are registered under a name; run reads line after
 * line and OnParseCmd picks the handler by the first word, in lower case. Unknown commands, help
 * and errors are all written through log to Output.
 */
using System.Text;

namespace Client.App;

/// <summary>A text console for developers: one command a line, whatever the case.</summary>
public class ConsoleCmdBase
{
    /// <param name="words">The whole line, the command first.</param>
    public delegate void CmdFuncion(string[] words);

    readonly Dictionary<string, CmdFuncion> dFunctions = [];
    /// <summary>
    /// Keeps names as they were spelled and in order of registration, for the help text; dFunctions
    /// holds the lower-case keys used for lookup.
    /// </summary>
    readonly OrderedDictionary<string, string> dFunctionsDes = [];

    public ConsoleCmdBase()
    {
        RegistConsoleCmd("?", OnHelp, "列出所有控制台项");
        RegistConsoleCmd("Help", OnHelp, "列出所有控制台项");
        RegistConsoleCmd("clr", static _ => { });
    }

    /// <summary>Where lines go; the console unless set.</summary>
    public TextWriter Output { get; init; } = Console.Out;

    public void RegistConsoleCmd(string sCmd, CmdFuncion cf, string sDes = "")
    {
        // Add throws for a name already taken, and the lower-case key below extends that to names
        // differing only in case. A name with a space could never be matched, since OnParseCmd
        // cuts there.
        dFunctionsDes.Add(sCmd, sDes);
        dFunctions.Add(sCmd.ToLowerInvariant(), cf);
    }

    /// <summary>Takes commands until the input ends. One that fails is reported.</summary>
    public void run(TextReader? input = null)
    {
        input ??= Console.In;
        while (input.ReadLine() is { } line)
        {
            try
            {
                // Caught for each line, so a failing command does not end the loop.
                OnParseCmd(line);
            }
            catch (Exception error)
            {
                log($">>>>>>>>\n{error.Message}\n{error.StackTrace}\n<<<<<<<<");
            }
        }
    }

    public void OnParseCmd(string scmd)
    {
        // Repeated spaces yield empty words: "add  5" becomes "add", "", "5". A line that starts
        // with a space has an empty command and is ignored like a blank one.
        var words = scmd.Split(' ');
        var command = words[0].ToLowerInvariant();
        if (command == "")
            return;
        if (dFunctions.TryGetValue(command, out var function))
            function(words);
        else
            log($"Not registed cmd:{command}");
    }

    public string GetCmdHelp()
    {
        var help = new StringBuilder("控制台命令不区分大小写。\n");
        foreach (var (command, description) in dFunctionsDes)
            help.Append(command).Append('\t').Append(description).Append('\n');
        return help.ToString();
    }

    public void log(string sLog) => Output.WriteLine(sLog);

    void OnHelp(string[] words) => log(GetCmdHelp());
}
