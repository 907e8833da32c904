using Engine.Ui.Layouts;
using Tools.Build;
using Tools.Tables;

namespace Tools.Checks;

/// <summary>Finds layouts that cannot be read and names in them that lead nowhere.</summary>
sealed class LayoutChecks(ContentFolder content, AssetIndex? assets, IReadOnlySet<string> texts)
{
    readonly HashSet<ContentFault> faults = [];
    readonly LayoutParts parts = new();

    public IReadOnlyCollection<ContentFault> Run()
    {
        var themes = content.Files("ui/theme", "*.xml");
        foreach (var theme in themes)
            Try(theme, parts.AddTheme);
        foreach (var layout in content.Files("ui", "*.xml").Except(themes))
            Try(layout, (file, text) => Check(parts.Parse(file, text)));
        return faults;
    }

    void Try(string path, Action<string, string> read)
    {
        try
        {
            read(content.Named(path), File.ReadAllText(path));
        }
        catch (LayoutException error)
        {
            faults.Add(new(error.File, error.Line, error.Fault));
        }
    }

    void Check(LayoutElement element)
    {
        foreach (var (name, value) in element.Attributes)
        {
            if (value.StartsWith('@') && value.Length > 1 && !texts.Contains(value[1..]))
                faults.Add(new(element.File, element.Line, $"{name}: there is no text {value[1..]}"));
            if (assets is not null && assets.IsPath(value) && !assets.Has(value))
                faults.Add(new(element.File, element.Line, $"{name}: there is no {value}"));
        }

        foreach (var child in element.Children)
            Check(child);
    }
}
