using System.Globalization;
using Microsoft.Data.Sqlite;
using Shared.Util;
using SQLitePCL;

namespace Server.Storage;

/// <summary>
/// Looks after the file of a world. With every good start it keeps a copy, and the one before it, which take the place of a
/// damaged file. It never begins a new world where there was one.
/// </summary>
public static class WorldFiles
{
    // The database keeps its latest changes beside it.
    static readonly string[] Parts = ["", "-wal", "-shm"];

    /// <exception cref="InvalidDataException">The world is damaged and there is no copy, or a newer version has written it.</exception>
    public static Store Open(string file, AOutput log)
    {
        var (copy, before) = ($"{file}.good", $"{file}.good-before");

        // An empty file without a copy is what the very first start leaves when it is broken off.
        var isBegun = File.Exists(copy) || File.Exists(before) || new FileInfo(file) is { Exists: true, Length: > 0 };
        if (isBegun && FaultOf(file) is { } fault)
        {
            var good = Array.Find([copy, before], static other => FaultOf(other) is null)
                ?? throw new InvalidDataException($"The world in {file} is damaged ({fault}), and there is no good copy of it. Move the file away to begin a new world.");
            Restore(file, good, fault, log);
        }

        var store = new Store(file);
        File.Delete($"{copy}.new");
        try
        {
            store.CopyTo($"{copy}.new");
        }
        catch (SqliteException full) when (full.SqliteErrorCode == raw.SQLITE_FULL && FaultOf(copy) is null)
        {
            // A large world may have no room for a third copy, and yet enough to go on for long.
            File.Delete(before);
            store.CopyTo($"{copy}.new");
        }

        if (File.Exists(copy))
            File.Move(copy, before, overwrite: true);
        File.Move($"{copy}.new", copy);
        return store;
    }

    static void Restore(string file, string copy, string fault, AOutput log)
    {
        // The old file keeps its place until the new one is whole, for whoever ends the game meanwhile.
        var (restored, isMissing) = ($"{file}.new", !File.Exists(file));
        foreach (var part in Parts)
            File.Delete(restored + part);
        File.Copy(copy, restored);
        int? stayed;

        // Values of two versions do not fit together, so this becomes a world of the newest one only afterwards.
        using (var store = new Store(restored, isMissing ? null : Store.FindVersion(file)))
            stayed = isMissing ? null : store.TakeOver(file);

        var aside = $"{file}.damaged-{DateTime.UtcNow.ToString("yyyyMMdd-HHmmss", CultureInfo.InvariantCulture)}";
        foreach (var part in Parts.Where(part => File.Exists(file + part)))
            File.Copy(file + part, aside + part, overwrite: true);

        // What is left beside the old file would damage the new one.
        foreach (var part in Parts[1..])
            File.Delete(file + part);
        File.Move(restored, file, overwrite: true);
        var time = File.GetLastWriteTime(copy).ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture);
        log.log(
            $"The world in {file} {(isMissing ? "is missing" : $"was damaged ({fault}) and lies in {Path.GetFileName(aside)} now")}. " + stayed switch
            {
                null => $"It goes on as it was at the last good start, {time}.",
                0 => "Nothing of it is lost.",
                _ => $"{stayed.Value.ToString(CultureInfo.InvariantCulture)} captains or guilds go on as they were at the last good start, {time}; all others have lost nothing.",
            },
            ELogLevel.Error);
    }

    /// <summary>What is wrong with the file of a world; null for nothing.</summary>
    static string? FaultOf(string file) => new FileInfo(file) switch
    {
        { Exists: false } => "it is missing",
        { Length: 0 } => "it is empty",
        _ => Store.FindFault(file),
    };
}
