using Engine.Scene;

namespace Engine.Motion;

/// <summary>
/// Runs all routines of a stage. Those started here outlive scenes and panels;
/// a component's own go through <see cref="Component.Run"/> and end with it.
/// </summary>
public sealed class Routines(Stage stage)
{
    readonly List<Routine> running = [];

    internal int Count => running.Count;

    /// <summary>The first slice runs before this returns.</summary>
    public Routine Start(IEnumerator<Wait> steps) => Start(steps, null);

    internal Routine Start(IEnumerator<Wait> steps, Node? owner)
    {
        var routine = new Routine(stage, steps, owner);
        if (Move(routine))
            running.Add(routine);
        return routine;
    }

    internal void Step(Time time)
    {
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            var routine = running[i];
            if (routine.IsRunning && routine.Waiting.What != Wait.Kind.EndOfFrame)
                Advance(routine, time);
        }

        running.RemoveAll(static r => !r.IsRunning);
    }

    internal void EndFrame()
    {
        for (int i = 0, count = running.Count; i < count; i++)
            if (running[i] is { IsRunning: true, Waiting.What: Wait.Kind.EndOfFrame } routine)
                Move(routine);
    }

    void Advance(Routine routine, Time time)
    {
        try
        {
            if (!IsDue(routine, time))
                return;
        }
        catch (Exception error)
        {
            // A condition that fails would fail again in every frame.
            routine.Stop();
            stage.Failed(error, "routine");
            return;
        }

        Move(routine);
    }

    static bool IsDue(Routine routine, Time time)
    {
        ref var wait = ref routine.Waiting;
        switch (wait.What)
        {
            // A slice that ran earlier in this very frame waits for the next one.
            case Wait.Kind.NextFrame: return routine.Since < time.Frame;
            case Wait.Kind.Seconds: return routine.Since < time.Frame && (routine.Left -= time.Delta * (routine.Owner?.PaceInTree ?? 1)) <= 0;
            case Wait.Kind.Unscaled: return routine.Since < time.Frame && (routine.Left -= time.Unscaled) <= 0;
            case Wait.Kind.Until: return ((Func<bool>)wait.Subject!)();
            case Wait.Kind.Routine: return !((Routine)wait.Subject!).IsRunning;
            default: return ((Task)wait.Subject!).IsCompleted;
        }
    }

    bool Move(Routine routine)
    {
        try
        {
            if (routine.Waiting.Subject is Task { IsFaulted: true } task)
            {
                routine.Stop();
                throw task.Exception!.InnerException!;
            }

            return routine.MoveNext(stage.Frame);
        }
        catch (Exception error)
        {
            stage.Failed(error, "routine");
            return false;
        }
    }
}
