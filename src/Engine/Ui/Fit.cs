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
        foreach (var child in Node.Children)
            if (Takes(child))
                most = MathF.Max(most, LengthOf(child, axis) + MarginOf(child.Rect!, axis));
        if (most == 0)
            foreach (var component in Node.Components)
                if (component is IMeasured content && component != this)
                    most = axis == Axis.Horizontal ? content.NaturalWidth : content.NaturalHeight;
        return most + PaddingAlong(axis);
    }

    protected override void Arrange(Axis axis) { }

    static float MarginOf(Rect child, Axis axis) =>
        child.AnchorMin.Along(axis) != child.AnchorMax.Along(axis) ? -child.SizeDelta.Along(axis) : MathF.Abs(child.AnchoredPosition.Along(axis));
}
