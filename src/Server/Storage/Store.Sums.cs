using System.Numerics;
using System.Runtime.InteropServices;
using System.Text.RegularExpressions;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Server.Storage;

// Every row carries a checksum of its values. A database alone does not notice when bytes of its file change.
public sealed partial class Store
{
    /// <summary>What belongs to a captain or a guild, and fits together only as a whole. Parameters and items that are used up stay known.</summary>
    static readonly (string Table, bool CanShrink)[] Owned = [("params", false), ("bag", false), ("records", true)];

    /// <summary>Whoever is in one of these is never removed from it.</summary>
    static readonly string[] Known = ["accounts", "avatars", "usedCodes"];

    /// <summary>The first version whose rows bear checksums.</summary>
    const int FirstSealed = 7;

    /// <summary>What is wrong with the file of a world; null for nothing.</summary>
    public static string? FindFault(string file)
    {
        try
        {
            using var database = Connect(file);
            if (First("PRAGMA integrity_check(1)") is string fault and not "ok")
                return fault;
            using var tables = database.CreateCommand();
            tables.CommandText = "SELECT name, sql FROM sqlite_master WHERE type = 'table'";
            using var rows = tables.ExecuteReader();
            while (rows.Read())
                if (SumOf().Match(rows.GetString(1)) is { Success: true, Value: var sum } && First($"SELECT 1 FROM {rows.GetString(0)} WHERE sum IS NOT {sum} LIMIT 1") is not null)
                    return $"values in {rows.GetString(0)} have changed";
            return null;

            object? First(string sql)
            {
                using var command = database.CreateCommand();
                command.CommandText = sql;
                return command.ExecuteScalar();
            }
        }
        catch (SqliteException error)
        {
            return error.Message;
        }
    }

    /// <summary>The version of a world that can tell which of its rows are whole; null for any other file.</summary>
    public static int? FindVersion(string file)
    {
        try
        {
            using var world = new Store(Connect(file));
            return world.Version is >= FirstSealed and var version && version <= Steps.Length ? version : null;
        }
        catch (SqliteException)
        {
            return null;
        }
    }

    /// <summary>
    /// Takes over what a damaged world still gives. A captain of whom anything is damaged stays as a whole as this world
    /// knows them.
    /// </summary>
    /// <returns>How many captains and guilds stay so; null when the file gives nothing.</returns>
    public int? TakeOver(string file)
    {
        if (FindVersion(file) != Version)
            return null;
        using var damaged = new Store(Connect(file));
        var hurt = Owned.SelectMany(part => damaged.FindHurt(part.Table, "ASC").Concat(damaged.FindHurt(part.Table, "DESC"))).ToHashSet();
        var stayed = 0;
        Save(() =>
        {
            foreach (var table in Read("SELECT name FROM sqlite_master WHERE type = 'table'", static row => row.GetString(0)).Except(Owned.Select(static part => part.Table)))
                if (damaged.ReadSound(table, "TRUE") is var (rows, _))
                {
                    if (!Known.Contains(table))
                        Run($"DELETE FROM {table}");
                    Write(table, rows);
                }

            foreach (var owner in Read("SELECT id FROM avatars UNION SELECT id FROM guilds", static row => row.GetString(0)))
            {
                var parts = Owned.Select(part => (part.Table, part.CanShrink, Now: damaged.ReadSound(part.Table, "avatar = $0", owner), Before: ReadSound(part.Table, "avatar = $0", owner)!.Value.Rows)).ToList();
                var isWhole = !hurt.Contains(owner) && parts.TrueForAll(static part => part.Now is { IsWhole: true } now
                    && now.Rows.DistinctBy(static row => (row[1], row[2])).Count() == now.Rows.Count
                    && (part.CanShrink || !part.Before.Select(NameOf).Except(now.Rows.Select(NameOf)).Any()));
                if (!isWhole)
                    stayed++;

                // Better a part of a newcomer than nothing.
                if (isWhole || parts[0].Before.Count == 0)
                    foreach (var (table, _, now, _) in parts)
                    {
                        Run($"DELETE FROM {table} WHERE avatar = $0", owner);
                        Write(table, now?.Rows ?? []);
                    }
            }
        });
        return stayed;

        // Of an item, its name; of a parameter, also whose it is.
        static (object, string?) NameOf(object[] row) => (row[1], row[2] as string);
    }

    /// <summary>
    /// Whose rows lie beside a changed one, or where the file cannot be read on. Nobody knows whose the changed one was, and
    /// searches may end there.
    /// </summary>
    List<string> FindHurt(string table, string order)
    {
        var hurt = new List<string>();
        var (last, isBroken) = ("", false);
        try
        {
            Read($"SELECT sum IS sum_of({ColumnsOf(table)}), avatar FROM {table} ORDER BY avatar {order}", row =>
            {
                var (isSound, owner) = (row.GetInt64(0) == 1, row.GetValue(1) as string ?? "");
                if (!isSound || isBroken)
                    hurt.AddRange([last, owner]);
                (last, isBroken) = (owner, !isSound);
                return false;
            });
        }
        catch (SqliteException)
        {
            hurt.Add(last);
        }

        return hurt;
    }

    /// <summary>The rows that are as they were written, and whether these are all; null if the file cannot be read there.</summary>
    (List<object[]> Rows, bool IsWhole)? ReadSound(string table, string which, params object[] values)
    {
        try
        {
            var columns = ColumnsOf(table);
            var rows = Read($"SELECT sum IS sum_of({columns}), {columns} FROM {table} WHERE {which}", static row =>
            {
                var cells = new object[row.FieldCount];
                row.GetValues(cells);
                return cells;
            }, values);
            return ([.. rows.Where(static row => row[0] is 1L).Select(static row => row[1..])], rows.TrueForAll(static row => row[0] is 1L));
        }
        catch (SqliteException)
        {
            return null;
        }
    }

    void Write(string table, List<object[]> rows)
    {
        foreach (var row in rows)
            Run($"INSERT OR REPLACE INTO {table} VALUES ({string.Join(", ", row.Select(static (_, place) => $"${place}"))})", row);
    }

    /// <summary>Opens a world as a plain database that can write checksums.</summary>
    public static SqliteConnection Connect(string? file)
    {
        var database = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file ?? ":memory:", Pooling = false }.ToString());
        database.Open();
        raw.sqlite3_create_function(database.Handle, "sum_of", -1, raw.SQLITE_DETERMINISTIC, null, static (context, _, values) =>
        {
            var sum = uint.MaxValue;
            foreach (var value in values)
            {
                sum = BitOperations.Crc32C(sum, (byte)raw.sqlite3_value_type(value));
                var bytes = raw.sqlite3_value_blob(value);
                var words = MemoryMarshal.Cast<byte, ulong>(bytes);
                foreach (var word in words)
                    sum = BitOperations.Crc32C(sum, word);
                foreach (var rest in bytes[(words.Length * sizeof(ulong))..])
                    sum = BitOperations.Crc32C(sum, rest);
            }

            raw.sqlite3_result_int64(context, sum);
        });
        return database;
    }

    /// <summary>Gives checksums to the tables that have none yet, such as those that a step has just made.</summary>
    void Seal()
    {
        foreach (var (table, sql) in Read("SELECT name, sql FROM sqlite_master WHERE type = 'table' AND sql NOT LIKE '%sum_of%'", static row => (row.GetString(0), row.GetString(1))))
        {
            var indexes = Read("SELECT sql FROM sqlite_master WHERE tbl_name = $0 AND type <> 'table' AND sql IS NOT NULL", static row => row.GetString(0), table);
            var definition = sql.Insert(EndOfColumns().Match(sql).Index, $", sum INTEGER AS (sum_of({ColumnsOf(table)})) STORED");
            Run($"BEGIN; ALTER TABLE {table} RENAME TO unsealed; {definition}; INSERT INTO {table} SELECT * FROM unsealed; DROP TABLE unsealed; {string.Join(';', indexes)}; COMMIT");
        }
    }

    string ColumnsOf(string table) => string.Join(", ", Read("SELECT name FROM pragma_table_info($0)", static row => row.GetString(0), table));

    [GeneratedRegex(@"sum_of\([^)]*\)")]
    private static partial Regex SumOf();

    // Before the keys that stand for themselves, or the last bracket.
    [GeneratedRegex(@"(,\s*(PRIMARY KEY|UNIQUE) \([^)]*\))*\)( WITHOUT ROWID)?$")]
    private static partial Regex EndOfColumns();
}
