using Engine.Motion;
using Engine.Scene;

namespace Client.Ui.Stories;

/// <summary>One picture of a cartoon. Stays for its time, then fades.</summary>
public sealed class CartoonPage : ComponentBase
{
    const float FadeSeconds = 1.5f;
    const float FadeDelay = 0.5f;

    Tween? fading;

    /// <summary>Seconds that the page stays.</summary>
    public float delay { get; set; }

    /// <summary>Seconds left.</summary>
    public float curTime { get; private set; }

    protected override void Activated()
    {
        isInitialization = true;
        isComplete = false;
        curTime = delay;
        Node.GetOrAdd<Group>().Alpha = 1;
    }

    protected override void Deactivated() => fading?.Kill();

    protected override void Update(Time time)
    {
        if (curTime > 0)
            curTime -= time.Delta;
        if (curTime <= 0 && !isComplete)
            OnComplete();
    }

    public override void OnComplete()
    {
        isComplete = true;
        var group = Node.GetOrAdd<Group>();
        fading = Node.Animate(FadeSeconds, t => group.Alpha = 1 - t).Delayed(FadeDelay);
    }
}
