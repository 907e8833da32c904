/*
 * Keeps one entry for a pair of keys, in the order in which Add received them; lookups try both
 * orders. New pairs enter through Add, since the indexer throws for an absent pair even when
 * setting.
 */
namespace Shared.Util;

/// <summary>Values by two keys, whose order does not matter.</summary>
public sealed class ATwoKeyDictionary<TKey, TValue> where TKey : notnull
{
    readonly Dictionary<(TKey, TKey), TValue> dDictionary = [];

    public int Count => dDictionary.Count;

    public TValue this[TKey key1, TKey key2]
    {
        get => dDictionary[Stored(key1, key2)];
        set => dDictionary[Stored(key1, key2)] = value;
    }

    public void Add(TKey key1, TKey key2, TValue value)
    {
        if (ContainsKey(key1, key2))
            throw new ArgumentException($"ATwoKeyDictionary already contains key1 {key1} and key2 {key2}");
        dDictionary.Add((key1, key2), value);
    }

    public bool ContainsKey(TKey k1, TKey k2) => dDictionary.ContainsKey((k1, k2)) || dDictionary.ContainsKey((k2, k1));

    public void Remove(TKey k1, TKey k2)
    {
        // At most one order is stored, and removing the absent one does nothing.
        dDictionary.Remove((k1, k2));
        dDictionary.Remove((k2, k1));
    }

    (TKey, TKey) Stored(TKey key1, TKey key2)
    {
        if (!ContainsKey(key1, key2))
            throw new KeyNotFoundException($"There is no key {key1},{key2} contains");
        // After Add(1, 2, x), reading [2, 1] finds no (2, 1) and so uses (1, 2).
        return dDictionary.ContainsKey((key1, key2)) ? (key1, key2) : (key2, key1);
    }
}
