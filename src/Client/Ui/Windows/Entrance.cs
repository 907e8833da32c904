using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Windows;

/// <summary>Lets a part of a panel pop up or slide in when it is shown; the part ends where the layout has it.</summary>
public sealed class Entrance : Behaviour
{
    Vector3? home;
    Tween? tween;

    /// <summary>Where it comes from, seen from its place.</summary>
    public Vector2 Offset { get; set; }
    public float Scale { get; set; } = 1;
    public float Delay { get; set; }
    public float Seconds { get; set; } = 0.25f;

    /// <summary>How far it springs beyond its place.</summary>
    public float Overshoot { get; set; } = 1.7f;

    protected override void Activated()
    {
        home ??= Node.Position;
        Show(0);
        if (Delay > 0 && Scale != 1)
            Node.Scale = Vector3.Zero; // what stamps down late must not hang there before
        tween = Node.Animate(Seconds, Show).Eased(Ease.OutBack, Overshoot).Delayed(Delay).InRealTime();
    }

    protected override void Deactivated()
    {
        tween?.Kill();
        Show(1);
    }

    void Show(float progress)
    {
        if (Offset != Vector2.Zero)
            Node.Position = home!.Value + new Vector3(Offset, 0) * (1 - progress);
        if (Scale != 1)
            Node.Scale = new Vector3(Scale + (1 - Scale) * progress);
    }
}
