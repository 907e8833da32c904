using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;

namespace Engine.Ui;

/// <summary>
/// The content of a <see cref="Scroll"/> with more rows than are worth building: the few that leave the view
/// are filled again for those that enter it.
/// </summary>
public sealed class LongList : Component
{
    readonly List<(Node Node, object Item, int Index)> rows = [];
    Func<object> build = static () => throw new InvalidOperationException("The list was not filled");
    Action<object, int> fill = static (_, _) => { };
    int count;

    public float RowHeight { get; set; } = 60;
    public float Spacing { get; set; }

    /// <summary>Shows these items. Call it again when any of them changed.</summary>
    public void Fill<TRow, TItem>(Template<TRow> template, IReadOnlyList<TItem> items, Action<TRow, TItem> show) where TRow : class
    {
        build = () => template.New(Node);
        fill = (row, index) => show((TRow)row, items[index]);
        count = items.Count;
        Node.AddRect().Height = MathF.Max(count * Pitch - Spacing, 0);
        for (var i = 0; i < rows.Count; i++)
            rows[i] = rows[i] with { Index = -1 };
        Update();
    }

    protected override void LateUpdate(Time time) => Update();

    float Pitch => RowHeight + Spacing;

    void Update()
    {
        if (Node.Rect is not { } content || Node.Parent?.Rect is not { } view)
            return;
        var scrolled = Node.Position.Y + content.Max.Y - view.Max.Y;
        var first = Math.Clamp((int)((scrolled + Spacing) / Pitch), 0, count);
        var end = Math.Clamp((int)MathF.Ceiling((scrolled + view.Size.Y) / Pitch), first, count);
        for (var index = first; index < end; index++)
            if (!Shows(index))
                Show(index, first, end);
        for (var i = 0; i < rows.Count; i++)
            rows[i].Node.Active = rows[i].Index >= first && rows[i].Index < end;
    }

    bool Shows(int index)
    {
        foreach (var row in rows)
            if (row.Index == index)
                return true;
        return false;
    }

    void Show(int index, int first, int end)
    {
        var free = rows.FindIndex(r => r.Index < first || r.Index >= end);
        if (free < 0)
        {
            var item = build();
            free = rows.Count;
            rows.Add((item as Node ?? ((Component)item).Node, item, index));
        }

        var row = rows[free] = rows[free] with { Index = index };
        var rect = row.Node.AddRect();
        rect.AnchorMin = new(0, 1);
        rect.AnchorMax = Vector2.One;
        rect.Pivot = new(0.5f, 1);
        rect.SizeDelta = new(0, RowHeight);
        rect.AnchoredPosition = new(0, -index * Pitch);
        row.Node.Active = true;
        fill(row.Item, index);
    }
}
