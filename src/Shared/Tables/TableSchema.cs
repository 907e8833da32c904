using System.Collections.Frozen;

namespace Shared.Tables;

public enum CellType
{
    Int, Float, Bool, String,
    Int2, Int3, Int4, Int5, Int6, Int7,
    Float2, Float3, Float4, Float5, Float6, Float7,
}

/// <param name="Blank">What a blank cell holds; null for the value that <see cref="TABLE"/> tells from every real one.</param>
/// <param name="Reference">What the cell names: a table, an enumeration, or Item, Language, Formula or Bonus.</param>
public sealed record TableColumn(string Name, CellType Type, bool IsList, string? Blank, string? Reference)
{
    /// <summary>The type as the text form of tables has it, such as "int" or "arrayfloat3".</summary>
    public string TypeWord => (IsList ? "array" : "") + Type.ToString().ToLowerInvariant();
}

/// <summary>The columns of a table in file order, the first being the key.</summary>
public sealed class TableSchema(string name, string tag, string alias, bool loadedByClient, IReadOnlyList<TableColumn> columns)
{
    readonly FrozenDictionary<string, int> indices =
        columns.Index().ToFrozenDictionary(column => column.Item.Name, column => column.Index);

    public string Name => name;
    public string Tag => tag;
    public string KeyAlias => alias;
    public bool LoadedByClient => loadedByClient;
    public IReadOnlyList<TableColumn> Columns => columns;

    /// <summary>The position of a column, or -1. Case matters.</summary>
    public int IndexOf(string column) => indices.GetValueOrDefault(column, -1);
}

/// <summary>A kind of table with the way to read it from the unpacked bytes of its file.</summary>
public sealed record TableKind(TableSchema Schema, Func<byte[], ZOR_Table_Base> Read);
