using Shared.Util;

namespace Shared.Battle.Field;

/// <summary>Says which character stands on which cell. Cells outside count as free, but nobody can be put there.</summary>
public sealed class BEXScript_Table
{
    const int Free = -1;

    readonly int[] mData;

    public BEXScript_Table(Int2 size)
    {
        column = size.field1;
        row = size.field2;
        mData = new int[column * row];
        Array.Fill(mData, Free);
    }

    public int column { get; }
    public int row { get; }

    public bool InTable(Int2 grid) => (uint)grid.field1 < (uint)column && (uint)grid.field2 < (uint)row;

    public int GetValue(Int2 grid) => InTable(grid) ? mData[grid.field2 * column + grid.field1] : Free;

    public bool SetValue(Int2 grid, int id)
    {
        if (!InTable(grid))
            return false;
        mData[grid.field2 * column + grid.field1] = id;
        return true;
    }

    /// <summary>Free, or taken by this very character.</summary>
    public bool CanSetValue(Int2 grid, int id) => GetValue(grid) is var holder && (holder == Free || holder == id);

    public bool RemoveValue(int id)
    {
        if (id < 0 || !mData.Contains(id))
            return false;
        mData.AsSpan().Replace(id, Free);
        return true;
    }

    /// <summary>The cells of the square around a point, column by column from the far corner.</summary>
    public IEnumerable<Int2> GetRangePoint(Int2 point, int range)
    {
        for (var x = range; x >= -range; x--)
            for (var y = range; y >= -range; y--)
                if (point + new Int2(x, y) is var cell && InTable(cell))
                    yield return cell;
    }
}
