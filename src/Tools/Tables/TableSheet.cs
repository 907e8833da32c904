using System.Globalization;
using System.Text.RegularExpressions;
using Shared.Tables;
using Shared.Util;

namespace Tools.Tables;

/// <summary>
/// Reads tab-separated texts: a line with names, then lines with cells. Blank lines and lines that begin with "#" are left out.
/// </summary>
/// <param name="fault">Told the line and what is wrong with it.</param>
sealed partial class TableSheet(string file, Action<int, string> fault)
{
    readonly List<(int Line, string[] Cells)> lines =
    [
        .. File.ReadLines(file).Index()
            .Where(line => line.Item.Length > 0 && line.Item[0] != '#' && !string.IsNullOrWhiteSpace(line.Item))
            .Select(line => (line.Index + 1, line.Item.Split('\t'))),
    ];

    /// <summary>The cells under these names, in this order. Other names are refused, missing ones leave cells blank.</summary>
    public IEnumerable<(int Line, string[] Cells)> Read(IReadOnlyList<string> names)
    {
        if (lines.Count == 0)
            yield break;

        var (head, present) = lines[0];
        var places = names.Select(name => Array.IndexOf(present, name)).ToArray();
        foreach (var name in present.Except(names).Where(name => name.Length > 0))
            fault(head, $"There is no column {name}");

        foreach (var (line, cells) in lines.Skip(1))
        {
            if (cells.Skip(present.Length).Any(cell => cell.Length > 0))
                fault(line, $"{cells.Length} cells under {present.Length} names");
            yield return (line, [.. places.Select(place => place < 0 || place >= cells.Length ? "" : cells[place])]);
        }
    }

    /// <summary>
    /// The rows of a table. Its second line repeats the types of the columns. An id like "1..100" makes a row of every number,
    /// with formulas in braces worked out: id is the row's id, n counts the rows from 1. Of a cell like "a|b|c" each row takes
    /// the next value, and after the last the first again.
    /// </summary>
    public IEnumerable<(int Line, string[] Cells)> Read(TableSchema schema)
    {
        var rows = Read([.. schema.Columns.Select(column => column.Name)]).ToList();
        if (rows.Count == 0)
            yield break;

        foreach (var (type, column) in rows[0].Cells.Zip(schema.Columns).Where(cell => cell.First != "" && cell.First != cell.Second.TypeWord))
            fault(rows[0].Line, $"Column {column.Name} is {column.TypeWord}, not {type}");

        foreach (var (line, cells) in rows.Skip(1))
        {
            if (Range().Match(cells[0]) is not { Success: true } range)
            {
                yield return (line, cells);
                continue;
            }

            var first = int.Parse(range.Groups[1].ValueSpan, CultureInfo.InvariantCulture);
            var last = int.Parse(range.Groups[2].ValueSpan, CultureInfo.InvariantCulture);
            if (last < first || last - first > 10000)
                fault(line, $"{cells[0]} is no range of ids");
            for (var id = first; id <= last && last - first <= 10000; id++)
            {
                var variables = new FormulaVariables { ["id"] = id, ["n"] = id - first + 1 };
                yield return (line, [id.ToString(CultureInfo.InvariantCulture), .. cells.Zip(schema.Columns).Skip(1).Select(cell => Expand(line, InTurn(cell.First, id - first), cell.Second, variables))]);
            }
        }
    }

    static string InTurn(string cell, int row)
    {
        var values = cell.Split('|');
        return values[row % values.Length];
    }

    string Expand(int line, string cell, TableColumn column, FormulaVariables variables) => Braces().Replace(cell, braces =>
    {
        var formula = braces.Groups[1].Value;
        if (Formulas.Fault(formula, ["id", "n"]) is { } wrong)
            fault(line, wrong);

        var value = FormulaStringFx.Get(formula).GetData(variables);
        return column.Type is CellType.Float or >= CellType.Float2
            ? value.ToString(CultureInfo.InvariantCulture)
            : ((long)MathF.Round(value, MidpointRounding.AwayFromZero)).ToString(CultureInfo.InvariantCulture);
    });

    [GeneratedRegex(@"^(\d{1,9})\.\.(\d{1,9})$")]
    private static partial Regex Range();

    [GeneratedRegex(@"\{([^{}]*)\}")]
    private static partial Regex Braces();
}
