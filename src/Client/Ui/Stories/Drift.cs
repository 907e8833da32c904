using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Stories;

/// <summary>
/// Moves, grows and fades one layer of a told picture while it is shown. Layers that drift by different ways look deep.
/// </summary>
public sealed class Drift : Behaviour
{
    Vector3? home, angle;
    Vector3 size;
    Tween? tween;

    /// <summary>Where it ends, seen from its place in the layout.</summary>
    public Vector2 By { get; set; }

    /// <summary>Its size in the end, as a share of that in the layout.</summary>
    public float Grow { get; set; } = 1;

    /// <summary>Degrees that it has turned in the end.</summary>
    public float Turn { get; set; }

    /// <summary>Alpha at the beginning and in the end.</summary>
    public Vector2 Fade { get; set; } = Vector2.One;

    public float Delay { get; set; }
    public float Seconds { get; set; } = 8;
    public Ease Ease { get; set; } = Ease.OutSine;

    /// <summary>Ways there and back: 2 returns once, -1 never ends.</summary>
    public int Ways { get; set; } = 1;

    protected override void Activated()
    {
        home ??= Node.Position;
        if (size == default)
            size = Node.Scale;
        angle ??= Node.Rotation;
        var group = Fade == Vector2.One ? null : Node.GetOrAdd<Group>();
        Show(0);
        tween = Node.Animate(Seconds, Show).Eased(Ease).Delayed(Delay).Repeated(Ways, Repeat.BackAndForth);

        void Show(float progress)
        {
            if (By != Vector2.Zero)
                Node.Position = home.Value + new Vector3(By * progress, 0);
            if (Grow != 1)
                Node.Scale = size * (1 + (Grow - 1) * progress);
            if (Turn != 0)
                Node.Rotation = angle.Value + new Vector3(0, 0, Turn * progress);
            if (group is not null)
                group.Alpha = MathHelper.Lerp(Fade.X, Fade.Y, progress);
        }
    }

    protected override void Deactivated() => tween?.Kill();
}
