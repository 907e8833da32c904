namespace Client.App.Events;

/// <summary>Something that happens now and then, with what there is to know about it.</summary>
public interface IEvent<TSelf> where TSelf : IEvent<TSelf>
{
    /// <summary>Calls the handler each time, until the result is disposed.</summary>
    static abstract IDisposable Listen(Action<TSelf> handler);
}
