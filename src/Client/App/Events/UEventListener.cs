using System.Collections.Concurrent;
using Engine.Scene;
using Shared.Util;

namespace Client.App.Events;

/// <summary>
/// Brings events from any thread to their handlers on the main thread, once a frame. What workers post waits for the start
/// of the next pass; what handlers post is still delivered in the same one. No lock is held while handlers run.
/// </summary>
public sealed class UEventListener : Singleton<UEventListener>
{
    public delegate void EventCallback(EventBase data);

    /// <summary>Events of workers in one pass. A server may send faster than anybody hears, and no frame waits for its end.</summary>
    const int MostInPass = 1000;

    const int MostWaiting = 5 * MostInPass;

    // A name stays known for good once it was listened to: its events then also reach the scripts.
    readonly ConcurrentDictionary<string, ObserverList<EventCallback>> registedCallbacks = new();
    readonly ConcurrentQueue<EventBase> inbox = new();
    readonly Queue<EventBase> lEvents = new();
    int passThread;

    /// <summary>All handlers that listen.</summary>
    public int Count => registedCallbacks.Values.Sum(static callbacks => callbacks.Count);

    /// <summary>Whoever posts from a worker does well to pause.</summary>
    public bool IsFull => inbox.Count > MostWaiting;

    public void RegistEventListener(string sEventName, EventCallback eventCallback) =>
        registedCallbacks.GetOrAdd(sEventName, static _ => new()).Add(eventCallback);

    public void UnregistEventListener(string sEventName, EventCallback eventCallback)
    {
        if (registedCallbacks.TryGetValue(sEventName, out var callbacks))
            callbacks.RemoveFirst(eventCallback);
    }

    /// <summary>Listens until the result is disposed; components hand it to <see cref="Component.Own"/>.</summary>
    public IDisposable Listen(string sEventName, EventCallback eventCallback)
    {
        RegistEventListener(sEventName, eventCallback);
        return new Subscription(() => UnregistEventListener(sEventName, eventCallback));
    }

    /// <summary>Listens to an event for what it carries.</summary>
    public IDisposable Listen<T>(Action<T> handler) where T : IQueuedEvent<T> => Listen(T.Name, data => handler(T.Read(data.eventValue)));

    /// <summary>Safe on any thread.</summary>
    public void DispatchEvent(string eventName, object? eventValue = null) => DispatchEvent(new EventBase(eventName, eventValue));

    public void DispatchEvent<T>(T eventInstance) where T : EventBase
    {
        if (!registedCallbacks.ContainsKey(eventInstance.sEventName))
            return;
        if (Volatile.Read(ref passThread) == Environment.CurrentManagedThreadId)
            lEvents.Enqueue(eventInstance);
        else
            inbox.Enqueue(eventInstance);
    }

    /// <summary>Delivers what waits, in its order.</summary>
    public void OnTick()
    {
        if (passThread != 0)
            return;
        for (var count = Math.Min(inbox.Count, MostInPass); count > 0 && inbox.TryDequeue(out var waiting); count--)
            lEvents.Enqueue(waiting);
        Volatile.Write(ref passThread, Environment.CurrentManagedThreadId);
        try
        {
            while (lEvents.TryDequeue(out var next))
                Deliver(next);
        }
        finally
        {
            Volatile.Write(ref passThread, 0);
        }
    }

    void Deliver(EventBase data)
    {
        registedCallbacks[data.sEventName].ForEach(data, static (callback, data) =>
        {
            try
            {
                callback(data);
            }
            catch (Exception error)
            {
                AOutput.LogError($"Event {data.sEventName}: {error}");
            }
        });
        LuaManager.Instance.OnProtocol(data.sEventName, [data]);
    }
}
