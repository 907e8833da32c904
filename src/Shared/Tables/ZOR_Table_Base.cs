namespace Shared.Tables;

public abstract class ZOR_Table_Base
{
    public abstract TableSchema Schema { get; }

    public abstract int Count { get; }

    public abstract bool Contains(int id);
}

/// <summary>The rows of one table: found by id, walked in file order, never changed.</summary>
public abstract class Table<TRow> : ZOR_Table_Base, IReadOnlyCollection<TRow> where TRow : ZOR_Data_Base, ITableRow<TRow>
{
    readonly OrderedDictionary<int, TRow> rows;

    protected Table(ReadOnlySpan<TRow> rows)
    {
        this.rows = new(rows.Length);
        foreach (var row in rows)
            Add(row);
    }

    /// <summary>What follows the last row is ignored.</summary>
    protected Table(ref TableReader reader)
    {
        var count = TableFile.ReadHeader(ref reader, TRow.Schema);

        // Every row holds at least its id, so a larger count cannot be true.
        if (count > reader.Remaining / sizeof(int))
            throw new EndOfStreamException($"{count} rows announced, {reader.Remaining} bytes left");
        rows = new(count);
        for (var i = 0; i < count; i++)
            Add(TRow.ReadMemory(ref reader));
    }

    public override TableSchema Schema => TRow.Schema;

    public override int Count => rows.Count;

    /// <summary>All rows by id, in file order.</summary>
    public IReadOnlyDictionary<int, TRow> Datas => rows;

    public override bool Contains(int id) => rows.ContainsKey(id);

    public TRow? GetElement(int id) => rows.GetValueOrDefault(id);

    public OrderedDictionary<int, TRow>.ValueCollection.Enumerator GetEnumerator() => rows.Values.GetEnumerator();

    IEnumerator<TRow> IEnumerable<TRow>.GetEnumerator() => GetEnumerator();

    System.Collections.IEnumerator System.Collections.IEnumerable.GetEnumerator() => GetEnumerator();

    void Add(TRow row)
    {
        if (!rows.TryAdd(row.ID, row))
            throw new InvalidDataException($"文件{Schema.Name}有重复项 ID : {row.ID}");
    }
}
