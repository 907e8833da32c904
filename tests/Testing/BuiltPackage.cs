/*
 * Finds the built content beneath the project's root and opens its assets. The folder is looked up
 * when the class is first used, so a missing build fails there, while the tables are parsed once,
 * on the first read of Tables.
 */
using Shared.Tables;

namespace Testing;

/// <summary>The game's content as players have it.</summary>
public static class BuiltPackage
{
    static readonly Lazy<GameTables> tables = new(static () => new([.. GameTables.Kinds.Select(static kind => kind.Read(TableFile.Unpack(Open($"tables/{kind.Schema.Name}.txt"))))]));

    public static string Folder { get; } = Find();

    public static GameTables Tables => tables.Value;

    /// <summary>One of its assets.</summary>
    public static FileStream Open(string name) => File.OpenRead(Path.Combine(Folder, "assets", name));

    static string Find()
    {
        var folder = AppContext.BaseDirectory;
        // Climbs one folder at a time; GetDirectoryName gives null above the root, which ends the
        // search.
        while (!File.Exists(Path.Combine(folder, "Halyard.slnx")))
            folder = Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException("Tests and benchmarks run from inside the project's folder.");
        var package = Path.Combine(folder, "out", "package");
        return Directory.Exists(package) ? package : throw new DirectoryNotFoundException($"{package} is missing; build the content first");
    }
}
