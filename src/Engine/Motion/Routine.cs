using Engine.Scene;

namespace Engine.Motion;

/// <summary>A running sequence of steps on the main thread.</summary>
public sealed class Routine
{
    readonly Stage stage;
    readonly IEnumerator<Wait> steps;
    internal Wait Waiting;
    internal float Left;
    internal long Since;
    bool moving;
    bool stopped;

    internal Routine(Stage stage, IEnumerator<Wait> steps, Node? owner) => (this.stage, this.steps, Owner) = (stage, steps, owner);

    /// <summary>Whose pace it keeps; null for one of the stage's own.</summary>
    internal Node? Owner { get; }

    public bool IsRunning { get; private set; } = true;

    /// <summary>
    /// Ends it now and runs its finally blocks; from inside the routine, as soon as its slice ends.
    /// A block that fails is reported: whoever stops a routine has more to take down.
    /// </summary>
    public void Stop()
    {
        if (!IsRunning)
            return;
        IsRunning = false;
        if (moving)
            stopped = true;
        else
            stage.Guard(steps.Dispose, "routine");
    }

    /// <summary>Runs the next slice; true while there is more to come.</summary>
    internal bool MoveNext(long frame)
    {
        moving = true;
        try
        {
            if (steps.MoveNext() && !stopped)
            {
                Waiting = steps.Current;
                Left = Waiting.Amount;
                Since = frame;
                return true;
            }
        }
        catch
        {
            IsRunning = false;
            throw;
        }
        finally
        {
            moving = false;
        }

        IsRunning = false;
        steps.Dispose();
        return false;
    }
}
