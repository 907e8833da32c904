using System;
using System.Collections.Generic;

namespace Engine.Ui.Layouts;

/// <summary>One element of a layout with all parts resolved: what to build, with which values, and where it was written.</summary>
public sealed class LayoutElement
{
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
    public void Set(string attribute, string value)
    {
        Attributes.RemoveAll(p => p.Key == attribute);
        Attributes.Add(new KeyValuePair<string, string>(attribute, value));
    }

    public LayoutException Error(string message) => new LayoutException(File, Line, message);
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
}
