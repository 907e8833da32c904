namespace Shared.Util;

/// <summary>Settings from lines of the form key=value; lines that start with "#" are comments.</summary>
public sealed class Property
{
    public const string dot = "=";
    public const string ignore = "#";

    readonly Dictionary<string, string> keyAndValue = [];

    /// <summary>Reads a file, in which keys and values may contain blanks.</summary>
    public Property(Stream? stream)
    {
        if (stream == null)
            return;

        using var reader = new StreamReader(stream, leaveOpen: true);
        while (reader.ReadLine() is { } line)
            Add(line);
    }

    /// <summary>Reads a text, in which blanks have no meaning.</summary>
    public Property(string? concent)
    {
        foreach (var line in (concent ?? "").Split('\n'))
            Add(line.Replace(" ", "").Replace("\r", ""));
    }

    public bool HasString(string key) => keyAndValue.ContainsKey(key);

    public string GetString(string key, string preset) =>
        keyAndValue.TryGetValue(key, out var value) ? value.Replace("\\n", "\n") : preset;

    public void SetString(string key, string value) => keyAndValue[key] = value;

    void Add(string line)
    {
        if (line == "" || line.StartsWith(ignore, StringComparison.Ordinal))
            return;
        if (line.Split(dot, 2) is not [var key, var value])
            throw new ArgumentOutOfRangeException(nameof(line), $"There is a line without \"{dot}\" after {keyAndValue.Count} settings.");
        keyAndValue[key.Trim()] = value.Trim();
    }
}
