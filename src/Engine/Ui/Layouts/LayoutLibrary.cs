using Engine.Scene;

namespace Engine.Ui.Layouts;

/// <summary>Builds layouts by path and keeps what it has read until a file changes.</summary>
public sealed class LayoutLibrary
{
    readonly Func<string, string?> read;
    readonly Func<IEnumerable<string>> themes;
    readonly Dictionary<string, LayoutElement> parsed = new(StringComparer.OrdinalIgnoreCase);
    LayoutParts parts = new();

    /// <param name="read">A layout file's text by its path without ending; null when there is none.</param>
    /// <param name="themes">Finds the paths of the files with shared parts and styles.</param>
    public LayoutLibrary(LayoutTypes types, Texts texts, Func<string, string?> read, Func<IEnumerable<string>> themes)
    {
        (this.read, this.themes) = (read, themes);
        Types = types;
        Builder = new(types, texts) { Named = name => parts.Names.GetValueOrDefault(name) };
        Reload();
    }

    public LayoutTypes Types { get; }
    public LayoutBuilder Builder { get; }

    /// <summary>Raised after files changed; whoever shows a layout builds it anew.</summary>
    public event Action? Changed;

    public bool Has(string path) => parsed.ContainsKey(path) || read(path) is not null;

    /// <summary>Throws a <see cref="LayoutException"/> that names file and line when the layout is faulty.</summary>
    public Node Build(string path, Node? parent) => Builder.Build(Parse(path), parent);

    public void Reload()
    {
        var fresh = new LayoutParts();
        foreach (var theme in themes())
            fresh.AddTheme(theme + ".xml", read(theme) ?? throw new FileNotFoundException($"There is no theme {theme}"));
        parts = fresh;
        parsed.Clear();
        Changed?.Invoke();
    }

    LayoutElement Parse(string path)
    {
        if (!parsed.TryGetValue(path, out var element))
            parsed.Add(path, element = parts.Parse(path + ".xml", read(path) ?? throw new FileNotFoundException($"There is no layout {path}")));
        return element;
    }
}
