using Shared.Tables;
using Shared.Util;

namespace Server;

/// <summary>The server's tables. Each can be read again while players are there, as after a change of the package.</summary>
/// <param name="openFile">Opens the table file with a relative name such as "tables/HeroBase.txt".</param>
public sealed class ADataTableManager(Func<string, Stream> openFile, AOutput log)
{
    readonly OrderedDictionary<string, TableKind> dLoadTables = [];
    readonly Dictionary<string, ZOR_Table_Base> dDataTables = [];

    /// <summary>What was read last; a table that could not be read is empty.</summary>
    public GameTables Tables => new(dDataTables.Values);

    /// <returns>Whether all tables are there.</returns>
    public bool OnInit()
    {
        foreach (var kind in GameTables.Kinds)
            OnAddDataTable(kind);
        return dLoadTables.Values.Count(Load) == dLoadTables.Count;
    }

    /// <exception cref="ArgumentException">There is a table of that name.</exception>
    public void OnAddDataTable(TableKind kind) => dLoadTables.Add(kind.Schema.Name, kind);

    /// <returns>Whether it was read; if not, the one from before stays.</returns>
    public bool OnReloadDataTable(string tableName)
    {
        if (!dLoadTables.TryGetValue(tableName, out var kind))
        {
            log.log($"No table {tableName}", ELogLevel.Error);
            return false;
        }

        if (!Load(kind))
            return false;
        log.log($"{tableName} reload success.", ELogLevel.Info);
        return true;
    }

    bool Load(TableKind kind)
    {
        var name = kind.Schema.Name;
        try
        {
            using var file = openFile($"tables/{name}.txt");
            dDataTables[name] = kind.Read(TableFile.Unpack(file));
            return true;
        }
        catch (Exception error)
        {
            log.log($"Load {name} table failed. {error.Message}", ELogLevel.Error);
            return false;
        }
    }
}
