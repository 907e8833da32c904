using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Engine.Ui.Layouts;

/// <summary>
/// Reads layout files and resolves their parts. A part is a piece of layout with parameters, used like an element:
/// values that are its parameters go where it names them in braces, all others to its outermost element, and what
/// stands inside the use goes to its slots. The build uses this same code to make the typed members.
/// </summary>
public sealed class LayoutParts
{
    // {name}, or {name:0.5} for a share of a number.
    static readonly Regex Parameter = new Regex(@"\{(\w+)(?::([\d.]+))?\}", RegexOptions.CultureInvariant);

    readonly Dictionary<string, Part> parts = new Dictionary<string, Part>();
    readonly Dictionary<string, XElement> styles = new Dictionary<string, XElement>();
    readonly HashSet<string> known = new HashSet<string>();

    /// <summary>Named values such as colours that attributes may use instead of their literal form.</summary>
    public Dictionary<string, string> Names { get; } = new Dictionary<string, string>();

    /// <summary>Takes in a file of shared parts, styles and names.</summary>
    public void AddTheme(string file, string text)
    {
        foreach (var element in Read(file, text).Elements())
        {
            var name = (string?)element.Attribute("name") ?? throw Error(file, element, $"<{element.Name}> needs a name");
            if (!known.Add($"{element.Name} {name}"))
                throw Error(file, element, $"there is already a {element.Name} {name}");
            switch (element.Name.LocalName)
            {
                case "Part":
                    if (element.Elements().Count() != 1)
                        throw Error(file, element, $"part {name} needs exactly one outermost element");
                    parts[name] = new Part(file, element);
                    break;
                case "Style":
                    styles[name] = element;
                    break;
                case "Name":
                    Names[name] = (string?)element.Attribute("value") ?? throw Error(file, element, $"{name} needs a value");
                    break;
                default:
                    throw Error(file, element, $"<{element.Name}> is neither Part, Style nor Name");
            }
        }
    }

    public LayoutElement Parse(string file, string text) => Expand(file, Read(file, text), null, 0);

    static XElement Read(string file, string text)
    {
        try
        {
            return XDocument.Parse(text, LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException error)
        {
            throw new LayoutException(file, error.LineNumber, error.Message);
        }
    }

    LayoutElement Expand(string file, XElement source, Use? use, int depth)
    {
        var type = source.Name.LocalName;
        if (depth > 40)
            throw Error(file, source, $"<{type}> contains itself");
        if (parts.TryGetValue(type, out var part))
            return ExpandPart(file, source, part, use, depth);

        var element = new LayoutElement(type, file, ((IXmlLineInfo)source).LineNumber);
        foreach (var pair in Attributes(file, source, use))
            Set(element, pair, file, source, use);
        AddChildren(element, file, source.Elements(), use, depth);
        return element;
    }

    LayoutElement ExpandPart(string file, XElement source, Part part, Use? outer, int depth)
    {
        var values = new Dictionary<string, string>(part.Defaults);
        var rest = new List<KeyValuePair<string, string>>();
        foreach (var pair in Attributes(file, source, outer))
            if (values.ContainsKey(pair.Key))
                values[pair.Key] = pair.Value;
            else
                rest.Add(pair);

        var use = new Use(values, file, source, outer);
        var element = Expand(part.File, part.Content, use, depth + 1);
        foreach (var pair in rest)
            Set(element, pair, file, source, outer);
        foreach (var child in source.Elements())
            if (!use.Taken.Contains(child))
                throw Error(file, child, $"{source.Name} has no slot{((string?)child.Attribute("slot") is { } slot ? $" \"{slot}\"" : "")} for <{child.Name}>");
        return element;
    }

    void AddChildren(LayoutElement element, string file, IEnumerable<XElement> children, Use? use, int depth)
    {
        foreach (var child in children)
        {
            // An element whose condition is an empty parameter is left out: a window without a title has no ribbon.
            if (child.Attribute("if") is { } condition && Fill(file, child, condition.Value, use) is "" or "false" or "0")
                continue;
            if (child.Attribute("unless") is { } exception && Fill(file, child, exception.Value, use) is not ("" or "false" or "0"))
                continue;
            if (child.Name.LocalName != "Slot")
            {
                element.Children.Add(Expand(file, child, use, depth + 1));
                continue;
            }

            if (use is null)
                throw Error(file, child, "a slot makes sense only inside a part");
            var slot = (string?)child.Attribute("name");
            var given = use.Source.Elements().Where(e => (string?)e.Attribute("slot") == slot).ToList();
            use.Taken.UnionWith(given);
            AddChildren(element, use.File, given, use.Outer, depth + 1);
            if (given.Count == 0)
                AddChildren(element, file, child.Elements(), use, depth + 1);
        }
    }

    IEnumerable<KeyValuePair<string, string>> Attributes(string file, XElement source, Use? use)
    {
        if (source.Attribute("style") is { } named)
            foreach (var style in Fill(file, source, named.Value, use).Split(' '))
            {
                if (!styles.TryGetValue(style, out var values))
                    throw Error(file, source, $"there is no style {style}");
                foreach (var attribute in values.Attributes().Where(a => a.Name.LocalName != "name"))
                    yield return new KeyValuePair<string, string>(attribute.Name.LocalName, attribute.Value);
            }

        foreach (var attribute in source.Attributes())
        {
            if (attribute.Name.LocalName is "style" or "slot" or "if" or "unless")
                continue;
            // What a part passes on but its user did not give stays unset.
            var value = Fill(file, source, attribute.Value, use);
            if (value != "" || attribute.Value == "")
                yield return new KeyValuePair<string, string>(attribute.Name.LocalName, value);
        }
    }

    /// <summary>A value that only passes through parts belongs to the line that gave it.</summary>
    static void Set(LayoutElement element, KeyValuePair<string, string> pair, string file, XElement source, Use? use)
    {
        var written = source.Attribute(pair.Key);
        while (use is not null && written is not null && written.Value.Contains("{")
            && Parameter.Match(written.Value) is { Success: true } passed && use.Source.Attribute(passed.Groups[1].Value) is { } given)
        {
            (file, source, written) = (use.File, use.Source, given);
            use = use.Outer;
        }

        element.Set(pair.Key, pair.Value, file, ((IXmlLineInfo)source).LineNumber);
    }

    static string Fill(string file, XElement source, string text, Use? use)
    {
        return use is null ? text : Parameter.Replace(text, Value);

        string Value(Match match)
        {
            if (!use.Values.TryGetValue(match.Groups[1].Value, out var value))
                throw Error(file, source, $"the part has no parameter {match.Groups[1].Value}");
            if (!match.Groups[2].Success)
                return value;
            if (!double.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out var number))
                throw Error(file, source, $"{match.Groups[1].Value} has to be a number, not \"{value}\"");
            return (number * double.Parse(match.Groups[2].Value, CultureInfo.InvariantCulture)).ToString("0.##", CultureInfo.InvariantCulture);
        }
    }

    static LayoutException Error(string file, XElement element, string message) =>
        new LayoutException(file, ((IXmlLineInfo)element).LineNumber, message);

    sealed class Part
    {
        public Part(string file, XElement element)
        {
            File = file;
            Content = element.Elements().Single();
            foreach (var attribute in element.Attributes().Where(a => a.Name.LocalName != "name"))
                Defaults[attribute.Name.LocalName] = attribute.Value;
        }

        public string File { get; }
        public XElement Content { get; }
        public Dictionary<string, string> Defaults { get; } = new Dictionary<string, string>();
    }

    /// <summary>One use of a part: its values, and the elements that go into its slots.</summary>
    sealed class Use
    {
        public Use(Dictionary<string, string> values, string file, XElement source, Use? outer)
        {
            Values = values;
            File = file;
            Source = source;
            Outer = outer;
        }

        public Dictionary<string, string> Values { get; }
        public string File { get; }
        public XElement Source { get; }
        public Use? Outer { get; }
        public HashSet<XElement> Taken { get; } = new HashSet<XElement>();
    }
}
