using Engine.Drawing;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Core;

/// <summary>Moves one value of a part of a panel whenever the part is shown. Layouts place the kinds below.</summary>
public abstract class UITween<T> : Behaviour
{
    public T frame { get; set; } = default!;
    public T to { get; set; } = default!;
    public float duration { get; set; } = 1;
    public float delay { get; set; }
    public Ease ease { get; set; } = Ease.Linear;
    public bool isLoop { get; set; }
    public Repeat loopType { get; set; } = Repeat.BackAndForth;

    /// <summary>Off, it runs only the first time.</summary>
    public bool completeActive { get; set; } = true;

    public Tween? tween { get; private set; }

    /// <summary>Sets the value at a share of the way.</summary>
    protected abstract void Show(float progress);

    protected override void Activated() => Restart();

    protected override void Deactivated() => tween?.Kill();

    public void Restart()
    {
        tween?.Kill();
        Show(0);
        tween = Node.Animate(duration, Show).Eased(ease).Delayed(delay);
        if (isLoop)
            tween.Repeated(-1, loopType);
        tween.Then(() => Enabled = completeActive);
    }
}

public sealed class UITweenAlpha : UITween<float>
{
    protected override void Show(float progress)
    {
        if (Node.Get<Graphic>() is { } graphic)
            graphic.Color = new(graphic.Color, MathHelper.Lerp(frame, to, progress));
    }
}

public sealed class UITweenPostion : UITween<Vector2>
{
    protected override void Show(float progress) => Node.Position = new(Vector2.Lerp(frame, to, progress), Node.Position.Z);
}

/// <summary>Turns in degrees.</summary>
public sealed class UITweenRotate : UITween<float>
{
    protected override void Show(float progress) => Node.Rotation = new(0, 0, MathHelper.Lerp(frame, to, progress));
}

public sealed class UITweenScale : UITween<Vector2>
{
    protected override void Show(float progress) => Node.Scale = new(Vector2.Lerp(frame, to, progress), 1);
}
