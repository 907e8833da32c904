/*
 * Makes up a packed file in memory for each table that the client loads, then times unpacking and
 * reading them all against unpacking alone. Rows decides how many rows a table gets and which
 * cells stay empty, and Item writes a value that fits the column's type. The files are packed
 * once, before the clock starts.
 */
using System.Globalization;
using Shared.Tables;

namespace Bench;

/// <summary>Loads the tables of a complete small game and compares with unpacking their files alone.</summary>
static class TableBenchmark
{
    /// <summary>Tables with other than the usual number of rows; together about 4,500.</summary>
    static readonly Dictionary<string, int> RowCounts = new()
    {
        ["Language"] = 1800, ["MonthlyDailyCheck"] = 372, ["HeroUpgrade"] = 190, ["SkillEffect"] = 150, ["SkillBase"] = 130,
        ["ItemEquipment"] = 130, ["PVEMonster"] = 120, ["NewPlayerGuide"] = 60, ["ExpData"] = 100, ["SkillCostConfig"] = 100,
        ["RandomShop"] = 65, ["PVEStage"] = 60, ["RandomName"] = 50, ["HeroAttrType"] = 41, ["SkillBuff"] = 40, ["ItemMaterial"] = 40,
        ["ExploreData"] = 40, ["HeroBase"] = 24, ["VIPData"] = 11, ["HeroStarUp"] = 11,
    };

    /// <summary>
    /// For tables that RowCounts doesn't name.
    /// </summary>
    const int UsualCount = 16;

    public static void Run(Report report)
    {
        var kinds = GameTables.Kinds.Where(kind => kind.Schema.LoadedByClient).ToList();
        // The fixed seed gives the same cells in every run as long as tables and columns keep
        // their order.
        var random = new Random(1);
        var files = kinds.Select(kind => TableFile.Pack(kind.Schema, Rows(kind.Schema, random))).ToList();

        // Zip pairs by position, which works because files was made from kinds in order. A ratio
        // of 3 means that reading the unpacked tables takes twice as long as unpacking them.
        var (load, unpack) = Report.Compare(
            () => _ = new GameTables([.. kinds.Zip(files, (kind, file) => kind.Read(TableFile.Unpack(new MemoryStream(file))))]),
            () => files.ForEach(file => TableFile.Unpack(new MemoryStream(file))));
        report.Add("core.tables", load, "ms", "unpacking alone", unpack);
    }

    /// <summary>
    /// The first column numbers the rows from 1. A list gets none to three items joined by commas,
    /// and one in three other cells stays empty, except in Language, where all have text.
    /// </summary>
    static List<string[]> Rows(TableSchema schema, Random random) =>
    [
        .. Enumerable.Range(1, RowCounts.GetValueOrDefault(schema.Name, UsualCount)).Select(id => (string[])
            [Text(id), .. schema.Columns.Skip(1).Select(column => column.IsList
                ? string.Join(',', Enumerable.Range(0, random.Next(4)).Select(_ => Item(schema, column, random)))
                : random.Next(3) == 0 && schema.Name != "Language" ? "" : Item(schema, column, random))]),
    ];

    /// <summary>
    /// The last case takes the number of parts from the final digit of the type's name: a name
    /// ending in 3 gives something like 12:900:7. A new cell type without such a digit needs a case
    /// of its own above it.
    /// </summary>
    static string Item(TableSchema schema, TableColumn column, Random random) => column.Type switch
    {
        CellType.Bool => "1",
        CellType.String when schema.Name == "Language" => string.Join(' ', Enumerable.Range(0, random.Next(1, 12)).Select(_ => Text(random.Next(100000)))),
        CellType.String => $"{schema.Name}_{column.Name}_{Text(random.Next(1000))}",
        CellType.Int or CellType.Float => Text(random.Next(200000)),
        var tuple => string.Join(':', Enumerable.Range(0, tuple.ToString()[^1] - '0').Select(_ => Text(random.Next(2000)))),
    };

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
}
