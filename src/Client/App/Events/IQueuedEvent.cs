namespace Client.App.Events;

/// <summary>What a queued event carries, by name. The build makes one for each event of commands.schema.</summary>
public interface IQueuedEvent<TSelf> : IEvent<TSelf> where TSelf : IQueuedEvent<TSelf>
{
    static abstract string Name { get; }

    /// <param name="value">As <see cref="EventBase"/> carries it.</param>
    static abstract TSelf Read(object? value);

    static IDisposable IEvent<TSelf>.Listen(Action<TSelf> handler) => UEventListener.Instance.Listen(handler);
}
