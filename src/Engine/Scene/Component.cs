using System.Collections.Concurrent;
using System.Reflection;
using Engine.Motion;

namespace Engine.Scene;

/// <summary>
/// Behaviour of one node. Overrides only the steps it needs:
/// Created and Activated run inside the call that adds or shows it, Started at the end of that frame, before it is drawn,
/// and Update from the next one on.
/// </summary>
public abstract class Component
{
    internal int StepIndex = -1;
    internal bool Live;
    internal long BirthFrame;
    bool started;
    bool ended;
    OwnedWork? work;

    /// <summary>The node this belongs to; set before Created runs.</summary>
    public Node Node { get; internal set; } = null!;

    public Stage Stage => Node.Stage ?? throw new InvalidOperationException($"{Node.Path} is not on a stage");

    public bool IsDestroyed => ended || Node is { IsDestroyed: true };

    public bool Enabled
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Node?.Refresh(this);
        }
    } = true;

    protected virtual void Created() { }
    protected virtual void Activated() { }
    protected virtual void Started() { }
    protected virtual void Update(Time time) { }
    protected virtual void LateUpdate(Time time) { }
    protected virtual void Deactivated() { }
    protected virtual void Destroyed() { }

    /// <summary>
    /// Runs a routine that ends with this component: its first slice at once, and its finally blocks
    /// when it is stopped because the node was hidden or destroyed.
    /// </summary>
    public Routine Run(IEnumerator<Wait> steps) => (work ??= new()).Add(Stage.Routines.Start(steps, Node));

    /// <summary>Calls back once after some game time unless this component is hidden or destroyed before.</summary>
    public Routine After(float seconds, Action action)
    {
        return Run(Steps());
        IEnumerator<Wait> Steps()
        {
            yield return Wait.Seconds(seconds);
            action();
        }
    }

    /// <summary>Calls back at once and again after every second of real time until this component is hidden or destroyed.</summary>
    public Routine EverySecond(Action action)
    {
        return Run(Steps());
        IEnumerator<Wait> Steps()
        {
            while (true)
            {
                action();
                yield return Wait.RealSeconds(1);
            }
        }
    }

    /// <summary>Takes over something that has to be undone when this component is destroyed, such as a subscription.</summary>
    public T Own<T>(T subscription) where T : IDisposable
    {
        (work ??= new()).Add(subscription);
        return subscription;
    }

    /// <summary>For the engine's own components, which keep their lists up to date whatever a subclass overrides.</summary>
    internal virtual void LiveChanged() { }

    internal void Create() => Created();

    internal void SetLive(bool live, Stage stage)
    {
        if (Live == live)
            return;
        Live = live;
        LiveChanged();
        var steps = StepsOf(GetType());
        if (live)
        {
            BirthFrame = started ? 0 : stage.Frame;
            if (steps != StepKinds.None)
                stage.Add(this);
            if (!started && (steps & StepKinds.Start) != 0)
                stage.AddNewcomer(this);
            stage.Guard(this, static c => c.Activated());
        }
        else
        {
            if (StepIndex >= 0)
                stage.Remove(this);
            work?.StopRoutines();
            stage.Guard(this, static c => c.Deactivated());
        }
    }

    internal void Step(Time time)
    {
        if (!started)
        {
            if (BirthFrame >= time.Frame)
                return;
            Start();
            if (!Live)
                return;
        }

        Update(time);
    }

    internal void Start()
    {
        if (started || !Live)
            return;
        started = true;
        Started();
    }

    /// <summary>Lets <see cref="Started"/> run again when this is shown the next time.</summary>
    protected void StartAgain() => started = false;

    internal void LateStep(Time time)
    {
        if (started)
            LateUpdate(time);
    }

    internal void Destroy(Stage? stage)
    {
        if (ended)
            return;
        ended = true;
        work?.End();
        if (stage is null)
            Destroyed();
        else
            stage.Guard(this, static c => c.Destroyed());
    }

    // Most components have no per-frame step; only those that override one are visited each frame.
    [Flags]
    internal enum StepKinds { None = 0, Update = 1, Late = 2, Start = 4 }

    static readonly ConcurrentDictionary<Type, StepKinds> Overrides = new();

    internal static StepKinds StepsOf(Type type) => Overrides.GetOrAdd(type, static t =>
        (Has(t, nameof(Update)) ? StepKinds.Update : 0) | (Has(t, nameof(Started)) ? StepKinds.Start | StepKinds.Update : 0) | (Has(t, nameof(LateUpdate)) ? StepKinds.Late | StepKinds.Update : 0));

    static bool Has(Type type, string method) =>
        type.GetMethod(method, BindingFlags.Instance | BindingFlags.NonPublic, method == nameof(Started) ? [] : [typeof(Time)])!.DeclaringType != typeof(Component);
}
