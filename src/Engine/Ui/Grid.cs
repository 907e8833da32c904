using Microsoft.Xna.Framework;

namespace Engine.Ui;

/// <summary>Children in cells of one size, line by line from the upper left.</summary>
public sealed class Grid : LayoutGroup
{
    public Vector2 CellSize { get; set => Change(ref field, value); } = new(100);
    public Vector2 Spacing { get; set => Change(ref field, value); }

    /// <summary>Cells in a line; 0 for as many as fit.</summary>
    public int Columns { get; set => Change(ref field, value); }

    /// <summary>Number of lines where <see cref="Columns"/> is 0, for grids that grow sideways.</summary>
    public int Rows { get; set => Change(ref field, value); }

    protected override float Measure(Axis axis)
    {
        var count = CountChildren();
        var columns = axis == Axis.Horizontal && Columns == 0 && Rows == 0 ? count : ColumnsFor(count);
        var cells = axis == Axis.Horizontal ? columns : LinesFor(count, columns);
        return PaddingAlong(axis) + Length(axis, cells);
    }

    protected override void Arrange(Axis axis)
    {
        var count = CountChildren();
        var columns = ColumnsFor(count);
        var cells = axis == Axis.Horizontal ? Math.Min(count, columns) : LinesFor(count, columns);
        var start = StartOf(axis, Rect.Size.Along(axis) - PaddingAlong(axis) - Length(axis, cells));
        var cell = CellSize.Along(axis);
        var index = 0;
        foreach (var child in Node.ChildList)
        {
            if (!Takes(child))
                continue;
            var place = axis == Axis.Horizontal ? index % columns : index / columns;
            child.Rect!.Place(axis, start + place * (cell + Spacing.Along(axis)), cell);
            index++;
        }
    }

    float Length(Axis axis, int cells) => Math.Max(cells * (CellSize.Along(axis) + Spacing.Along(axis)) - Spacing.Along(axis), 0);

    int ColumnsFor(int count)
    {
        if (Columns > 0)
            return Columns;
        if (Rows > 0)
            return Math.Max(LinesFor(count, Rows), 1);
        // A hair of tolerance: a width computed from the cells must hold all of them.
        var fitting = (Rect.Size.X - Padding.Total.X + Spacing.X + 0.01f) / MathF.Max(CellSize.X + Spacing.X, 1);
        return Math.Max((int)fitting, 1);
    }

    static int LinesFor(int count, int perLine) => (count + perLine - 1) / perLine;
}
