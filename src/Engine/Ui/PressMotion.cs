using Engine.Input;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Ui;

/// <summary>Shrinks under the finger and springs back.</summary>
public sealed class PressMotion : Behaviour, IPointerHandler
{
    Vector3 home;
    Tween? tween;

    /// <summary>What shrinks; the node itself by default.</summary>
    public Node? Target { get; set; }
    public float PressedScale { get; set; } = 0.94f;
    public float PressSeconds { get; set; } = 0.06f;
    public float ReleaseSeconds { get; set; } = 0.14f;

    /// <summary>How far it springs beyond its size; 0 for the usual.</summary>
    public float Overshoot { get; set; }

    public PointerEvents Handles => PointerEvents.Down | PointerEvents.Up;

    public void Handle(PointerEvents what, Pointer pointer)
    {
        var target = Target ?? Node;
        if (what == PointerEvents.Down)
        {
            if (Node.Get<Widget>() is { Interactable: false })
                return;
            if (tween is not { IsRunning: true })
                home = target.Scale;
            Start(target.ScaleTo(home * PressedScale, PressSeconds).Eased(Ease.Linear));
        }
        else if (tween is not null)
        {
            Start(target.ScaleTo(home, ReleaseSeconds).Eased(Ease.OutBack, Overshoot));
        }
    }

    protected override void Deactivated()
    {
        if (tween is null)
            return;
        tween.Kill();
        tween = null;
        (Target ?? Node).Scale = home;
    }

    void Start(Tween next)
    {
        tween?.Kill();
        tween = next.InRealTime();
    }
}
