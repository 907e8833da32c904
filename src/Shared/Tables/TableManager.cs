using Shared.Util;

namespace Shared.Tables;

public enum TableLoadState { NotLoaded, Loading, Ready, Failed }

/// <summary>What could not be loaded, and why.</summary>
public sealed record TableFault(string Table, string Message);

/// <summary>
/// Loads the tables when the game starts. The start waits for <see cref="State"/>: once it is ready, everything loaded can
/// be read from any thread; when it has failed, <see cref="Faults"/> names the tables, and the load may be started again.
/// </summary>
/// <param name="openFile">Opens the table file with a relative name such as "tables/HeroBase.txt".</param>
/// <param name="prepareTexts">Builds what else has to be ready with the tables, the texts of the current language first.</param>
/// <param name="openInstalled">Opens the copy that came with the game, which serves where the other cannot be read; null without one.</param>
public sealed class TableManager(Func<string, Stream> openFile, Action<GameTables>? prepareTexts = null, Func<string, Stream?>? openInstalled = null)
{
    volatile Load load = new(TableLoadState.NotLoaded);

    sealed record Load(TableLoadState State)
    {
        public IReadOnlyList<TableFault> Faults { get; init; } = [];
        public IReadOnlyDictionary<string, ZOR_Table_Base> Tables { get; init; } = new Dictionary<string, ZOR_Table_Base>();
        public NameTableManager? Names { get; init; }
    }

    public TableLoadState State => load.State;

    public bool TableIsInitialization => State == TableLoadState.Ready;

    public IReadOnlyList<TableFault> Faults => load.Faults;

    /// <summary>The tables that loaded, by class name, for scripts.</summary>
    public IReadOnlyDictionary<string, ZOR_Table_Base> mDataTables => load.Tables;

    public NameTableManager? Names => load.Names;

    /// <summary>Loads on a thread of its own; the frame loop looks at <see cref="State"/> meanwhile.</summary>
    public void Start(int systemLanguage)
    {
        load = new(TableLoadState.Loading);
        new Thread(() => Run(systemLanguage)) { IsBackground = true, Name = "Tables" }.Start();
    }

    /// <summary>Loads all tables of the client and publishes them.</summary>
    public void Initialize(int systemLanguage)
    {
        load = new(TableLoadState.Loading);
        Run(systemLanguage);
    }

    void Run(int systemLanguage)
    {
        var faults = new List<TableFault>();
        var loaded = new List<ZOR_Table_Base>();
        foreach (var kind in GameTables.Kinds.Where(kind => kind.Schema.LoadedByClient))
            Try(kind.Schema.Name, () => loaded.Add(Read(kind)));

        // Published even if tables are missing: the message about them needs texts.
        var tables = new GameTables(loaded);
        GameTables.Publish(tables);

        NameTableManager? names = null;
        Try(nameof(tables.Language), () => prepareTexts?.Invoke(tables));
        Try(nameof(tables.RandomName), () => names = new(tables.RandomName, systemLanguage));

        load = new(faults.Count == 0 ? TableLoadState.Ready : TableLoadState.Failed)
        {
            Faults = faults,
            Tables = loaded.ToDictionary(table => $"ZOR_Table_{table.Schema.Name}"),
            Names = names,
        };

        void Try(string table, Action step)
        {
            try
            {
                step();
            }
            catch (Exception error)
            {
                faults.Add(new(table, error.Message));
                AOutput.LogError($"Table {table} cannot be read: {error.Message}");
            }
        }
    }

    ZOR_Table_Base Read(TableKind kind)
    {
        var name = $"tables/{kind.Schema.Name}.txt";
        try
        {
            using var file = openFile(name);
            return kind.Read(TableFile.Unpack(file));
        }
        catch (Exception error) when (openInstalled?.Invoke(name) is { } installed)
        {
            // An update may have been written for another client.
            AOutput.LogError($"{name} does not suit this game, its own copy serves: {error.Message}");
            using (installed)
                return kind.Read(TableFile.Unpack(installed));
        }
    }
}
