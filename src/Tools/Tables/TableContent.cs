using System.Globalization;
using System.Text.RegularExpressions;
using Shared.Tables;
using Tools.Checks;

namespace Tools.Tables;

/// <summary>
/// The tables as people write them: content/tables/NAME.tsv with the rows of one table each, and content/texts/AREA.tsv with
/// the game's texts in all languages, which together make up the table Language.
/// </summary>
public sealed class TableContent
{
    readonly string folder;
    readonly Dictionary<(string Table, int Id), (string File, int Line)> places = [];
    readonly List<ContentFault> faults = [];

    TableContent(string folder)
    {
        this.folder = folder;
        Files = GameTables.Kinds.ToDictionary(kind => kind, kind => Pack(kind.Schema));
    }

    /// <summary>The packed table files.</summary>
    IReadOnlyDictionary<TableKind, byte[]> Files { get; }

    /// <summary>Writes all table files to assets/tables below the output folder, unless a cell cannot be read.</summary>
    /// <returns>The cells that cannot be read.</returns>
    public static IReadOnlyList<ContentFault> Compile(string content, string output)
    {
        var tables = new TableContent(content);
        if (tables.faults.Count > 0)
            return tables.faults;

        var target = Directory.CreateDirectory(Path.Combine(output, "assets", "tables")).FullName;
        foreach (var (kind, bytes) in tables.Files)
            File.WriteAllBytes(Path.Combine(target, $"{kind.Schema.Name}.txt"), bytes);
        return [];
    }

    /// <summary>The tables as the game has them after a build.</summary>
    /// <exception cref="InvalidDataException">A cell cannot be read.</exception>
    public static GameTables Load(string content)
    {
        var tables = new TableContent(content);
        return tables.faults.Count == 0 ? new(tables.Read()) : throw new InvalidDataException(string.Join('\n', tables.faults));
    }

    /// <summary>Everything that is wrong with tables and texts.</summary>
    /// <param name="assets">What cells may name; without it they may name anything.</param>
    public static IReadOnlyList<ContentFault> Check(string content, AssetIndex? assets = null)
    {
        var tables = new TableContent(content);
        if (tables.faults.Count > 0)
            return tables.faults;

        var all = tables.Read();
        new TableChecks(all, tables.Report).Run();
        var game = new GameTables(all);
        tables.CheckNames(game);
        new BattleChecks(game, tables.Report).Run();
        new SpectacleChecks(game, tables.Report).Run();
        if (assets is not null)
        {
            TableAssets.Check(all, assets, tables.Report);
            TableAssets.CheckClips(game, assets, tables.Report);
        }

        return tables.faults;
    }

    List<ZOR_Table_Base> Read() => [.. Files.Select(file => file.Key.Read(TableFile.Unpack(new MemoryStream(file.Value))))];

    string PathOf(string table) => Path.Combine(folder, "tables", $"{table}.tsv");

    byte[] Pack(TableSchema schema)
    {
        var rows = new List<string[]>();
        foreach (var (file, line, cells) in schema.Name == "Language" ? Texts() : Rows(schema))
        {
            foreach (var (cell, column) in cells.Zip(schema.Columns))
            {
                try
                {
                    CellText.Write(new BinaryWriter(Stream.Null), column, cell);
                }
                catch (FormatException error)
                {
                    faults.Add(new(file, line, $"{column.Name}: {error.Message}"));
                }
            }

            if (int.TryParse(cells[0], CultureInfo.InvariantCulture, out var id) && !places.TryAdd((schema.Name, id), (file, line)))
                faults.Add(new(file, line, $"{schema.Name} {id} is already on line {places[(schema.Name, id)].Line}"));
            rows.Add(cells);
        }

        return faults.Count == 0 ? TableFile.Pack(schema, rows) : [];
    }

    IEnumerable<(string File, int Line, string[] Cells)> Rows(TableSchema schema)
    {
        var file = PathOf(schema.Name);
        return !File.Exists(file)
            ? []
            : new TableSheet(file, (line, message) => faults.Add(new(file, line, message))).Read(schema).Select(row => (file, row.Line, row.Cells));
    }

    /// <summary>Texts are written in English and simplified Chinese; the traditional characters follow from these.</summary>
    IEnumerable<(string File, int Line, string[] Cells)> Texts()
    {
        var traditional = new TraditionalChinese(this.folder);
        var folder = Path.Combine(this.folder, "texts");
        string[] files = Directory.Exists(folder) ? Directory.GetFiles(folder, "*.tsv") : [];
        var id = 0;
        foreach (var file in files.Order(StringComparer.Ordinal))
        {
            foreach (var (line, cells) in new TableSheet(file, (line, message) => faults.Add(new(file, line, message))).Read(["key", "en", "zh"]))
            {
                var (key, english, chinese) = (cells[0], cells[1], cells[2]);
                yield return (file, line, [(++id).ToString(CultureInfo.InvariantCulture), key, chinese, english, traditional.Write(chinese)]);
            }
        }
    }

    /// <summary>Finds texts that call a thing by a name that the glossary has given up.</summary>
    void CheckNames(GameTables game)
    {
        var glossary = Path.Combine(folder, "texts", "glossary.txt");
        if (!File.Exists(glossary))
            return;
        foreach (var (_, cells) in new TableSheet(glossary, (line, message) => faults.Add(new(glossary, line, message))).Read(["en", "zh", "never"]).Where(static row => row.Cells[2] != ""))
        {
            var never = new Regex($"(?<![a-z])(?:{cells[2]})(?![a-z])", RegexOptions.IgnoreCase);
            foreach (var text in game.Language)
            {
                if (never.Match($"{text.English} {text.Chinese}") is { Success: true } match)
                    Report(text, $"For \"{match.Value}\" the glossary has: {cells[0]}, {cells[1]}");
            }
        }
    }

    void Report(ZOR_Data_Base row, string message)
    {
        var (file, line) = places[(row.Table.Name, row.ID)];
        faults.Add(new(file, line, message));
    }
}
