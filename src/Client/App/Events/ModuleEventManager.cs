namespace Client.App.Events;

/// <summary>Who listens to which module event. Handlers run in the order in which they were added, inside the raising call.</summary>
public static class ModuleEventManager
{
    sealed record Observer(EventCallback Callback, object Owner);

    static readonly Dictionary<string, ObserverList<Observer>> observerMap = [];

    /// <param name="owner">Whoever has all its handlers removed together: one processor, one panel.</param>
    public static void AddEvent(string key, EventCallback callback, object owner)
    {
        if (!observerMap.TryGetValue(key, out var observers))
            observerMap.Add(key, observers = new());
        observers.Add(new(callback, owner));
    }

    public static void RemoveEvent(string key, object owner)
    {
        if (!observerMap.TryGetValue(key, out var observers))
            return;
        observers.RemoveAll(o => ReferenceEquals(o.Owner, owner));
        if (observers.Count == 0)
            observerMap.Remove(key);
    }

    public static void RemoveEventByOwner(object owner)
    {
        foreach (var key in observerMap.Keys.ToArray())
            RemoveEvent(key, owner);
    }

    public static void DispatchEvent(string key, ModuleEvent? data = null)
    {
        data ??= new();
        data.key = key;
        DispatchEvent(data);
    }

    public static void DispatchEvent(ModuleEvent data)
    {
        if (observerMap.TryGetValue(data.key, out var observers))
            observers.ForEach(data, static (observer, data) => observer.Callback(data));
    }

    /// <summary>Whether anybody would hear of it.</summary>
    public static bool Hears(string key) => observerMap.ContainsKey(key);

    /// <summary>All handlers that listen.</summary>
    public static int Count => observerMap.Values.Sum(static observers => observers.Count);

    internal static void Clear() => observerMap.Clear();
}
