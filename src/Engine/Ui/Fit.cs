namespace Engine.Ui;

/// <summary>
/// Gives a node the size of what it holds: its text, or else its children with the margins around them,
/// as for a bubble around some lines.
/// </summary>
public sealed class Fit : LayoutGroup
{
    protected override float Measure(Axis axis)
    {
        var most = 0f;
        foreach (var child in Node.ChildList)
            if (Takes(child) && !IsBackground(child.Rect!, axis))
                most = MathF.Max(most, LengthOf(child, axis) + MarginOf(child.Rect!, axis));
        if (most == 0)
            foreach (var component in Node.ComponentList)
                if (component is IMeasured content && component != this)
                    most = axis == Axis.Horizontal ? content.NaturalWidth : content.NaturalHeight;
        return most + PaddingAlong(axis);
    }

    protected override void Arrange(Axis axis)
    {
        // Groups leave their own size to the one around them.
        foreach (var child in Node.ChildList)
            if (Takes(child) && child.Rect!.Group?.Fits(axis) == true)
                child.Rect.Resize(axis, LengthOf(child, axis));
    }

    static bool IsBackground(Rect child, Axis axis) => Stretches(child, axis) && child.Group is null && child.Node.Get<Image>() is not null;

    static bool Stretches(Rect child, Axis axis) => child.AnchorMin.Along(axis) != child.AnchorMax.Along(axis);

    static float MarginOf(Rect child, Axis axis) =>
        Stretches(child, axis) ? -child.SizeDelta.Along(axis) : MathF.Abs(child.AnchoredPosition.Along(axis));
}
