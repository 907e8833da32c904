using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Widgets;

/// <summary>Moves one value of a part of a panel whenever the part is shown. Layouts place the kinds below.</summary>
public abstract class UITween<T> : Behaviour
{
    /// <summary>What moves; its own node by default.</summary>
    public Node? scaleObeject { get; set; }

    public T frame { get; set; } = default!;
    public T to { get; set; } = default!;
    public float duration { get; set; } = 1;
    public float delay { get; set; }
    public Ease ease { get; set; } = Ease.Linear;
    public bool isLoop { get; set; }
    public Repeat loopType { get; set; } = Repeat.BackAndForth;

    /// <summary>Off, it switches itself off at its end and waits there to be switched on again.</summary>
    public bool completeActive { get; set; } = true;

    public Tween? tween { get; private set; }

    protected Node Target => scaleObeject ?? Node;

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
        if (Target.Get<Graphic>() is { } graphic)
            graphic.Color = new(graphic.Color, MathHelper.Lerp(frame, to, progress));
    }
}

public sealed class UITweenPostion : UITween<Vector2>
{
    protected override void Show(float progress) => Target.Position = new(Vector2.Lerp(frame, to, progress), Target.Position.Z);
}

/// <summary>How a <see cref="UITweenRotate"/> reads its end value: as an angle, reached on the shorter way or with all full turns, or as a turn from the start.</summary>
public enum RotateMode { Fast = 0, FastBeyond360 = 1, WorldAxisAdd = 2, LocalAxisAdd = 3 }

/// <summary>Turns in degrees.</summary>
public sealed class UITweenRotate : UITween<float>
{
    public RotateMode mode { get; set; } = RotateMode.WorldAxisAdd;

    protected override void Show(float progress) => Target.Rotation = new(0, 0, frame + progress * mode switch
    {
        RotateMode.Fast => MathF.IEEERemainder(to - frame, 360),
        RotateMode.FastBeyond360 => to - frame,
        _ => to,
    });
}

public sealed class UITweenScale : UITween<Vector2>
{
    protected override void Show(float progress) => Target.Scale = new(Vector2.Lerp(frame, to, progress), 1);
}
