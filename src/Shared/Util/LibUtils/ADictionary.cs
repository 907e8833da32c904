namespace Shared.Util.LibUtils;

/// <summary>A small dictionary in the order of adding; keys are equal when they compare as equal.</summary>
public sealed class ADictionary<TKey, TValue> where TKey : IComparable<TKey>
{
    readonly List<Pair<TKey, TValue>> values = [];

    public List<TKey> Keys => [.. values.Select(pair => pair.left)];

    public List<TValue> Values => [.. values.Select(pair => pair.right)];

    public TValue? this[TKey k] => Find(k) is { } pair ? pair.right : default;

    public void Add(TKey k, TValue v)
    {
        if (ContainsKey(k))
            throw new ArgumentException("Already has a same key " + k);
        values.Add(new(k, v));
    }

    public bool ContainsKey(TKey k) => Find(k) != null;

    Pair<TKey, TValue>? Find(TKey key) => values.Find(pair => pair.left.CompareTo(key) == 0);
}
