namespace Server.World;

/// <summary>Works out one replay after the other: there is no end to what can be watched, and nobody's fight waits for it.</summary>
sealed class ReplayQueue(GameWorld world)
{
    // The first of them is being worked out.
    readonly Queue<Func<Action>> waiting = [];

    public void Add(Func<Action> show)
    {
        waiting.Enqueue(show);
        if (waiting.Count == 1)
            ShowNext();
    }

    void ShowNext()
    {
        if (waiting.TryPeek(out var show))
            world.Workers(() =>
            {
                var finish = show();
                return () =>
                {
                    waiting.Dequeue();
                    ShowNext();
                    finish();
                };
            });
    }
}
