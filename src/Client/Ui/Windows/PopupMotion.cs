using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Windows;

/// <summary>
/// How windows and veils arrive and leave. Stands on a part of a panel, never on its root, which sorting resets.
/// A scale of 1 only fades, which a whole screen may do as well.
/// </summary>
public sealed class PopupMotion : Behaviour
{
    const float ArriveSeconds = 0.22f;
    internal const float LeaveSeconds = 0.15f;

    Tween? moving;
    Tween? fading;
    bool isInterrupted;

    public float ArriveScale { get; set; } = 0.85f;
    public float LeaveScale { get; set; } = 0.92f;
    public float FadeSeconds { get; set; } = 0.12f;

    /// <summary>Seconds before it can be seen. What is over sooner never shows.</summary>
    public float ArriveAfter { get; set; }

    internal bool IsMoving => moving is { IsRunning: true } || fading is { IsRunning: true };

    Group Group => Node.GetOrAdd<Group>();

    protected override void Activated()
    {
        // Whoever comes back while still leaving goes on from there instead of blinking.
        if (!isInterrupted)
        {
            Node.Scale = new Vector3(ArriveScale);
            Group.Alpha = 0;
        }

        isInterrupted = false;
        Group.TakesHits = true;

        // A veil is one picture anyway.
        Group.AsOne = Node.Children.Count > 0;
        Start(1, ArriveSeconds, Ease.OutBack, 1, FadeSeconds);
        moving!.Delayed(ArriveAfter);
        fading!.Delayed(ArriveAfter);
    }

    /// <summary>Takes no more clicks and goes.</summary>
    internal void Leave()
    {
        Group.TakesHits = false;
        Start(LeaveScale, LeaveSeconds, Ease.InQuad, 0, LeaveSeconds);
    }

    internal void Interrupt()
    {
        isInterrupted = true;
        Stop();
    }

    protected override void Deactivated() => Stop();

    void Stop()
    {
        moving?.Kill();
        fading?.Kill();
    }

    // Real time, so that windows also move over a paused battle.
    void Start(float scale, float seconds, Ease ease, float alpha, float fadeSeconds)
    {
        Stop();
        var group = Group;
        var from = group.Alpha;
        moving = Node.ScaleTo(scale, seconds).Eased(ease).InRealTime();

        // Who comes is nearly there before who goes has left: what lies behind both hardly shines through.
        fading = Node.Animate(fadeSeconds, t => group.Alpha = from + (alpha - from) * t).Eased(alpha > 0 ? Ease.OutQuad : Ease.InQuad).InRealTime();
    }
}
