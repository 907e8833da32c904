namespace Client.App.Features;

/// <summary>One part of a feature's logic: it listens to events, keeps client data up to date and opens windows.</summary>
public abstract class Processor(Module module)
{
    readonly List<IDisposable> listening = [];

    public Module module { get; } = module;

    /// <summary>Runs once its module events are listened to.</summary>
    protected virtual void OnInit() { }

    /// <summary>Undoes what OnInit did; module events end by themselves.</summary>
    protected virtual void OnRemove() { }

    protected internal virtual void OnUpdate() { }

    /// <summary>The module events to listen to until removal.</summary>
    protected virtual IReadOnlyDictionary<string, EventCallback>? ListenModuleEvents() => null;

    /// <summary>Hears a queued event, such as an answer of the server, until removal.</summary>
    protected void Listen<T>(Action<T> handler) where T : IQueuedEvent<T> => listening.Add(UEventListener.Instance.Listen(handler));

    public static void DispatchEvent(string key, ModuleEvent? data = null) => ModuleEventManager.DispatchEvent(key, data);

    internal void RegisterEvents()
    {
        foreach (var (key, callback) in ListenModuleEvents() ?? new Dictionary<string, EventCallback>())
            ModuleEventManager.AddEvent(key, callback, this);
        OnInit();
    }

    internal void RemoveEvents()
    {
        try
        {
            OnRemove();
        }
        finally
        {
            ModuleEventManager.RemoveEventByOwner(this);
            listening.ForEach(static l => l.Dispose());
            listening.Clear();
        }
    }
}

/// <summary>What most features derive from; no different from <see cref="Processor"/>.</summary>
public abstract class BaseProcessor(Module module) : Processor(module);
