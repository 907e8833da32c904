using Engine.Input;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Ui;

public enum ScrollEnds
{
    /// <summary>Gives way beyond the end and springs back.</summary>
    Elastic,
    Clamped,

    /// <summary>Goes anywhere; something else brings the content to rest.</summary>
    Open,
}

/// <summary>
/// Moves a content that is larger than the view around it. Positions run from 0 to 1, with 1 at the top and right.
/// </summary>
public sealed class Scroll : Component, IPointerHandler, IMeasured
{
    const float SpringSeconds = 0.07f;
    const float GlideSeconds = 0.06f;

    Vector2 velocity;
    Vector2 grabbedAt;
    Vector2 contentAtGrab;
    Vector2 last;
    Vector2 reported = new(float.NaN);
    Vector2 reportedHidden;
    Vector2? goal;
    Vector2 restWhenShort = new(0, 1);
    bool dragging;
    bool isNew;
    bool updatingBars;
    float hugged;

    /// <summary>What moves; its parent is the view. The first child by default.</summary>
    public Node? Content { get => field ?? (Node.Children is [var first, ..] ? first : null); set; }

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;
    public ScrollEnds Ends { get; set; }

    /// <summary>Hides what reaches beyond this node.</summary>
    public bool Clips { get; set; } = true;

    /// <summary>Asks the group around it for the height of its content, so that a window is as high as its text while there is room.</summary>
    public bool Hugs { get; set; }

    public float NaturalWidth => 0;
    public float NaturalHeight => hugged;

    /// <summary>Goes on moving when let go.</summary>
    public bool Inertia { get; set; } = true;

    /// <summary>The share of its speed that is left after a second.</summary>
    public float Glide { get; set; } = 0.135f;

    /// <summary>Way for one turn of the wheel.</summary>
    public float WheelStep { get; set; } = 90;

    public Slider? HorizontalBar { get; set => Connect(ref field, value, Axis.Horizontal); }
    public Slider? VerticalBar { get; set => Connect(ref field, value, Axis.Vertical); }

    /// <summary>Raised once a frame while the position changes, whatever moved the content.</summary>
    public Action<Vector2>? Changed { get; set; }

    /// <summary>A content that fits into its view takes any value and stays where it is.</summary>
    public Vector2 Position
    {
        get => new(PositionOf(Axis.Horizontal), PositionOf(Axis.Vertical));
        set
        {
            Node.Stage?.Layout.Run();
            Stop();
            SetPosition(Axis.Horizontal, value.X);
            SetPosition(Axis.Vertical, value.Y);
        }
    }

    /// <summary>Where the content stands and whereto it moves. Setting again what was read undoes what has moved it meanwhile.</summary>
    public (Vector2 Place, Vector2 Velocity, Vector2? Goal) Movement
    {
        get => (Content?.Rect?.AnchoredPosition ?? Vector2.Zero, velocity, goal);
        set
        {
            if (Content?.Rect is { } content)
                (content.AnchoredPosition, velocity, goal) = value;
        }
    }

    // What fits leaves the wheel to the lists in it and around it.
    public PointerEvents Handles => PointerEvents.Grab | PointerEvents.AnyDrag | (HasMore(Axis.Horizontal) || HasMore(Axis.Vertical) ? PointerEvents.Wheel : PointerEvents.None);

    public void Stop()
    {
        velocity = Vector2.Zero;
        goal = null;
    }

    public void ToStart() => Position = new(0, 1);

    /// <summary>Glides until a node inside the content is wholly in view. What has just appeared shows it from the first picture on.</summary>
    public void Show(Node item)
    {
        Node.Stage?.Layout.Run();
        if (Content?.Rect is not { } content || item.Rect is not { } rect || View is not { } view)
            return;
        Vector2 min = Vector2.Transform(rect.Min, item.World), max = Vector2.Transform(rect.Max, item.World);
        min = view.ToLocal(min);
        max = view.ToLocal(max);
        var way = Vector2.Max(view.Min - min, Vector2.Zero) + Vector2.Min(view.Max - max, Vector2.Zero);
        Stop();
        var place = Clamp(content.AnchoredPosition + Allowed(way));
        if (isNew)
            content.AnchoredPosition = place;
        else
            goal = place;
    }

    public void Handle(PointerEvents what, Pointer pointer)
    {
        if (Content?.Rect is not { } content || View is not { } view)
            return;
        switch (what)
        {
            case PointerEvents.Grab:
                Stop();
                grabbedAt = pointer.In(view.Node);
                break;
            case PointerEvents.BeginDrag:
                var way = pointer.Position - pointer.PressPosition;
                if (!HasMore(MathF.Abs(way.X) > MathF.Abs(way.Y) ? Axis.Horizontal : Axis.Vertical) && pointer.PassOn())
                    return;
                dragging = true;
                contentAtGrab = last = content.AnchoredPosition;
                break;
            case PointerEvents.Drag when dragging:
                var wanted = contentAtGrab + Allowed(pointer.In(view.Node) - grabbedAt);
                content.AnchoredPosition = Ends == ScrollEnds.Open ? wanted : Yield(wanted, view.Size);
                break;
            case PointerEvents.EndDrag:
                (dragging, goal) = (false, null);
                if (!Inertia)
                    velocity = Vector2.Zero;
                break;
            case PointerEvents.Wheel:
                // Nobody moves quite straight on a touchpad.
                var turns = pointer.WheelDelta;
                var main = MathF.Abs(turns.X) > MathF.Abs(turns.Y) ? Axis.Horizontal : Axis.Vertical;
                if (!HasMore(main) && pointer.Send(Node.Parent, PointerEvents.Wheel) is not null)
                    return;
                if (!Vertical && main == Axis.Vertical)
                    turns = new(-turns.Y, 0);
                velocity = Vector2.Zero;
                goal = Clamp((goal ?? content.AnchoredPosition) - Allowed(turns) * WheelStep);
                break;
        }
    }

    protected override void Activated()
    {
        isNew = true;
        if (Clips)
            Node.GetOrAdd<Mask>();

        // The gaps between rows can be dragged as well.
        if (Node.Get<Graphic>() is null)
            Node.Add<HitArea>();
    }

    protected override void LateUpdate(Time time)
    {
        isNew = false;
        if (Content?.Rect is not { } content || View is null)
            return;
        if (Hugs && hugged != content.Height)
        {
            hugged = content.Height;
            Node.Rect!.ContentChanged();
        }

        if (time.Unscaled > 0)
            Move(content, time.Unscaled);
        Report();
    }

    protected override void Deactivated()
    {
        dragging = false;
        Stop();
    }

    Rect? View => Content?.Parent?.Rect;

    void Move(Rect content, float seconds)
    {
        var place = content.AnchoredPosition;
        if (dragging)
        {
            // Smoothed, so that the last moment before letting go does not decide alone.
            velocity = Vector2.Lerp(velocity, (place - last) / seconds, MathF.Min(seconds * 10, 1));
            last = place;
            return;
        }

        if (goal is { } end)
        {
            place = Vector2.Lerp(place, end, 1 - MathF.Exp(-seconds / GlideSeconds));
            if (Vector2.Distance(place, end) < 0.1f)
                (place, goal) = (end, null);
            content.AnchoredPosition = place;
            return;
        }

        if (velocity != Vector2.Zero)
        {
            place += velocity * seconds;
            velocity *= MathF.Pow(Glide, seconds);
            if (velocity.LengthSquared() < 1)
                velocity = Vector2.Zero;
        }

        if (Ends != ScrollEnds.Open)
        {
            var inside = Clamp(place);
            if (inside != place)
            {
                var over = place - inside;
                if (Ends == ScrollEnds.Clamped || over.LengthSquared() < 0.01f)
                    place = inside;
                else
                    place = inside + over * MathF.Exp(-seconds / SpringSeconds);
                velocity *= MathF.Exp(-seconds / SpringSeconds);
            }
        }

        content.AnchoredPosition = place;
    }

    void Report()
    {
        var position = Position;
        var hidden = new Vector2(Measure(Axis.Horizontal).Hidden, Measure(Axis.Vertical).Hidden);
        if (position == reported && hidden == reportedHidden)
            return;
        var moved = position != reported && !float.IsNaN(reported.X);
        (reported, reportedHidden) = (position, hidden);
        UpdateBars();
        if (moved)
            Changed?.Invoke(position);
    }

    /// <summary>Otherwise drags and the wheel are meant for a list around this one.</summary>
    bool HasMore(Axis axis) => (axis == Axis.Horizontal ? Horizontal : Vertical) && Measure(axis).Hidden > 0.01f;

    /// <summary>What is hidden, and how far the content's lower left corner is from the view's.</summary>
    (float Hidden, float Offset) Measure(Axis axis)
    {
        if (Content is not { Rect: { } content } node || View is not { } view)
            return default;
        var scale = new Vector2(node.Scale.X, node.Scale.Y);
        var place = new Vector2(node.Position.X, node.Position.Y);
        return ((content.Size * scale - view.Size).Along(axis), (place + content.Min * scale - view.Min).Along(axis));
    }

    float PositionOf(Axis axis)
    {
        var (hidden, offset) = Measure(axis);
        return hidden > 0.01f ? -offset / hidden : restWhenShort.Along(axis);
    }

    void SetPosition(Axis axis, float value)
    {
        var (hidden, offset) = Measure(axis);
        restWhenShort = restWhenShort.With(axis, value);
        if (hidden > 0.01f)
            Shift(axis, -value * hidden - offset);
    }

    void Shift(Axis axis, float way)
    {
        var content = Content!.Rect!;
        content.AnchoredPosition = content.AnchoredPosition.With(axis, content.AnchoredPosition.Along(axis) + way);
    }

    Vector2 Allowed(Vector2 way) => new(Horizontal ? way.X : 0, Vertical ? way.Y : 0);

    /// <summary>The nearest place at which no gap shows; short contents stay at the upper left.</summary>
    Vector2 Clamp(Vector2 place)
    {
        var way = place - Content!.Rect!.AnchoredPosition;
        return place + Allowed(new(GapAt(Axis.Horizontal, way.X), GapAt(Axis.Vertical, way.Y)));
    }

    float GapAt(Axis axis, float way)
    {
        var (hidden, offset) = Measure(axis);
        offset += way;
        if (hidden <= 0)
            return (axis == Axis.Horizontal ? 0 : -hidden) - offset;
        return Math.Clamp(offset, -hidden, 0) - offset;
    }

    /// <summary>Beyond the ends the content follows the finger less and less.</summary>
    Vector2 Yield(Vector2 wanted, Vector2 view)
    {
        var inside = Clamp(wanted);
        if (Ends == ScrollEnds.Clamped)
            return inside;
        var over = wanted - inside;
        return inside + new Vector2(Yield(over.X, view.X), Yield(over.Y, view.Y));

        static float Yield(float over, float length) => over == 0 ? 0 : MathF.Sign(over) * (1 - 1 / (MathF.Abs(over) * 0.55f / length + 1)) * length;
    }

    void Connect(ref Slider? field, Slider? bar, Axis axis)
    {
        field = bar;
        if (bar is null)
            return;
        bar.Axis = axis;
        bar.Changed += value =>
        {
            if (!updatingBars)
                Position = axis == Axis.Horizontal ? new(value, Position.Y) : new(Position.X, value);
        };
        reported = new(float.NaN);
    }

    void UpdateBars()
    {
        updatingBars = true;
        Update(HorizontalBar, Axis.Horizontal);
        Update(VerticalBar, Axis.Vertical);
        updatingBars = false;

        void Update(Slider? bar, Axis axis)
        {
            if (!bar.Exists())
                return;
            var hidden = reportedHidden.Along(axis);
            var view = View!.Size.Along(axis);
            bar.Span = hidden > 0 ? Math.Max(view / (view + hidden), 0.1f) : 1;
            bar.Value = reported.Along(axis);
        }
    }
}
