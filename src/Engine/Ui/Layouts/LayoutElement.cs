namespace Engine.Ui.Layouts;

/// <summary>One element of a layout with all parts resolved: what to build, with which values, and where it was written.</summary>
public sealed class LayoutElement
{
    readonly Dictionary<string, KeyValuePair<string, int>> places = new Dictionary<string, KeyValuePair<string, int>>();

    public LayoutElement(string type, string file, int line)
    {
        Type = type;
        File = file;
        Line = line;
    }

    public string Type { get; }
    public string File { get; }
    public int Line { get; }
    public List<KeyValuePair<string, string>> Attributes { get; } = new List<KeyValuePair<string, string>>();
    public List<LayoutElement> Children { get; } = new List<LayoutElement>();

    public string? this[string attribute]
    {
        get
        {
            foreach (var pair in Attributes)
                if (pair.Key == attribute)
                    return pair.Value;
            return null;
        }
    }

    /// <summary>Replaces an inherited value or adds a new one.</summary>
    /// <param name="file">Where its author wrote it, which for a value given to a part is not where the element stands.</param>
    public void Set(string attribute, string value, string file, int line)
    {
        if (file == File && line == Line)
            places.Remove(attribute);
        else
            places[attribute] = new KeyValuePair<string, int>(file, line);
        Attributes.RemoveAll(p => p.Key == attribute);
        Attributes.Add(new KeyValuePair<string, string>(attribute, value));
    }

    public LayoutException Error(string message) => new LayoutException(File, Line, message);

    public LayoutException Error(string attribute, string message) =>
        places.TryGetValue(attribute, out var place) ? new LayoutException(place.Key, place.Value, message) : Error(message);
}

/// <summary>A fault in a layout file, told with its place.</summary>
public sealed class LayoutException : Exception
{
    public LayoutException(string file, int line, string message) : base($"{file}({line}): {message}")
    {
        File = file;
        Line = line;
        Fault = message;
    }

    public string File { get; }
    public int Line { get; }
    public string Fault { get; }

    /// <summary>The way through the builder tells nobody who edits a layout anything.</summary>
    public override string ToString() => Message;
}
