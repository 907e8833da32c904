namespace Engine.Scene;

/// <summary>Undoes something once.</summary>
public sealed class Subscription(Action undo) : IDisposable
{
    Action? undo = undo;

    public void Dispose() => Interlocked.Exchange(ref undo, null)?.Invoke();
}
