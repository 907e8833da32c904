using System.Globalization;
using System.Text.RegularExpressions;
using MoonSharp.Interpreter;
using Tools.Build;
using Tools.Tables;

namespace Tools.Checks;

/// <summary>Finds scripts that cannot be read: the game would go on without them, and only its log would tell.</summary>
static partial class ScriptChecks
{
    public static IEnumerable<ContentFault> Run(ContentFolder content)
    {
        foreach (var file in content.Files("lua", "*.txt"))
        {
            ContentFault? fault = null;
            try
            {
                new Script().LoadString(File.ReadAllText(file));
            }
            catch (SyntaxErrorException error)
            {
                var line = int.Parse(Place().Match(error.DecoratedMessage).Groups[1].Value, CultureInfo.InvariantCulture);
                fault = new(content.Named(file), line, error.Message);
            }

            if (fault is not null)
                yield return fault;
        }
    }

    /// <summary>Line and columns, as in "chunk_1:(2,10-14): ...".</summary>
    [GeneratedRegex("\\((\\d+)")]
    private static partial Regex Place();
}
