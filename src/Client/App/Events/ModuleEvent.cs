namespace Client.App.Events;

public delegate void EventCallback(ModuleEvent data);

/// <summary>Something that one feature tells the others at once, within the same call.</summary>
public class ModuleEvent(params object?[]? args)
{
    public ModuleEvent() : this(null) { }

    /// <summary>The class of the event unless it was raised under a key.</summary>
    public string key { get => field ??= GetType().FullName!; set; }

    /// <summary>The arguments; null when there are none.</summary>
    public object?[]? sender { get; } = args;
}
