using Engine.Scene;

namespace Engine.Ui;

/// <summary>Children one after the other; those with <see cref="Rect.Grow"/> share the spare or missing room.</summary>
public abstract class Line(Axis axis) : LayoutGroup
{
    public float Spacing { get; set => Change(ref field, value); }

    /// <summary>Children without a size of their own across the line fill it.</summary>
    public bool Stretch { get; set => Change(ref field, value); }

    protected override float Measure(Axis along)
    {
        float sum = 0, longest = 0;
        var count = 0;
        foreach (var child in Node.ChildList)
        {
            if (!Takes(child))
                continue;
            var length = LengthOf(child, along);
            sum += length;
            longest = MathF.Max(longest, length);
            count++;
        }

        return PaddingAlong(along) + (along == axis ? sum + Spacing * Math.Max(count - 1, 0) : longest);
    }

    protected override void Arrange(Axis along)
    {
        if (along == axis)
            ArrangeAlong();
        else
            ArrangeAcross();
    }

    void ArrangeAlong()
    {
        var spare = Rect.Size.Along(axis) - Measure(axis);
        var perShare = GrowthPerShare(spare);
        var start = StartOf(axis, perShare == 0 ? spare : 0);
        foreach (var child in Node.ChildList)
        {
            if (!Takes(child))
                continue;
            var rect = child.Rect!;
            var length = MathF.Max(LengthOf(child, axis) + perShare * rect.Grow, rect.MinSize.Along(axis));
            rect.Place(axis, start, length);
            start += length + Spacing;
        }
    }

    float GrowthPerShare(float spare)
    {
        float perShare = 0, before;
        do
        {
            before = perShare;
            float left = spare, shares = 0;
            foreach (var child in Node.ChildList)
            {
                if (!Takes(child) || child.Rect!.Grow <= 0)
                    continue;
                // Who is at its smallest leaves the rest to the others, which may bring those there too.
                var most = LengthOf(child, axis) - child.Rect.MinSize.Along(axis);
                if (perShare * child.Rect.Grow < -most)
                    left += most;
                else
                    shares += child.Rect.Grow;
            }

            if (shares > 0)
                perShare = left / shares;
        }
        while (perShare < before);
        return perShare;
    }

    void ArrangeAcross()
    {
        var across = axis.Other;
        var room = Rect.Size.Along(across) - PaddingAlong(across);
        foreach (var child in Node.ChildList)
        {
            if (!Takes(child))
                continue;
            var length = Stretch && float.IsNaN(child.Rect!.OwnSize.Along(across)) ? room : LengthOf(child, across);
            child.Rect!.Place(across, StartOf(across, room - length), length);
        }
    }
}

/// <summary>Children from left to right.</summary>
public sealed class Row() : Line(Axis.Horizontal);

/// <summary>Children from top to bottom.</summary>
public sealed class Column() : Line(Axis.Vertical);
