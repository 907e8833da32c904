using Engine.Motion;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Shows a share, such as health. What was lost stays visible for a moment and then follows.</summary>
public sealed class Bar : Component
{
    Tween? follow;
    float remaining;

    public Node? Fill { get; set { field = value; Arrange(); } }

    /// <summary>The part behind the fill that shows what was just lost.</summary>
    public Node? Remainder { get; set { field = value; Arrange(); } }

    public Axis Axis { get; set { field = value; Arrange(); } }

    /// <summary>How long a loss stays before the remainder follows.</summary>
    public float Delay { get; set; } = 0.35f;
    public float FollowSeconds { get; set; } = 0.25f;

    /// <summary>From 0 to 1.</summary>
    public float Value
    {
        get;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (field == value)
                return;
            field = value;
            follow?.Kill();
            if (value < remaining && Live && Remainder.Exists())
                Follow(value);
            else
                remaining = value;
            Arrange();
        }
    }

    protected override void Activated() => Arrange();

    protected override void Deactivated()
    {
        follow?.Kill();
        remaining = Value;
    }

    void Follow(float value)
    {
        var from = remaining;
        follow = Stage.Tweens.Start(this, FollowSeconds, t =>
        {
            remaining = from + (value - from) * t;
            Arrange();
        }).Delayed(Delay);
    }

    void Arrange()
    {
        if (!Live)
            return;
        Show(Fill, Axis, Value);
        Show(Remainder, Axis, remaining);
    }

    /// <summary>Lets a part show a share of itself: a picture that can be filled is cut off, anything else gets shorter.</summary>
    internal static void Show(Node? part, Axis axis, float share)
    {
        if (!part.Exists())
            return;
        if (part.Get<Image>() is { FillMode: not FillMode.None } image)
            image.FillAmount = share;
        else if (part.Rect is { } rect)
            rect.AnchorMax = rect.AnchorMax.With(axis, share);
    }
}
