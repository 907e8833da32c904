/*
 * Couples a hash table with a list of its keys: values come from the base dictionary, while count,
 * order and membership come from the list. Add, Remove and Clear change both, and sorting moves
 * only the list. The base members are hidden rather than overridden, so the indexer, foreach and
 * calls through a Dictionary reference work on the hash table alone.
 */
namespace Shared.Util;

/// <summary>
/// A small dictionary whose keys keep their order until they are sorted.
/// After a change through the base class, <see cref="UpdateKeyList"/> brings the keys back in line.
/// </summary>
public class KWDictionary<T, V> : Dictionary<T, V> where T : notnull
{
    readonly KWList<T> keyList = [];

    public KWDictionary()
    {
    }

    public KWDictionary(int capacity, IEqualityComparer<T>? comparer = null) : base(capacity, comparer)
    {
    }

    public KWDictionary(IEqualityComparer<T> comparer) : base(comparer)
    {
    }

    /// <summary>
    /// The base constructor fills the hash table without the Add declared here, so the list has to
    /// be filled afterwards.
    /// </summary>
    public KWDictionary(IDictionary<T, V> dictionary, IEqualityComparer<T>? comparer = null) : base(dictionary, comparer) =>
        UpdateKeyList();

    public new int Count => keyList.Count;

    /// <summary>
    /// This is the live list, not a copy: sorting it changes the order here, and removing entries
    /// while looping over it throws.
    /// </summary>
    public new KWList<T> Keys => keyList;

    public KeyCollection OriginKeys => base.Keys;

    /// <summary>Adds a new key; one that is there already keeps its value.</summary>
    public new void Add(T key, V item)
    {
        if (key != null && !Contains(key))
        {
            // Unlike base.Add, the indexer does not throw if the hash table holds a key that the
            // list lacks; it replaces the value.
            base[key] = item;
            keyList.Add(key);
        }
    }

    public new bool Remove(T key) => IsListed(key) && keyList.Remove(key) && base.Remove(key);

    /// <summary>
    /// A missing key is also logged, so Contains is the quiet way to ask. Both search the list from
    /// its start, which takes longer as it grows.
    /// </summary>
    public new bool TryGetValue(T key, out V? value)
    {
        value = default;
        return IsListed(key) && base.TryGetValue(key, out value);
    }

    public bool Contains(T key) => keyList.Contains(key);

    public new void Clear()
    {
        keyList.Clear();
        base.Clear();
    }

    public void SortByKey(IComparer<T>? comparer = null) => keyList.Sort(comparer);

    public void SortByKey(Comparison<T> comparison) => keyList.Sort(comparison);

    /// <summary>
    /// The sort is not stable, so keys with equal values may change places.
    /// </summary>
    public void SortByValue(Comparison<V> comparison) => keyList.Sort((a, b) => comparison(this[a], this[b]));

    /// <summary>
    /// Any earlier sorting is lost, as the keys come back in the order of the hash table.
    /// </summary>
    public void UpdateKeyList()
    {
        keyList.Clear();
        keyList.AddRange(base.Keys);
    }

    public override string ToString() => string.Join('\n', keyList.Select(key => $"({key}) = ({this[key]})"));

    bool IsListed(T key)
    {
        var listed = Contains(key);
        if (!listed)
            AOutput.Log($"{GetType().FullName} doesn't have key {key}");
        return listed;
    }
}

public class KWDictionaryEx<T, V> : KWDictionary<T, V> where T : notnull
{
    public KWDictionaryEx()
    {
    }

    public KWDictionaryEx(int capacity, IEqualityComparer<T>? comparer = null) : base(capacity, comparer)
    {
    }

    public KWDictionaryEx(IEqualityComparer<T> comparer) : base(comparer)
    {
    }

    public KWDictionaryEx(IDictionary<T, V> dictionary, IEqualityComparer<T>? comparer = null) : base(dictionary, comparer)
    {
    }
}

public class KWList<T> : List<T>
{
    public KWList()
    {
    }

    public KWList(IEnumerable<T> collection) : base(collection)
    {
    }

    public KWList(int capacity) : base(capacity)
    {
    }

    /// <summary>Removes and returns the last element, if there is one.</summary>
    public T? Pop()
    {
        // For a list of int the result 0 may mean an empty list or a stored 0; only Count tells
        // them apart.
        if (Count == 0)
            return default;

        var last = this[^1];
        RemoveAt(Count - 1);
        return last;
    }

    public override string ToString() => string.Join('\n', this.Select((item, i) => $"({i}) = ({item})"));
}
