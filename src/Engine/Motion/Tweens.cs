/*
 * Holds a stage's tweens in the order they were started and advances them in Step, which also
 * drops those that have ended. Kill and Complete only mark a tween as ended, so it stays in the
 * list, and in Count, until the next Step has run.
 */
using Engine.Scene;

namespace Engine.Motion;

/// <summary>Runs all tweens of a stage; one whose target was destroyed ends without a word.</summary>
public sealed class Tweens(Stage stage)
{
    readonly List<Tween> running = [];

    internal int Count => running.Count;

    /// <summary>Calls <paramref name="apply"/> with the eased progress, usually 0 to 1, each frame.</summary>
    public Tween Start(object target, float duration, Action<float> apply)
    {
        var tween = new Tween(target, duration, apply);
        running.Add(tween);
        return tween;
    }

    public void Kill(object target)
    {
        foreach (var tween in running)
            if (tween.Target == target)
                tween.Kill();
    }

    public void Complete(object target)
    {
        // Works on a copy because a tween's callbacks may start others, and adding to the list
        // would break the enumeration.
        foreach (var tween in running.Where(t => t.Target == target).ToArray())
            tween.Complete();
    }

    internal void Step(Time time)
    {
        // The count is taken first, so tweens started by callbacks during this loop wait for the
        // next step.
        for (int i = 0, count = running.Count; i < count; i++)
        {
            var tween = running[i];
            if (!tween.IsRunning)
                continue;
            if (tween.Target is Node { IsDestroyed: true } or Component { IsDestroyed: true })
            {
                tween.Kill();
                continue;
            }

            try
            {
                // Real time skips the node's pace as well as the time scale.
                tween.Step(tween.Unscaled ? time.Unscaled : time.Delta * PaceOf(tween.Target));
            }
            catch (Exception error)
            {
                // Ended here, or it could fail again each frame; the other tweens carry on.
                tween.Kill();
                stage.Failed(error, "tween");
            }
        }

        running.RemoveAll(static t => !t.IsRunning);
    }

    static float PaceOf(object target) => target switch
    {
        Node node => node.PaceInTree,
        Component { Node: { } node } => node.PaceInTree,
        _ => 1,
    };
}
