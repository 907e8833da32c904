namespace Shared.Util;

/// <summary>
/// Picks from lists. Without a generator of the caller's own, the picks draw from the shared <see cref="Instance"/>.
/// Where a list holds no more than what is asked for, the very same list comes back.
/// </summary>
public static class ApiRandom
{
    public static Random Instance { get; set; } = Random.Shared;

    /// <summary>One item, by weight; any item alike when no item has a weight.</summary>
    public static T RandomOne<T>(IReadOnlyList<T> list, Random? random = null) where T : RandomObject
    {
        ArgumentOutOfRangeException.ThrowIfZero(list.Count, nameof(list));
        random ??= Instance;

        var total = list.Sum(item => item.Weight);
        if (total <= 0)
            return list[random.Next(list.Count)];

        var rest = random.Next(total);
        var index = 0;
        while (rest >= list[index].Weight)
            rest -= list[index++].Weight;
        return list[index];
    }

    /// <summary>Distinct items by their weight plus a random score, highest first.</summary>
    public static IReadOnlyList<T>? GetRandomList<T>(
        IReadOnlyList<T>? list, int count, bool bCanCountEqual, Random? random = null) where T : RandomObject
    {
        if (list == null || count <= 0 || count > list.Count || (count == list.Count && !bCanCountEqual))
            return list;

        random ??= Instance;
        var total = list.Sum(item => item.Weight);
        return [.. list.OrderByDescending(item => (long)item.Weight + random.Next(0, total)).Take(count)];
    }

    /// <summary>Distinct items, each by weight; fewer than asked for when the rest have no weight.</summary>
    public static IReadOnlyList<T> RandomList<T>(
        IReadOnlyList<T> list, int iCount, bool bCanCountEqual, Random? random = null) where T : RandomObject
    {
        if (list.Count < iCount || (list.Count == iCount && !bCanCountEqual))
            return list;

        var weighted = list.Sum(item => item.Weight) > 0;
        var rest = list.Where(item => !weighted || item.Weight > 0).ToList();
        var picked = new List<T>();
        while (picked.Count < iCount && rest.Count > 0)
        {
            var item = RandomOne(rest, random);
            picked.Add(item);
            rest.RemoveAll(other => ReferenceEquals(other, item));
        }

        return picked;
    }

    /// <summary>A shuffle that tends to bring items of high weight to the front, cut to the first items.</summary>
    public static IReadOnlyList<T> Old_RandomList<T>(IReadOnlyList<T> list, int iCount, Random? random = null)
        where T : RandomObject
    {
        ArgumentOutOfRangeException.ThrowIfNegative(iCount);
        random ??= Instance;

        var shuffled = new List<T>(list.Count);
        var before = 0;
        foreach (var item in list)
        {
            var total = before + item.Weight;
            shuffled.Insert(random.Next(total) < before ? shuffled.Count : 0, item);
            before = total;
        }

        return shuffled[..Math.Min(iCount, shuffled.Count)];
    }

    /// <summary>Items without replacement, all alike, in the order of picking.</summary>
    public static IReadOnlyList<T> RandomFromList<T>(IReadOnlyList<T> l, int count, Random? random = null)
    {
        if (l.Count < count)
            return l;

        random ??= Instance;
        var rest = l.ToList();
        var picked = new List<T>();
        while (picked.Count < count)
        {
            var index = random.Next(rest.Count);
            picked.Add(rest[index]);
            rest.RemoveAt(index);
        }

        return picked;
    }

    /// <summary>Distinct integers from a range that includes both ends.</summary>
    public static int[] GetRandom(int minValue, int maxValue, int count, int? exceptValue = null, Random? random = null)
    {
        var pool = Enumerable.Range(minValue, maxValue - minValue + 1).Where(value => value != exceptValue).ToArray();
        ArgumentOutOfRangeException.ThrowIfNegative(count);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(count, pool.Length);

        random ??= Instance;
        for (var i = 0; i < count; i++)
        {
            var pick = random.Next(i, pool.Length);
            (pool[i], pool[pick]) = (pool[pick], pool[i]);
        }

        return pool[..count];
    }
}
