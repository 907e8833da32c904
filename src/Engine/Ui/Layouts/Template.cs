using Engine.Scene;

namespace Engine.Ui.Layouts;

/// <summary>An element that is kept aside and built on demand, by default where it stands in the layout.</summary>
public sealed class Template<T> where T : class
{
    /// <summary>More than anybody looks through. Building them takes the time and the memory of whole screens.</summary>
    const int Most = 1000;

    readonly TemplateSource source;
    readonly List<(Node Node, T Item)> rows = [];

    internal Template(TemplateSource source) => this.source = source;

    /// <summary>What the last <see cref="Fill"/> has shown.</summary>
    public IEnumerable<T> Shown => rows.Where(static row => row.Node.Exists() && row.Node.Active).Select(static row => row.Item);

    public T New(Node? parent = null) => source.Build(parent ?? source.Home) is var (node, item) && item is T typed
        ? typed
        : throw new InvalidOperationException($"{node.Path} is a {item.GetType().Name}, not a {typeof(T).Name}");

    /// <summary>
    /// Shows one copy an item in the given order. Copies are kept and filled again, so that a list that
    /// changes a little costs little and keeps its scroll position. What may become long is a <see cref="LongList"/>.
    /// </summary>
    public void Fill<TItem>(IReadOnlyList<TItem> items, Action<T, TItem> fill)
    {
        rows.RemoveAll(static r => !r.Node.Exists());
        var count = Math.Min(items.Count, Most);
        while (rows.Count < count)
        {
            var (node, item) = source.Build(source.Home);
            rows.Add((node, (T)item));
        }

        for (var i = 0; i < rows.Count; i++)
        {
            rows[i].Node.Active = i < count;
            if (i < count)
                fill(rows[i].Item, items[i]);
        }
    }
}

/// <summary>What a template is built from.</summary>
sealed class TemplateSource(Node home, Func<Node?, (Node, object)> build)
{
    public Node Home { get; } = home;

    public (Node Node, object Item) Build(Node? parent) => build(parent);
}
