using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;

namespace Engine.Ui;

/// <summary>
/// More cells than are worth building, in one or several columns, as the content of a <see cref="Scroll"/> or a part of it:
/// the few that leave the view are filled again for those that enter it.
/// </summary>
public sealed class LongList : Component
{
    readonly List<(Node Node, object Item, int Index)> cells = [];
    Func<object> build = static () => throw new InvalidOperationException("The list was not filled");
    Action<object, int> fill = static (_, _) => { };
    int count;

    public int Columns { get; set; } = 1;

    /// <summary>Needed with several columns; a single one takes the whole width.</summary>
    public float ColumnWidth { get; set; }
    public float RowHeight { get; set; } = 60;
    public float Spacing { get; set; }
    public Edges Padding { get; set; }

    /// <summary>Shows these items. Call it again when any of them changed.</summary>
    public void Fill<TRow, TItem>(Template<TRow> template, IReadOnlyList<TItem> items, Action<TRow, TItem> show) where TRow : class
    {
        build = () => template.New(Node);
        fill = (row, index) => show((TRow)row, items[index]);
        count = items.Count;
        Node.AddRect().Height = MathF.Max(Lines * Pitch - Spacing, 0) + Padding.Total.Y;

        // What is in view keeps its cells: a finger may rest on one, or one still springs back from a press.
        for (var i = 0; i < cells.Count; i++)
            if (cells[i] is { Node.Active: true, Item: var item, Index: >= 0 and var index } && index < count)
                fill(item, index);
            else
                cells[i] = cells[i] with { Index = -1 };

        // Other parts of the content may stand above.
        Node.Stage?.Layout.Run();
        Update();
    }

    protected override void LateUpdate(Time time) => Update();

    float Pitch => RowHeight + Spacing;
    int Lines => (count + Columns - 1) / Columns;

    void Update()
    {
        if (Node is not { Rect: { } content, Parent: { } above })
            return;
        var top = Node.Position.Y + content.Max.Y;
        for (; above.Get<Scroll>() is null && above.Parent is { } next; above = next)
            top += above.Position.Y;
        if (above.Rect is not { } view)
            return;
        var scrolled = top - view.Max.Y - Padding.Top;
        var first = Math.Min(Math.Clamp((int)((scrolled + Spacing) / Pitch), 0, Lines) * Columns, count);
        var end = Math.Clamp((int)MathF.Ceiling((scrolled + view.Size.Y) / Pitch) * Columns, first, count);
        for (var index = first; index < end; index++)
            if (!Shows(index))
                Show(index, first, end);
        for (var i = 0; i < cells.Count; i++)
            cells[i].Node.Active = cells[i].Index >= first && cells[i].Index < end;
    }

    bool Shows(int index)
    {
        foreach (var cell in cells)
            if (cell.Index == index)
                return true;
        return false;
    }

    void Show(int index, int first, int end)
    {
        var free = cells.FindIndex(c => c.Index < first || c.Index >= end);
        if (free < 0)
        {
            var item = build();
            free = cells.Count;
            cells.Add((item as Node ?? ((Component)item).Node, item, index));
        }

        var cell = cells[free] = cells[free] with { Index = index };
        Place(cell.Node.AddRect(), index);
        cell.Node.Active = true;
        fill(cell.Item, index);
    }

    void Place(Rect rect, int index)
    {
        if (Columns > 1)
        {
            rect.Place(Axis.Horizontal, Padding.Left + index % Columns * (ColumnWidth + Spacing), ColumnWidth);
        }
        else
        {
            rect.AnchorMin = rect.AnchorMin with { X = 0 };
            rect.AnchorMax = rect.AnchorMax with { X = 1 };
            rect.SizeDelta = rect.SizeDelta with { X = -Padding.Left - Padding.Right };
            rect.AnchoredPosition = rect.AnchoredPosition with { X = MathHelper.Lerp(Padding.Left, -Padding.Right, rect.Pivot.X) };
        }

        rect.Place(Axis.Vertical, Padding.Top + index / Columns * Pitch, RowHeight);
    }
}
