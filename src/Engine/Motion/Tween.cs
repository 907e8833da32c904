namespace Engine.Motion;

public enum Repeat { Restart, BackAndForth, Further }

/// <summary>Moves a value over time. Set it up in the frame that starts it; it begins with that frame's motion step.</summary>
public sealed class Tween
{
    readonly Action<float> apply;
    readonly float duration;
    Ease ease = Ease.OutQuad;
    float strength;
    float delay;
    int loops = 1;
    Repeat repeat;
    Action? ended;

    /// <summary>Single precision would swallow the frames of something that moves for days.</summary>
    double elapsed;

    internal Tween(object target, float duration, Action<float> apply) => (Target, this.duration, this.apply) = (target, duration, apply);

    internal object Target { get; }
    internal bool Unscaled { get; private set; }
    public bool IsRunning { get; private set; } = true;
    public bool IsPaused { get; private set; }

    public Tween Eased(Ease ease, float strength = 0)
    {
        (this.ease, this.strength) = (ease, strength);
        return this;
    }

    public Tween Delayed(float seconds)
    {
        delay = seconds;
        return this;
    }

    /// <summary>Negative count: for ever.</summary>
    public Tween Repeated(int count, Repeat repeat = Repeat.Restart)
    {
        (loops, this.repeat) = (count, repeat);
        return this;
    }

    /// <summary>Runs on real time, so that a paused game still moves its windows.</summary>
    public Tween InRealTime()
    {
        Unscaled = true;
        return this;
    }

    public Tween Then(Action action)
    {
        ended += action;
        return this;
    }

    public void Pause() => IsPaused = true;
    public void Resume() => IsPaused = false;
    public void Kill() => IsRunning = false;

    public void Restart()
    {
        elapsed = 0;
        IsPaused = false;
        apply(Progress(0));
    }

    /// <summary>Jumps to the end and reports it; endless ones just stop where a round ends.</summary>
    public void Complete()
    {
        if (!IsRunning)
            return;
        IsRunning = false;
        apply(Progress(Math.Max(loops, 1)));
        ended?.Invoke();
    }

    internal void Step(float delta)
    {
        if (IsPaused)
            return;
        if (delay > 0)
        {
            delay -= delta;
            if (delay > 0)
                return;
            delta = -delay;
        }

        elapsed += delta;
        var rounds = duration > 0 ? elapsed / duration : Math.Max(loops, 1);
        if (loops >= 0 && rounds >= loops)
            Complete();
        else
            apply(Progress(rounds));
    }

    float Progress(double rounds)
    {
        var round = Math.Floor(rounds);
        var part = (float)(rounds - round);
        if (part == 0 && round > 0)
        {
            round--;
            part = 1;
        }

        return repeat switch
        {
            Repeat.BackAndForth when round % 2 == 1 => ease.At(1 - part, strength),
            Repeat.Further => (float)round + ease.At(part, strength),
            _ => ease.At(part, strength),
        };
    }
}
