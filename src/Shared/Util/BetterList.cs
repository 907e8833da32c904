namespace Shared.Util;

/// <summary>A list whose storage callers may read in place; it stays for reuse until released.</summary>
public sealed class BetterList<T>
{
    const int FirstCapacity = 32;

    public delegate int CompareFunc(T left, T right);

    public T[]? buffer { get; private set; }

    public int size { get; private set; }

    /// <summary>Any element of the storage, also one behind those in use.</summary>
    public T this[int i]
    {
        get => Storage[i];
        set => Storage[i] = value;
    }

    T[] Storage => buffer ?? throw new IndexOutOfRangeException("The list is empty.");

    Span<T> Used => buffer.AsSpan(0, size);

    public IEnumerator<T> GetEnumerator()
    {
        for (var i = 0; i < size; i++)
            yield return buffer![i];
    }

    public void Add(T item) => Insert(size, item);

    /// <summary>Inserts before the element at the index, or at the end if there is none.</summary>
    public void Insert(int index, T item)
    {
        if (buffer == null || size == buffer.Length)
            Resize(Math.Max(size * 2, FirstCapacity));
        if (index < 0 || index > size)
            index = size;

        Used[index..].CopyTo(buffer.AsSpan(index + 1));
        buffer![index] = item;
        size++;
    }

    public bool Contains(T item) => IndexOf(item) >= 0;

    public int IndexOf(T item) => buffer == null ? -1 : Array.IndexOf(buffer, item, 0, size);

    public bool Remove(T item)
    {
        var index = IndexOf(item);
        RemoveAt(index);
        return index >= 0;
    }

    public void RemoveAt(int index)
    {
        if (index < 0 || index >= size)
            return;

        Used[(index + 1)..].CopyTo(Used[index..]);
        buffer![--size] = default!;
    }

    public T? Pop()
    {
        if (size == 0)
            return default;

        var last = buffer![size - 1];
        RemoveAt(size - 1);
        return last;
    }

    public void Clear() => size = 0;

    public void Release()
    {
        size = 0;
        buffer = null;
    }

    /// <summary>The storage itself, cut to the elements in use.</summary>
    public T[]? ToArray()
    {
        if (size == 0)
            buffer = null;
        else if (size < buffer!.Length)
            Resize(size);
        return buffer;
    }

    /// <summary>Sorts in place and keeps the order of equal elements.</summary>
    public void Sort(CompareFunc comparer) =>
        Used.ToArray().Order(Comparer<T>.Create(new(comparer))).ToArray().CopyTo(Used);

    void Resize(int capacity)
    {
        var resized = new T[capacity];
        Used.CopyTo(resized);
        buffer = resized;
    }
}
