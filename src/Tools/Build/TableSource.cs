namespace Tools.Build;

/// <summary>A tab-separated text with a line of column names. Lines that begin with # are notes.</summary>
public sealed class TableSource
{
    TableSource(string file, string[] columns, (int Line, string[] Cells)[] rows) =>
        (File, Columns, Rows) = (file, columns, rows);

    /// <summary>As faults name it.</summary>
    public string File { get; }

    public string[] Columns { get; }
    public (int Line, string[] Cells)[] Rows { get; }

    public static TableSource Read(ContentFolder content, string path)
    {
        var file = content.Named(path);
        var lines = System.IO.File.ReadLines(path)
            .Select((text, i) => (Line: i + 1, Cells: text.Split('\t')))
            .Where(line => line.Cells is not [""] && !line.Cells[0].StartsWith('#'))
            .ToList();
        if (lines.Count == 0)
            throw new ContentException(file, "the line with the column names is missing");

        var columns = lines[0].Cells;
        foreach (var (line, cells) in lines)
            if (cells.Length > columns.Length)
                throw new ContentException(file, line, $"{cells.Length} cells for {columns.Length} columns");
        return new TableSource(file, columns, [.. lines.Skip(1)]);
    }
}
