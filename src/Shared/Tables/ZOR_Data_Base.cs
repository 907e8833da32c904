namespace Shared.Tables;

/// <summary>A row of a table. Rows never change, so that all threads may share them.</summary>
public abstract class ZOR_Data_Base
{
    public int ID { get; init; }

    public abstract TableSchema Table { get; }

    public abstract object GetValue(int column);

    /// <summary>The head of the text form: its columns, the key under both of its names, and their types.</summary>
    public string GetMethod() =>
        $"Description\nID\t{Table.KeyAlias}{string.Concat(Table.Columns.Skip(1).Select(column => $"\t{column.Name}"))}\n" +
        $"int\tint{string.Concat(Table.Columns.Skip(1).Select(column => $"\t{column.TypeWord}"))}\n";

    /// <summary>The row as a line of tab-separated text.</summary>
    public string ToTab() =>
        $"{CellText.Format(ID)}\t{string.Join('\t', Table.Columns.Select((_, column) => CellText.Format(GetValue(column))))}\n";

    /// <summary>The text of the column with this name, null if there is none: some tables name columns of others.</summary>
    public string? GetText(string column) => Table.IndexOf(column) switch
    {
        < 0 => null,
        var index => GetValue(index) as string
            ?? throw new InvalidDataException($"Column {column} of {Table.Name} is read as text, but holds {Table.Columns[index].Type}"),
    };
}

public interface ITableRow<TSelf> where TSelf : ZOR_Data_Base, ITableRow<TSelf>
{
    static abstract TableSchema Schema { get; }

    static abstract TSelf ReadMemory(ref TableReader reader);
}
