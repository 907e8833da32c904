namespace Engine.Assets;

/// <summary>Loading that goes on while frames are drawn. Wait for the task in a routine, or show the progress.</summary>
public sealed class Loading
{
    readonly int count;
    int done;

    internal Loading(int count, Func<Action, Task> load)
    {
        this.count = count;
        Task = load(() => Interlocked.Increment(ref done));
    }

    public Task Task { get; }
    public bool IsDone => Task.IsCompleted;

    /// <summary>From 0 to 1.</summary>
    public float Progress => IsDone || count == 0 ? 1 : (float)Volatile.Read(ref done) / count;
}
