namespace Client.App.Features;

/// <summary>One part of a feature's logic: it listens to events, keeps client data up to date and opens windows.</summary>
public abstract class Processor(Module module)
{
    readonly List<IDisposable> listening = [];

    public Module module { get; } = module;

    protected virtual void OnInit() { }

    internal void RegisterEvents() => OnInit();

    /// <summary>Undoes what OnInit did; listening ends by itself.</summary>
    protected virtual void OnRemove() { }

    protected internal virtual void OnUpdate() { }

    /// <summary>Hears an event, such as an answer of the server, until removal.</summary>
    protected void Listen<T>(Action<T> handler) where T : IEvent<T> => listening.Add(T.Listen(handler));

    internal void RemoveEvents()
    {
        try
        {
            OnRemove();
        }
        finally
        {
            listening.ForEach(static l => l.Dispose());
            listening.Clear();
        }
    }
}

/// <summary>What most features derive from; no different from <see cref="Processor"/>.</summary>
public abstract class BaseProcessor(Module module) : Processor(module);
