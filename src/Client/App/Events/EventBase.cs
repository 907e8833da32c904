namespace Client.App.Events;

/// <summary>Something that happened, mostly an answer or message of the server, on its way to the main thread.</summary>
public class EventBase
{
    public EventBase() => sEventName = GetType().FullName!;

    public EventBase(string eventName, object? ev) => (sEventName, eventValue) = (eventName, ev);

    public string sEventName { get; }

    /// <summary>One value as it is, several as an array, or null.</summary>
    public object? eventValue { get; }

    public object?[]? eventValues => eventValue as object?[];
}
