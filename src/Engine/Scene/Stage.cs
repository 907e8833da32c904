using System.Collections.Concurrent;
using Engine.Input;
using Engine.Motion;
using Engine.Ui;

namespace Engine.Scene;

/// <summary>The running tree and its frame. Works without a window: call <see cref="Step"/> with any frame time.</summary>
public sealed class Stage
{
    const float LongestFrame = 0.33f;

    /// <summary>What starts may show others, which start in the same frame; an endless chain of them goes on with the next one.</summary>
    const int StartRounds = 8;

    readonly ConcurrentQueue<Action> posted = new();
    readonly List<Action<Time>>[] phases = [.. Enum.GetValues<FramePhase>().Select(_ => new List<Action<Time>>())];
    readonly List<Component?> steps = [];
    readonly List<Component> newcomers = [];
    readonly List<Node> doomed = [];
    readonly Thread thread = Thread.CurrentThread;
    int holes;
    double total;

    public Stage()
    {
        Routines = new(this);
        Tweens = new(this);
        Pointer = new(this);
        Keyboard = new(this);
        Root = new Node("Root");
        Root.SetRoot(this);
        On(FramePhase.Input, Pointer.Update);
        On(FramePhase.Layout, _ => Layout.Run());
    }

    public Node Root { get; }
    public Routines Routines { get; }
    public Tweens Tweens { get; }
    public Screen Screen { get; } = new();
    public Pointer Pointer { get; }
    public Keyboard Keyboard { get; }
    public LayoutQueue Layout { get; } = new();
    public long Frame { get; private set; }

    /// <summary>That of the running or last frame.</summary>
    public Time Time { get; private set; }

    /// <summary>Scales the time that timers, routines, tweens and components see.</summary>
    public float TimeScale { get; set; } = 1;

    /// <summary>Plays a sound of the user interface by its name; set by whoever owns the speakers.</summary>
    public Action<string> PlaySound { get; set; } = static _ => { };

    /// <summary>Told of every error of a single component, routine or handler; the frame goes on without it.</summary>
    public Action<Exception, string> Failed { get; set; } = static (error, where) => Console.Error.WriteLine($"{where}: {error}");

    /// <summary>Runs something on the main thread with the next frame; the only way in from other threads.</summary>
    public void Post(Action action) => posted.Enqueue(action);

    public IDisposable On(FramePhase phase, Action<Time> step)
    {
        phases[(int)phase].Add(step);
        return new Subscription(() => phases[(int)phase].Remove(step));
    }

    public void Step(float seconds)
    {
        AssertMainThread();
        var unscaled = Math.Clamp(seconds, 0, LongestFrame);
        var delta = unscaled * TimeScale;
        total += delta;
        var time = Time = new Time(delta, unscaled, total, ++Frame);

        Run(FramePhase.Input, time);
        for (var count = posted.Count; count > 0 && posted.TryDequeue(out var action); count--)
            Guard(action, "posted work");
        Run(FramePhase.Events, time);
        Run(FramePhase.Root, time);
        StepComponents(time, late: false);
        Tweens.Step(time);
        Routines.Step(time);
        StepComponents(time, late: true);
        Routines.EndFrame();
        Run(FramePhase.EndOfFrame, time);
        for (var i = 0; i < doomed.Count; i++)
            doomed[i].End(this);
        doomed.Clear();
        StartNewcomers();
        Run(FramePhase.Layout, time);
    }

    /// <summary>What has appeared in this frame is complete before it is drawn.</summary>
    void StartNewcomers()
    {
        for (var round = 0; newcomers.Count > 0 && round < StartRounds; round++)
        {
            Layout.Run(); // they may ask how large they are
            var count = newcomers.Count;
            for (var i = 0; i < count; i++)
                Guard(newcomers[i], static c => c.Start());
            newcomers.RemoveRange(0, count);
        }
    }

    public void AssertMainThread()
    {
        if (Thread.CurrentThread != thread)
            throw new InvalidOperationException("The scene tree belongs to the main thread; use Stage.Post");
    }

    public void Guard(Action action, string where)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            Failed(error, where);
        }
    }

    internal void Guard(Component component, Action<Component> step)
    {
        try
        {
            step(component);
        }
        catch (Exception error)
        {
            Failed(error, $"{component.GetType().Name} on {component.Node.Path}");
        }
    }

    internal void DestroyLater(Node node) => doomed.Add(node);

    internal void Add(Component component)
    {
        component.StepIndex = steps.Count;
        steps.Add(component);
    }

    internal void AddNewcomer(Component component) => newcomers.Add(component);

    internal void Remove(Component component)
    {
        steps[component.StepIndex] = null;
        component.StepIndex = -1;
        holes++;
    }

    void StepComponents(Time time, bool late)
    {
        // Components that appear during the walk stand behind the end and wait for the next frame.
        for (int i = 0, count = steps.Count; i < count; i++)
        {
            if (steps[i] is not { } component)
                continue;
            try
            {
                var own = time.At(component.Node.PaceInTree);
                if (late)
                    component.LateStep(own);
                else
                    component.Step(own);
            }
            catch (Exception error)
            {
                Failed(error, $"{component.GetType().Name} on {component.Node.Path}");
            }
        }

        if (holes > 64 && holes > steps.Count / 4)
            Compact();
    }

    void Compact()
    {
        var next = 0;
        for (var i = 0; i < steps.Count; i++)
            if (steps[i] is { } component)
            {
                component.StepIndex = next;
                steps[next++] = component;
            }

        steps.RemoveRange(next, steps.Count - next);
        holes = 0;
    }

    void Run(FramePhase phase, Time time)
    {
        var list = phases[(int)phase];
        for (var i = 0; i < list.Count; i++)
        {
            try
            {
                list[i](time);
            }
            catch (Exception error)
            {
                Failed(error, phase.ToString());
            }
        }
    }
}
