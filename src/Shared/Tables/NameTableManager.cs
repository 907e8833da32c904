namespace Shared.Tables;

/// <summary>The last and first names of one language, from which random avatar names are made.</summary>
public sealed class NameTableManager
{
    const int Chinese = 6;
    const int English = 10;
    const int TraditionalChinese = 41;

    readonly (string? Last, string? First)[] names;

    /// <param name="systemLanguage">Languages without names of their own leave all names absent.</param>
    public NameTableManager(ZOR_Table_RandomName table, int systemLanguage)
    {
        names = new (string?, string?)[table.Count];
        for (var id = 1; id <= names.Length; id++)
        {
            var row = table.GetElement(id) ?? throw new InvalidDataException($"{table.Schema.Name} lacks row {id} of {names.Length}");
            names[id - 1] = systemLanguage switch
            {
                Chinese => (row.chineseLastName, row.chineseFirstname),
                English => (row.EnglishLastName, row.EnglishFirstname),
                TraditionalChinese => (row.chineseTraditionalLastName, row.chineseTraditionalFirstname),
                _ => default,
            };
        }
    }

    public int Count => names.Length;

    /// <param name="id">From 1 to <see cref="Count"/>; below 1 there is no name.</param>
    public string? GetLastname(int id) => id < 1 ? null : names[id - 1].Last;

    public string? GetFirstname(int id) => id < 1 ? null : names[id - 1].First;
}
