namespace Engine.Ui;

/// <summary>The layout groups whose content changed since the last layout; at rest it is empty.</summary>
public sealed class LayoutQueue
{
    readonly Queue<LayoutGroup> changed = [];

    /// <summary>Brings all groups up to date. Runs at the end of each frame; call it where measures are needed at once.</summary>
    public void Run()
    {
        // Placing children may change groups deeper down, which then join the queue.
        while (changed.TryDequeue(out var group))
            if (group.NeedsLayout)
                group.Outermost.LayOut();
    }

    internal void Add(LayoutGroup group) => changed.Enqueue(group);
}
