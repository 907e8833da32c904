using Engine.Scene;

namespace Client.Ui.Widgets;

/// <summary>Ends a passing figure or effect: it goes back to its pool, or is destroyed when it came from none.</summary>
public sealed class DelayDestroy : Behaviour
{
    float destroyTime;

    /// <summary>Seconds after it was shown; below 0 for never.</summary>
    public float delayTime { get; set; } = -1;

    protected override void Activated()
    {
        destroyTime = delayTime;
        foreach (var figure in Node.AllBelow<Figure>())
            figure.Restart();
    }

    protected override void Update(Time time)
    {
        if (delayTime < 0 || (destroyTime -= time.Delta) > 0)
            return;
        if (Node.Get<CacheObject>() is null)
            Node.Destroy();
        else
            CachePoolManager.Instance.Despawn(Node);
    }
}
