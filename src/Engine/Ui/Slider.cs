using Engine.Input;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>A value on a track: slider, scrollbar or mere display. Upright ones count from the bottom.</summary>
public sealed class Slider : Widget
{
    float wanted;
    float value;
    float grip;

    public Action<float>? Changed { get; set; }

    /// <summary>Covers the track up to the value.</summary>
    public Node? Fill { get; set => Part(ref field, value); }

    /// <summary>Stands at the value; its parent is the track.</summary>
    public Node? Knob { get; set => Part(ref field, value); }

    public Axis Axis { get; set => Part(ref field, value); }

    public float Min { get; set => Limit(ref field, value); }
    public float Max { get; set => Limit(ref field, value); } = 1;

    /// <summary>Values are multiples of this, counted from Min; 0 for any.</summary>
    public float Unit { get; set => Limit(ref field, value); }

    /// <summary>Length of the knob as a share of the track; 0 keeps the one it has.</summary>
    public float Span { get; set => Part(ref field, Math.Clamp(value, 0, 1)); }

    public float Value
    {
        get => value;
        set
        {
            wanted = value;
            Apply();
        }
    }

    /// <summary>The value from 0 to 1.</summary>
    public float Share => Max > Min ? (Value - Min) / (Max - Min) : 0;

    protected override PointerEvents Hears => PointerEvents.Down | PointerEvents.AnyDrag;

    protected override void Hear(PointerEvents what, Pointer pointer)
    {
        if (what is PointerEvents.EndDrag || Track is not { } track)
            return;
        var across = pointer.Position - pointer.PressPosition;
        if (what == PointerEvents.BeginDrag && MathF.Abs(across.Along(Axis.Other)) > MathF.Abs(across.Along(Axis)) && pointer.PassOn())
            return;

        // Where along the track, 0 to 1.
        var place = ((pointer.In(track.Node) - track.Min) / track.Size).Along(Axis);
        var middle = Share * (1 - Span) + Span / 2;
        if (what == PointerEvents.Down)
            grip = MathF.Abs(place - middle) < KnobShare(track) / 2 ? place - middle : 0;
        if (Span < 1)
            Value = Min + (Max - Min) * Math.Clamp((place - grip - Span / 2) / (1 - Span), 0, 1);
    }

    Rect? Track => (Knob?.Parent ?? Fill?.Parent ?? Node).Rect;

    float KnobShare(Rect track) => Span > 0 ? Span : Knob?.Rect is { } knob ? (knob.Size / track.Size).Along(Axis) : 0;

    void Apply()
    {
        // The limits may still be on their way, so the wish is kept and judged by them again.
        var next = Unit > 0 ? Min + MathF.Round((wanted - Min) / Unit) * Unit : wanted;
        next = Math.Clamp(next, Min, MathF.Max(Min, Max));
        if (next == value)
            return;
        value = next;
        Arrange();
        Changed?.Invoke(value);
    }

    void Limit(ref float field, float limit)
    {
        if (field == limit)
            return;
        field = limit;
        Apply();
        Arrange();
    }

    void Part<T>(ref T field, T part)
    {
        field = part;
        Arrange();
    }

    protected override void Activated() => Arrange();

    void Arrange()
    {
        // Before that the parts may still be incomplete, and the axis not the right one.
        if (!Live)
            return;
        if (Fill.Exists())
            Bar.Show(Fill, Axis, Share);
        if (Knob is not { Rect: { } knob })
            return;
        var start = Share * (1 - Span);
        knob.AnchorMin = knob.AnchorMin.With(Axis, start);
        knob.AnchorMax = knob.AnchorMax.With(Axis, start + Span);
        knob.AnchoredPosition = knob.AnchoredPosition.With(Axis, 0);
        if (Span > 0)
            knob.SizeDelta = knob.SizeDelta.With(Axis, 0);
    }
}
