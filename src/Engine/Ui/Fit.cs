namespace Engine.Ui;

/// <summary>Gives a single node, such as a text, the size of its own content.</summary>
public sealed class Fit : LayoutGroup
{
    public Fit() => FitWidth = FitHeight = true;

    protected override float Measure(Axis axis)
    {
        foreach (var component in Node.Components)
            if (component is IMeasured content && component != this)
                return PaddingAlong(axis) + (axis == Axis.Horizontal ? content.NaturalWidth : content.NaturalHeight);
        return PaddingAlong(axis);
    }

    protected override void Arrange(Axis axis) { }
}
