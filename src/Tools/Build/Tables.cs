using Shared.Tables;

namespace Tools.Build;

/// <summary>Packs content/tables as the game reads them, the visible texts of content/texts among them.</summary>
public sealed class Tables(ContentFolder content)
{
    const string TextTable = "Language";

    // Tables that only the server reads need not exist.
    public IEnumerable<Product> Products() => GameTables.Kinds
        .Where(kind => kind.Schema.LoadedByClient || File.Exists(Source(kind.Schema)))
        .Select(Product);

    string Source(TableSchema schema) => content.Full($"tables/{schema.Name}.tsv");

    Product Product(TableKind kind)
    {
        var schema = kind.Schema;
        var source = Source(schema);
        string[] texts = schema.Name == TextTable ? content.Files("texts", "*.tsv") : [];
        return new Product($"table {schema.Name}", [source, .. texts], package =>
        {
            List<string[]> rows = [.. Rows(schema, TableSource.Read(content, source))];
            rows.AddRange(Texts(schema, rows, texts));
            var packed = TableFile.Pack(schema, rows);
            kind.Read(TableFile.Unpack(new MemoryStream(packed)));
            package.Write($"tables/{schema.Name}.txt", packed);
        });
    }

    /// <summary>The cells in the schema's order. A file may leave out columns; they are blank then.</summary>
    static IEnumerable<string[]> Rows(TableSchema schema, TableSource source)
    {
        var targets = source.Columns.Select(column => schema.IndexOf(column) is var i and >= 0
            ? i
            : throw new ContentException(source.File, 1, $"{schema.Name} has no column {column}")).ToArray();
        if (source.Rows is not [var types, .. var rows])
            throw new ContentException(source.File, 2, "the line with the column types is missing");
        for (var i = 0; i < targets.Length; i++)
            if (types.Cells.ElementAtOrDefault(i) is var word && word != schema.Columns[targets[i]].TypeWord)
                throw new ContentException(source.File, types.Line, $"{source.Columns[i]} is {schema.Columns[targets[i]].TypeWord}, not {word}");

        foreach (var (line, cells) in rows)
        {
            var row = new string[schema.Columns.Count];
            Array.Fill(row, "");
            for (var i = 0; i < cells.Length; i++)
                row[targets[i]] = Checked(schema.Columns[targets[i]], cells[i], source.File, line);
            yield return row;
        }
    }

    static string Checked(TableColumn column, string cell, string file, int line)
    {
        try
        {
            CellText.Write(new BinaryWriter(Stream.Null), column, cell);
            return cell;
        }
        catch (FormatException error)
        {
            throw new ContentException(file, line, $"{column.Name}: {error.Message}", error);
        }
    }

    IEnumerable<string[]> Texts(TableSchema schema, List<string[]> rows, string[] files)
    {
        var id = rows.Select(row => int.Parse(row[0])).DefaultIfEmpty().Max();
        var keys = rows.Select(row => row[schema.IndexOf("Key")]).ToHashSet();
        foreach (var source in files.Select(file => TableSource.Read(content, file)))
        {
            if (source.Columns is not ["key", "en", "zh"])
                throw new ContentException(source.File, 1, "texts have the columns key, en and zh");

            foreach (var (line, cells) in source.Rows)
            {
                if (cells.Length != 3)
                    throw new ContentException(source.File, line, $"{cells[0]} needs a text in both languages");
                if (!keys.Add(cells[0]))
                    throw new ContentException(source.File, line, $"{cells[0]} has a text already");

                var row = new string[schema.Columns.Count];
                row[0] = (++id).ToString();
                row[schema.IndexOf("Key")] = cells[0];
                row[schema.IndexOf("English")] = cells[1];
                row[schema.IndexOf("Chinese")] = row[schema.IndexOf("TraditionalChinese")] = cells[2];
                yield return row;
            }
        }
    }
}
