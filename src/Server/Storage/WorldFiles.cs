using System.Globalization;
using Microsoft.Data.Sqlite;
using Shared.Util;

namespace Server.Storage;

/// <summary>
/// Looks after the file of a world. With every good start it keeps a copy, which takes the place of a damaged file, and it
/// never begins a new world where there was one.
/// </summary>
public static class WorldFiles
{
    // The database keeps its latest changes beside it.
    static readonly string[] Parts = ["", "-wal", "-shm"];

    /// <exception cref="InvalidDataException">The world is damaged and there is no copy, or a newer version has written it.</exception>
    public static Store Open(string file, AOutput log)
    {
        var copy = $"{file}.good";
        if (File.Exists(copy) && !File.Exists(file))
            Restore(file, copy, "is missing", log);
        else if (FaultOf(file) is { } fault)
        {
            if (!File.Exists(copy) || FaultOf(copy) is not null)
                throw new InvalidDataException($"The world in {file} is damaged ({fault}), and there is no good copy of it. Move the file away to begin a new world.");
            var aside = $"{file}.damaged-{DateTime.UtcNow.ToString("yyyyMMdd-HHmmss", CultureInfo.InvariantCulture)}";
            foreach (var part in Parts.Where(part => File.Exists(file + part)))
                File.Move(file + part, aside + part);
            Restore(file, copy, $"was damaged ({fault}) and lies in {Path.GetFileName(aside)} now", log);
        }

        var store = new Store(file);
        File.Delete($"{copy}.new");
        store.CopyTo($"{copy}.new");
        File.Move($"{copy}.new", copy, overwrite: true);
        return store;
    }

    static void Restore(string file, string copy, string reason, AOutput log)
    {
        // What is left of the old file would damage the copy.
        foreach (var part in Parts)
            File.Delete(file + part);
        File.Copy(copy, file);
        log.log($"The world in {file} {reason}. It goes on as it was at the last good start, {File.GetLastWriteTime(copy).ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture)}.", ELogLevel.Error);
    }

    /// <summary>What is wrong with a file; nothing is with one that does not exist.</summary>
    static string? FaultOf(string file)
    {
        if (!File.Exists(file))
            return null;
        if (new FileInfo(file).Length == 0)
            return "it is empty";
        try
        {
            using var database = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
            database.Open();
            using var check = database.CreateCommand();
            check.CommandText = "PRAGMA quick_check(1)";
            return check.ExecuteScalar() is string result and not "ok" ? result : null;
        }
        catch (SqliteException error)
        {
            return error.Message;
        }
    }
}
