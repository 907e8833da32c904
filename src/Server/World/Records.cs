using Server.Storage;
using Shared.Net.Packets;

namespace Server.World;

/// <summary>Records of an avatar that clients get in lists: stages, tasks and the like. Remembers what has changed.</summary>
/// <param name="tell">
/// Puts records into the message that tells the client of them: all there are, or those that are new and changed. Without it
/// the client asks for them.
/// </param>
public sealed class Records<T>(string kind, Func<T, int> id, Func<bool, List<T>, PacketBase>? tell = null) : IRecords where T : PacketBase, new()
{
    readonly SortedDictionary<int, T> all = [];

    // As it was stored, with null in its place above. Old fights are hardly ever asked for, and take many times the room once they are read.
    readonly Dictionary<int, byte[]> unread = [];
    readonly HashSet<int> unsent = [];
    readonly HashSet<int> unsaved = [];

    public string Kind => kind;
    public bool HasUnsaved => unsaved.Count > 0;

    public IReadOnlyCollection<T> All
    {
        get
        {
            foreach (var key in unread.Keys.ToArray())
                Read(key);
            return all.Values;
        }
    }

    public T? this[int key]
    {
        get
        {
            Read(key);
            return all.GetValueOrDefault(key);
        }
    }

    /// <summary>Adds a record or takes note that it has changed.</summary>
    public void Put(T record)
    {
        all[id(record)] = record;
        unread.Remove(id(record));
        Touch(id(record));
    }

    /// <summary>Adds the newest record and forgets the oldest of more than so many.</summary>
    public void Put(T record, int most)
    {
        Put(record);
        foreach (var old in all.Keys.Take(all.Count - most).ToList())
            Remove(old);
    }

    public void Remove(int key)
    {
        unread.Remove(key);
        if (all.Remove(key))
            Touch(key);
    }

    /// <summary>The record, which is there no more.</summary>
    public T? Take(int key)
    {
        var record = this[key];
        Remove(key);
        return record;
    }

    public void Clear()
    {
        foreach (var key in all.Keys.ToArray())
            Remove(key);
    }

    /// <summary>All records, for a client that knows none.</summary>
    public PacketBase? Describe()
    {
        unsent.Clear();
        return tell?.Invoke(true, [.. All]);
    }

    /// <summary>What has changed for the client since the last call. Clients only forget a record when they get all others anew.</summary>
    public PacketBase? TakeUpdate()
    {
        if (unsent.Count == 0)
            return null;
        if (!unsent.All(all.ContainsKey))
            return Describe();
        List<T> changed = [.. unsent.Order().Select(key => all[key])];
        unsent.Clear();
        return tell?.Invoke(false, changed);
    }

    public IReadOnlyList<StoredRecord> TakeUnsaved()
    {
        if (!HasUnsaved)
            return [];
        List<StoredRecord> changed = [.. unsaved.Select(key => new StoredRecord(kind, key, all.GetValueOrDefault(key)?.DoWrite()))];
        unsaved.Clear();
        return changed;
    }

    /// <summary>Keeps less of each record in memory than is stored.</summary>
    public void Shorten(Func<T, T> shorten)
    {
        foreach (var record in All.ToArray())
            all[id(record)] = shorten(record);
    }

    public void Load(StoredRecord stored) => (all[stored.Id], unread[stored.Id]) = (null!, stored.Body!);

    void Read(int key)
    {
        if (!unread.TryGetValue(key, out var body))
            return;
        all[key] = PacketExtensions.Decode<T>(body);
        unread.Remove(key);
    }

    void Touch(int key)
    {
        unsent.Add(key);
        unsaved.Add(key);
    }
}

interface IRecords
{
    string Kind { get; }
    void Load(StoredRecord stored);
    IReadOnlyList<StoredRecord> TakeUnsaved();
    PacketBase? Describe();
    PacketBase? TakeUpdate();
}
