using System.IO.Compression;
using System.Text;

namespace Shared.Tables;

/// <summary>A table file is a zip archive whose first entry holds row count, index count, schema tag, index and rows.</summary>
public static class TableFile
{
    /// <summary>Far above any table, far below what a hostile archive could unpack to.</summary>
    const int LargestTable = 64 << 20;

    /// <summary>Packing cannot do better, so a larger announced size is a lie.</summary>
    const int LargestRatio = 1032;

    public static byte[] Unpack(Stream archive)
    {
        using var zip = new ZipArchive(archive, ZipArchiveMode.Read);
        var entry = zip.Entries.FirstOrDefault() ?? throw new InvalidDataException("The archive is empty");
        using var content = entry.Open();
        if (entry.Length > Math.Min(LargestTable, (entry.CompressedLength + 1) * LargestRatio))
            throw new InvalidDataException($"{entry.Length} bytes cannot come from {entry.CompressedLength}");

        var bytes = new byte[entry.Length];
        content.ReadExactly(bytes);
        return bytes;
    }

    /// <summary>Writes a table from the text of its cells. The same rows always give the same bytes.</summary>
    public static byte[] Pack(TableSchema schema, IReadOnlyCollection<IReadOnlyList<string>> rows)
    {
        using var archive = new MemoryStream();
        using (var zip = new ZipArchive(archive, ZipArchiveMode.Create, leaveOpen: true))
        {
            var entry = zip.CreateEntry($"{schema.Name}.txt", CompressionLevel.SmallestSize);
            entry.LastWriteTime = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);
            using var writer = new BinaryWriter(entry.Open());
            writer.Write(rows.Count);
            writer.Write(0);
            writer.Write(schema.Tag.Length);
            writer.Write(Encoding.ASCII.GetBytes(schema.Tag));
            foreach (var row in rows)
            {
                foreach (var (cell, column) in row.Zip(schema.Columns))
                    CellText.Write(writer, column, cell);
            }
        }

        return archive.ToArray();
    }

    /// <summary>Refuses a table that was written for other columns, without reading its rows.</summary>
    public static void CheckVersion(ReadOnlySpan<byte> bytes, TableSchema schema)
    {
        var reader = new TableReader(bytes);
        ReadVersion(ref reader, schema);
    }

    /// <summary>Returns the number of rows and leaves the reader at the first one.</summary>
    internal static int ReadHeader(ref TableReader reader, TableSchema schema)
    {
        var (rows, pairs) = ReadVersion(ref reader, schema);
        reader.Skip(pairs * 2L * sizeof(int));
        return Math.Max(rows, 0);
    }

    static (int Rows, int IndexPairs) ReadVersion(ref TableReader reader, TableSchema schema)
    {
        var (rows, pairs) = (reader.Int(), reader.Int());
        if (reader.String() != schema.Tag)
            throw new InvalidDataException($"文件{schema.Name}版本验证失败");
        return (rows, pairs);
    }
}
