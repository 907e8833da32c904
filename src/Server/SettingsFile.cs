using System.Globalization;

namespace Server;

/// <summary>The settings as people write them. A line that cannot be meant is named, and the usual value holds.</summary>
public static class SettingsFile
{
    const int HighestPort = 65535;

    /// <summary>Clients look for the web services at their port, and nobody plays without a link.</summary>
    static readonly string[] Needed = ["webPort", "links"];

    /// <param name="settings">Knows every setting by its usual value; where that is a number, only a number can be meant.</param>
    public static void Load(AIniLoader settings, string file, TextWriter complaints)
    {
        if (!File.Exists(file))
            settings.LoadIniFile(file);
        var seen = new HashSet<string>();
        foreach (var (index, line) in File.ReadLines(file).Select(static line => line.Trim()).Index())
        {
            if (line.Length == 0 || line.StartsWith('#') || line.StartsWith("//", StringComparison.Ordinal))
                continue;
            var parts = line.Split('=', 2, StringSplitOptions.TrimEntries);
            if (FaultOf(parts) is { } fault)
            {
                complaints.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{Path.GetFileName(file)}, line {index + 1} is left out: {fault}."));
                continue;
            }

            seen.Add(parts[0]);
            settings.LoadContext($"{parts[0]}={parts[1]}");
        }

        string? FaultOf(string[] parts)
        {
            const string unknown = "\0";
            var usual = settings.OnGetValue(parts[0], unknown);
            return parts.Length < 2 ? $"\"{parts[0]}\" has no value"
                : usual == unknown ? $"there is no setting \"{parts[0]}\""
                : seen.Contains(parts[0]) ? $"\"{parts[0]}\" was set before"
                : !int.TryParse(usual, CultureInfo.InvariantCulture, out _) ? null
                : !int.TryParse(parts[1], CultureInfo.InvariantCulture, out var number) || number < 0 || number == 0 && Needed.Contains(parts[0]) || number > HighestPort && parts[0].EndsWith("port", StringComparison.OrdinalIgnoreCase)
                    ? $"\"{parts[1]}\" is no value for \"{parts[0]}\""
                : null;
        }
    }
}
