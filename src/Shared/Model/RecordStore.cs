namespace Shared.Model;

/// <summary>Records that the server sends in lists, by their id. A network worker updates them while the main thread reads.</summary>
public sealed class RecordStore<TRecord>(Func<TRecord, int> id) where TRecord : class
{
    readonly Lock gate = new();
    readonly OrderedDictionary<int, TRecord> records = [];

    public TRecord? Get(int key)
    {
        lock (gate)
            return records.GetValueOrDefault(key);
    }

    public List<TRecord> All()
    {
        lock (gate)
            return [.. records.Values];
    }

    /// <summary>Replaces all records.</summary>
    public void Reset(IEnumerable<TRecord> list)
    {
        lock (gate)
        {
            records.Clear();
            Put(list);
        }
    }

    /// <summary>Adds records or replaces those with the same id.</summary>
    public void Update(IEnumerable<TRecord> list)
    {
        lock (gate)
            Put(list);
    }

    public void Remove(IEnumerable<int> keys)
    {
        lock (gate)
            foreach (var key in keys)
                records.Remove(key);
    }

    void Put(IEnumerable<TRecord> list)
    {
        foreach (var record in list)
            records[id(record)] = record;
    }
}
