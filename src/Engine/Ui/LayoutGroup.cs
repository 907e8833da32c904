using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Ui;

/// <summary>
/// Places the children of its node. A child's length is what was set on its <see cref="Rect"/>, or else its natural one:
/// that of its text, picture or own group. Switched off, it leaves the children where they are.
/// </summary>
public abstract class LayoutGroup : Component, IMeasured
{
    /// <summary>Free room inside the node's edges.</summary>
    public Edges Padding { get; set => Change(ref field, value); }

    /// <summary>Where the children stand in spare room: 0,0 lower left to 1,1 upper right.</summary>
    public Vector2 Align { get; set => Change(ref field, value); } = new(0, 1);

    /// <summary>The node takes the width of its content.</summary>
    public bool FitWidth { get; set => Change(ref field, value); }

    /// <summary>The node takes the height of its content.</summary>
    public bool FitHeight { get; set => Change(ref field, value); }

    public float NaturalWidth => Measure(Axis.Horizontal);
    public float NaturalHeight => Measure(Axis.Vertical);

    internal bool NeedsLayout { get; private set; }

    protected Rect Rect => Node.AddRect();

    /// <summary>The group that decides about this one's size, which has to be laid out first.</summary>
    internal LayoutGroup Outermost
    {
        get
        {
            var group = this;
            while (!group.Rect.Free && group.Node.Parent?.Rect?.Group is { } above)
                group = above;
            return group;
        }
    }

    protected abstract float Measure(Axis axis);

    protected abstract void Arrange(Axis axis);

    protected override void Activated()
    {
        Rect.Group = this;
        Changed();
    }

    protected override void Deactivated()
    {
        NeedsLayout = false;
        if (Rect.Group == this)
            Rect.Group = null;
    }

    internal void Changed()
    {
        if (NeedsLayout || Rect.Group != this)
            return;
        NeedsLayout = true;
        Stage.Layout.Add(this);
    }

    internal void LayOut()
    {
        // Heights depend on widths, because texts wrap.
        foreach (var axis in (ReadOnlySpan<Axis>)[Axis.Horizontal, Axis.Vertical])
        {
            if (Fits(axis))
            {
                var most = Rect.MaxSize.Along(axis);
                Rect.Resize(axis, MathF.Max(most > 0 ? MathF.Min(Measure(axis), most) : Measure(axis), Rect.MinSize.Along(axis)));
            }

            ArrangeAll(axis);
        }
    }

    internal bool Fits(Axis axis) => axis == Axis.Horizontal ? FitWidth : FitHeight;

    void ArrangeAll(Axis axis)
    {
        Arrange(axis);
        foreach (var child in Node.ChildList)
            if (Takes(child))
                child.Rect!.Group?.ArrangeAll(axis);
        if (axis == Axis.Vertical)
            NeedsLayout = false;
    }

    protected static bool Takes(Node child) => child is { Active: true, Rect.Free: false };

    protected int CountChildren()
    {
        var count = 0;
        foreach (var child in Node.ChildList)
            if (Takes(child))
                count++;
        return count;
    }

    /// <summary>The length a child has without sharing in spare room.</summary>
    protected static float LengthOf(Node child, Axis axis)
    {
        var rect = child.Rect!;
        var length = rect.OwnSize.Along(axis);
        if (float.IsNaN(length) || rect.Group?.Fits(axis) == true)
        {
            var content = rect.Group ?? child.Get<IMeasured>();
            length = content is null ? 0 : axis == Axis.Horizontal ? content.NaturalWidth : content.NaturalHeight;
        }

        return MathF.Max(length, rect.MinSize.Along(axis));
    }

    protected float PaddingAlong(Axis axis) => Padding.Total.Along(axis);

    /// <summary>Distance of the first child from the left or upper edge.</summary>
    protected float StartOf(Axis axis, float spare) =>
        axis == Axis.Horizontal ? Padding.Left + spare * Align.X : Padding.Top + spare * (1 - Align.Y);

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (Node?.Rect?.Group == this)
            Changed();
    }
}
