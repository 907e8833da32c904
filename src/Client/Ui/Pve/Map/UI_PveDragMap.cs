using Engine.Input;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Pve.Map;

/// <summary>Lets a picture that is larger than the screen be dragged, and glides it to a place. It never shows an edge.</summary>
public sealed class UI_PveDragMap : Behaviour, IPointerHandler
{
    const float GlideSeconds = 0.45f;
    const float WheelStep = 120;
    const float WheelSeconds = 0.06f;

    /// <summary>The share of its speed that is left a second after it was let go.</summary>
    const float Roll = 0.02f;

    Tween? glide;
    Vector2 velocity;
    float? turnedTo;
    bool isHeld;

    /// <summary>The picture.</summary>
    public Node Target { get; set; } = null!;

    public bool Horizontal { get; set; } = true;
    public bool Vertical { get; set; } = true;

    /// <summary>How much of the screen's right side is covered by something.</summary>
    public float Cover { get; set; }

    public bool animationMove => glide is { IsRunning: true };

    public PointerEvents Handles => PointerEvents.Grab | PointerEvents.AnyDrag | PointerEvents.Wheel;

    /// <summary>Half of what does not fit on the screen.</summary>
    Vector2 Reach => Vector2.Max(Target.Rect!.Size * new Vector2(Target.Scale.X, Target.Scale.Y) - Target.Parent!.Rect!.Size, Vector2.Zero) / 2;

    /// <summary>Glides until a place of the picture stands in the middle of the screen, or as near as the edges allow.</summary>
    /// <param name="isclampX">True: a place that would stand below what covers the right of the screen goes on until it is seen.</param>
    /// <param name="offset">Where it shall stand beside the middle: the share of the way to the left end.</param>
    public void Move(Node target, bool isclampX = false, float offset = 0) => GlideTo(PlaceFor(target, isclampX, offset));

    /// <summary>The same at once.</summary>
    public void SetTargetPos(Node target, float offset = 0)
    {
        Stop();
        Target.Position = PlaceFor(target, false, offset);
    }

    /// <summary>Glides back inside the edges.</summary>
    public void Restore()
    {
        Cover = 0;
        GlideTo(ClampPosition(Target.Position, false));
    }

    /// <param name="iscancelClampx">True: a picture that stands beyond its right edge may stay there.</param>
    public Vector3 ClampPosition(Vector3 position, bool iscancelClampx)
    {
        var reach = Reach;
        return new(
            Horizontal ? Math.Clamp(position.X, iscancelClampx ? Math.Min(-reach.X, Target.Position.X) : -reach.X, reach.X) : 0,
            Vertical ? Math.Clamp(position.Y, -reach.Y, reach.Y) : 0,
            position.Z);
    }

    /// <summary>0 where the picture's left and lower ends are seen, 1 at the others.</summary>
    public Vector2 GetCurrentMapPercent()
    {
        var reach = Reach;
        return new(Share(Target.Position.X, reach.X), Share(Target.Position.Y, reach.Y));

        static float Share(float place, float reach) => reach == 0 ? 0 : (1 - place / reach) / 2;
    }

    public void Handle(PointerEvents what, Pointer pointer)
    {
        switch (what)
        {
            case PointerEvents.Grab:
                (velocity, turnedTo) = (Vector2.Zero, null);
                break;
            case PointerEvents.BeginDrag:
                isHeld = true;
                break;
            case PointerEvents.Drag when !animationMove:
                Shift(pointer.Delta);
                break;
            case PointerEvents.EndDrag:
                isHeld = false;
                break;
            case PointerEvents.Wheel when !animationMove && !isHeld:
                velocity = Vector2.Zero;
                var (place, turns) = (Target.Position, pointer.WheelDelta);
                turnedTo = ClampPosition(place with { X = (turnedTo ?? place.X) + (turns.Y - turns.X) * WheelStep }, true).X;
                break;
        }
    }

    protected override void LateUpdate(Time time)
    {
        if (time.Unscaled <= 0)
            return;
        if (isHeld)
        {
            // Smoothed, so that the last moment before letting go does not decide alone.
            velocity = Vector2.Lerp(velocity, Stage.Pointer.Delta / time.Unscaled, MathF.Min(time.Unscaled * 12, 1));
            return;
        }

        if (turnedTo is { } end)
        {
            var left = end - Target.Position.X;
            if (MathF.Abs(left) < 0.5f)
                turnedTo = null;
            Shift(new(left * (1 - MathF.Exp(-time.Unscaled / WheelSeconds)), 0));
            return;
        }

        if (velocity == Vector2.Zero || animationMove)
            return;
        Shift(velocity * time.Unscaled);
        velocity *= MathF.Pow(Roll, time.Unscaled);
        if (velocity.LengthSquared() < 16)
            velocity = Vector2.Zero;
    }

    protected override void Deactivated()
    {
        Stop();
        isHeld = false;
    }

    void Stop()
    {
        glide?.Kill();
        (velocity, turnedTo) = (Vector2.Zero, null);
    }

    void Shift(Vector2 way) => Target.Position = ClampPosition(Target.Position + new Vector3(way, 0), true);

    Vector3 PlaceFor(Node target, bool isclampX, float offset)
    {
        var place = Vector3.Transform(target.WorldPosition, Matrix.Invert(Target.Parent!.World));
        var end = ClampPosition(Target.Position - place - new Vector3(Reach.X * offset, 0, 0), false);
        var hidden = place.X + end.X - Target.Position.X - (Target.Parent!.Rect!.Size.X / 2 - Cover);
        return isclampX && hidden > 0 ? end - new Vector3(hidden, 0, 0) : end;
    }

    void GlideTo(Vector3 end)
    {
        Stop();
        glide = Target.MoveTo(end, GlideSeconds).Eased(Ease.OutCubic)
            .Then(static () => NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnTrigerNerPlayerEvent, PlayerGuideType.PveMapSlide));
    }
}
