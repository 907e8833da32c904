using System.Globalization;

namespace Server.Net;

/// <summary>Every link takes one of the files that the process may have open, and without any free one the server ends.</summary>
static class OpenFiles
{
    // The runtime, the worlds and their libraries.
    const int Reserved = 300;
    const int Fewest = 20;

    /// <summary>How many links each of some listeners may have, whatever was wished for.</summary>
    public static int Share(int listeners, int wished) => Math.Min(wished, Math.Max((Allowed() - Reserved) / listeners, Fewest));

    static int Allowed()
    {
        const string limits = "/proc/self/limits", name = "Max open files";
        var line = File.Exists(limits) ? File.ReadLines(limits).FirstOrDefault(static line => line.StartsWith(name, StringComparison.Ordinal)) : null;
        return int.TryParse(line?[name.Length..].Split(' ', StringSplitOptions.RemoveEmptyEntries)[0], CultureInfo.InvariantCulture, out var count) ? count : int.MaxValue;
    }
}
