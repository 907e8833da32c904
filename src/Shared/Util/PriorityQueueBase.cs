namespace Shared.Util;

/// <summary>A queue that gives out its smallest item first; equal items come in no fixed order.</summary>
public sealed class PriorityQueueBase<T>(IComparer<T>? comparer)
{
    const int defaultSize = 100;

    readonly PriorityQueue<T, T> items = new(defaultSize, comparer);

    public PriorityQueueBase() : this(comparer: null)
    {
    }

    public PriorityQueueBase(IEnumerable<T> collection) : this() =>
        items.EnqueueRange(collection.Select(item => (item, item)));

    public int Count => items.Count;

    public bool IsEmpty() => items.Count == 0;

    public void Add(T item) => items.Enqueue(item, item);

    /// <summary>The smallest item, left in place.</summary>
    public T GetMin() => items.TryPeek(out var item, out _) ? item : throw new InvalidOperationException("The queue is empty.");

    public T Remove()
    {
        GetMin();
        return items.Dequeue();
    }

    public void Clear() => items.Clear();
}

public sealed class PriorityQueueNode<T>(T data, float weight)
{
    public T data = data;
    public float weight = weight;
}
