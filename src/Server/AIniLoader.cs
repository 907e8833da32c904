/*
 * Keeps the values that were read or set apart from the defaults, and looks them up in that order.
 * Loading adds to what is there, and OnSaveBack writes both sets to the file last given to
 * LoadIniFile. Comments are skipped on reading, so saving drops them.
 */
using System.Globalization;
using System.Text;

namespace Server;

/// <summary>Settings in a text file of "key=value" lines. Saving writes the defaults along, so that people see what can be set.</summary>
public sealed class AIniLoader
{
    readonly OrderedDictionary<string, string> dIniNodes = [];
    readonly OrderedDictionary<string, string> dDefaultValues = [];
    string fileName = "";

    public void LoadIniFile(string sFileName)
    {
        fileName = sFileName;
        if (!File.Exists(sFileName))
        {
            // GetFullPath gives a bare file name a directory too; without it the name would be
            // empty and CreateDirectory would throw.
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(sFileName))!);
            File.WriteAllText(sFileName, "");
        }

        foreach (var line in File.ReadLines(sFileName))
            Add(line);
    }

    public void LoadContext(string content)
    {
        foreach (var line in content.Split('\n'))
            Add(line);
    }

    public string OnGetValue(string sNodeName, string defaultValue = "") =>
        dIniNodes.TryGetValue(sNodeName, out var value) || dDefaultValues.TryGetValue(sNodeName, out value) ? value : defaultValue;

    /// <summary>
    /// A missing value and one that is no number both give -1, which a caller cannot tell from a
    /// stored -1.
    /// </summary>
    public int OnGetIntValue(string sNodeName) =>
        int.TryParse(OnGetValue(sNodeName), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : -1;

    public void OnSetValue(string sNodeName, string sValue) => dIniNodes[sNodeName] = sValue;

    public void OnSetValue(string sNodeName, int Value) => OnSetValue(sNodeName, Value.ToString(CultureInfo.InvariantCulture));

    public void OnSetDefaultValue(string key, string value) => dDefaultValues[key] = value;

    public void OnSetDefaultValue(string key, int value) => OnSetDefaultValue(key, value.ToString(CultureInfo.InvariantCulture));

    /// <summary>Written beside and swapped in, so that a crash leaves the old file.</summary>
    public void OnSaveBack()
    {
        var text = new StringBuilder();
        // A default is written only where no value is set, so no key appears twice. That matters,
        // since Add throws on a repeated key at the next load.
        foreach (var (key, value) in dIniNodes.Concat(dDefaultValues.Where(pair => !dIniNodes.ContainsKey(pair.Key))))
            text.Append(key).Append('=').Append(value).Append('\n');
        File.WriteAllText(fileName + ".new", text.ToString());
        File.Move(fileName + ".new", fileName, overwrite: true);
    }

    void Add(string line)
    {
        if (line.StartsWith("//", StringComparison.Ordinal) || line.StartsWith('#'))
            return;
        // Splits at the first "=" only: "a=b=c" gives the key a and the value "b=c". A line
        // without "=" is refused.
        if (line.Split('=', 2) is not [var key, var value])
            throw new InvalidDataException($"Invalid line {line}");
        dIniNodes.Add(key, value);
    }
}
