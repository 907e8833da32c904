namespace Client.App.Events;

/// <summary>
/// Handlers in the order in which they were added. They may come and go while the list is walked: an added one is still
/// reached, a removed one is not, and nobody else is left out.
/// </summary>
sealed class ObserverList<T> where T : class
{
    readonly List<T?> items = [];
    int walks;
    bool hasHoles;

    public int Count => items.Count(static item => item is not null);

    public void Add(T item) => items.Add(item);

    public void RemoveFirst(T item) => RemoveAt(items.IndexOf(item));

    public void RemoveLast(T item) => RemoveAt(items.LastIndexOf(item));

    public void ForEach<TArgument>(TArgument argument, Action<T, TArgument> call)
    {
        walks++;
        try
        {
            for (var i = 0; i < items.Count; i++)
                if (items[i] is { } item)
                    call(item, argument);
        }
        finally
        {
            if (--walks == 0 && hasHoles)
            {
                items.RemoveAll(static item => item is null);
                hasHoles = false;
            }
        }
    }

    void RemoveAt(int index)
    {
        if (index < 0)
            return;
        if (walks == 0)
        {
            items.RemoveAt(index);
            return;
        }

        items[index] = null;
        hasHoles = true;
    }
}
