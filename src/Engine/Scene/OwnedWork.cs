using Engine.Motion;

namespace Engine.Scene;

/// <summary>What a component started or subscribed to, ended together with it.</summary>
sealed class OwnedWork
{
    readonly List<Routine> routines = [];
    readonly List<IDisposable> owned = [];

    public Routine Add(Routine routine)
    {
        routines.RemoveAll(static r => !r.IsRunning);
        if (routine.IsRunning)
            routines.Add(routine);
        return routine;
    }

    public void Add(IDisposable subscription) => owned.Add(subscription);

    public void StopRoutines()
    {
        // A finally block may start or stop others while we walk.
        foreach (var routine in routines.ToArray())
            routine.Stop();
        routines.Clear();
    }

    public void End()
    {
        StopRoutines();
        foreach (var subscription in owned.ToArray())
            subscription.Dispose();
        owned.Clear();
    }
}
