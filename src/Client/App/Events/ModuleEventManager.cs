using Engine.Scene;

namespace Client.App.Events;

/// <summary>Who listens to which module event. Handlers run in the order in which they were added, inside the raising call.</summary>
public static class ModuleEventManager
{
    static readonly Dictionary<Type, ObserverList<Delegate>> observerMap = [];

    /// <summary>All handlers that listen.</summary>
    public static int Count => observerMap.Values.Sum(static observers => observers.Count);

    public static IDisposable Listen<T>(Action<T> handler) where T : IModuleEvent<T>
    {
        if (!observerMap.TryGetValue(typeof(T), out var observers))
            observerMap.Add(typeof(T), observers = new());
        observers.Add(handler);
        return new Subscription(() => observers.RemoveFirst(handler));
    }

    public static void DispatchEvent<T>(T data) where T : IModuleEvent<T>
    {
        if (observerMap.TryGetValue(typeof(T), out var observers))
            observers.ForEach(data, static (handler, data) => ((Action<T>)handler)(data));
    }

    internal static void Clear() => observerMap.Clear();
}
