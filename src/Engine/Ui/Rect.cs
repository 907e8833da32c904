using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Ui;

/// <summary>
/// Places a node within its parent's rectangle. Anchors are shares of the parent (0,0 = lower left corner, y up):
/// equal anchors give a point with a fixed size, different ones stretch with the parent and <see cref="SizeDelta"/> is added.
/// </summary>
public sealed class Rect
{
    readonly Node node;
    Vector2 anchorMin = new(0.5f);
    Vector2 anchorMax = new(0.5f);
    Vector2 pivot = new(0.5f);
    Vector2 anchoredPosition;
    Vector2 sizeDelta = new(100);
    Vector2 size;
    bool sizeValid;

    internal Rect(Node node) => this.node = node;

    public Node Node => node;

    public Vector2 AnchorMin { get => anchorMin; set => Set(ref anchorMin, value); }
    public Vector2 AnchorMax { get => anchorMax; set => Set(ref anchorMax, value); }

    /// <summary>The node's own origin as a share of its size; scale and rotation turn around it.</summary>
    public Vector2 Pivot { get => pivot; set => Set(ref pivot, value); }

    /// <summary>From the anchors' reference point to the pivot.</summary>
    public Vector2 AnchoredPosition
    {
        get => anchoredPosition;
        set
        {
            if (anchoredPosition == value)
                return;
            anchoredPosition = value;
            node.Moved();
        }
    }

    public Vector2 SizeDelta
    {
        get => sizeDelta;
        set
        {
            OwnSize = new(anchorMin.X == anchorMax.X ? value.X : float.NaN, anchorMin.Y == anchorMax.Y ? value.Y : float.NaN);
            Set(ref sizeDelta, value);
        }
    }

    public Vector2 Size
    {
        get
        {
            if (!sizeValid)
            {
                size = (anchorMax - anchorMin) * ParentSize + sizeDelta;
                sizeValid = true;
            }

            return size;
        }
        set
        {
            SizeDelta = value - (anchorMax - anchorMin) * ParentSize;
            OwnSize = value;
        }
    }

    /// <summary>Sets one length and leaves the other to the content where a layout group decides.</summary>
    public float Width { get => Size.X; set => SetLength(Axis.Horizontal, value); }
    public float Height { get => Size.Y; set => SetLength(Axis.Vertical, value); }

    /// <summary>Share of the spare or missing room in the row or column around it; 0 keeps the length.</summary>
    public float Grow { get; set => SetForLayout(ref field, value); }

    /// <summary>Layout groups make it no smaller.</summary>
    public Vector2 MinSize { get; set => SetForLayout(ref field, value); }

    /// <summary>A group that takes the size of its content stops growing here; 0 for no limit.</summary>
    public Vector2 MaxSize { get; set => SetForLayout(ref field, value); }

    /// <summary>Layout groups neither place nor count it.</summary>
    public bool Free { get; set => SetForLayout(ref field, value); }

    /// <summary>The size that was asked for, whatever a layout group made of it; not a number where nobody asked.</summary>
    internal Vector2 OwnSize { get; private set; } = new(float.NaN);

    /// <summary>The group that places this node's children.</summary>
    internal LayoutGroup? Group { get; set; }

    /// <summary>Lower left corner, seen from the pivot.</summary>
    public Vector2 Min => -pivot * Size;
    public Vector2 Max => (Vector2.One - pivot) * Size;

    /// <summary>Counts up whenever the size may have changed.</summary>
    public int SizeCount { get; private set; }

    internal Vector2 PivotInParent => Reference + anchoredPosition;

    Vector2 ParentSize => node.Parent?.Rect?.Size ?? Vector2.Zero;

    Vector2 Reference
    {
        get
        {
            if (node.Parent?.Rect is not { } parent)
                return Vector2.Zero;
            return parent.Min + parent.Size * (anchorMin + (anchorMax - anchorMin) * pivot);
        }
    }

    /// <summary>Fills the parent.</summary>
    public Rect Stretch()
    {
        (AnchorMin, AnchorMax) = (Vector2.Zero, Vector2.One);
        SizeDelta = AnchoredPosition = Vector2.Zero;
        return this;
    }

    /// <summary>Anchors and pivot at one point of the parent.</summary>
    public Rect At(Vector2 anchor, Vector2 position, Vector2 size)
    {
        AnchorMin = AnchorMax = Pivot = anchor;
        AnchoredPosition = position;
        SizeDelta = size;
        return this;
    }

    /// <summary>The corners in world units: lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        Vector2 min = Min, max = Max;
        ref readonly var world = ref node.World;
        corners[0] = Vector3.Transform(new Vector3(min, 0), world);
        corners[1] = Vector3.Transform(new Vector3(min.X, max.Y, 0), world);
        corners[2] = Vector3.Transform(new Vector3(max, 0), world);
        corners[3] = Vector3.Transform(new Vector3(max.X, min.Y, 0), world);
    }

    /// <summary>A point in world units as seen from the pivot.</summary>
    public Vector2 ToLocal(Vector2 point) => Vector2.Transform(point, Matrix.Invert(node.World));

    /// <summary>Whether a point as seen from the pivot lies within.</summary>
    public bool Holds(Vector2 local) =>
        local.X >= Min.X && local.Y >= Min.Y && local.X < Max.X && local.Y < Max.Y;

    internal void MovePivotTo(Vector2 position) => anchoredPosition = position - Reference;

    /// <summary>The text, picture or group on this node has a new natural size.</summary>
    public void ContentChanged()
    {
        Group?.Changed();
        node.Parent?.Rect?.Group?.Changed();
    }

    /// <summary>Puts the node at a distance from the parent's left or upper edge.</summary>
    internal void Place(Axis axis, float start, float length)
    {
        var edge = axis == Axis.Horizontal ? 0 : 1;
        if (anchorMin.Along(axis) != edge || anchorMax.Along(axis) != edge)
        {
            anchorMin = anchorMin.With(axis, edge);
            anchorMax = anchorMax.With(axis, edge);
            Invalidate();
        }

        Resize(axis, length);
        var toPivot = axis == Axis.Horizontal ? start + length * pivot.X : -start - length * (1 - pivot.Y);
        AnchoredPosition = anchoredPosition.With(axis, toPivot);
    }

    /// <summary>Changes a length without making it the one that was asked for.</summary>
    internal void Resize(Axis axis, float length)
    {
        var delta = sizeDelta.With(axis, length - ((anchorMax - anchorMin) * ParentSize).Along(axis));
        if (delta == sizeDelta)
            return;
        sizeDelta = delta;
        Invalidate();
        node.Moved();
    }

    void SetLength(Axis axis, float length)
    {
        OwnSize = OwnSize.With(axis, length);
        Resize(axis, length);
        node.Parent?.Rect?.Group?.Changed();
    }

    void SetForLayout<T>(ref T field, T value)
    {
        field = value;
        ContentChanged();
    }

    void Set(ref Vector2 field, Vector2 value)
    {
        if (field == value)
            return;
        field = value;
        Invalidate();
        node.Moved();
        node.Parent?.Rect?.Group?.Changed();
    }

    /// <summary>The size may have changed, and with it that of everything that stretches with it.</summary>
    internal void Invalidate()
    {
        sizeValid = false;
        SizeCount++;
        Group?.Changed();
        foreach (var child in node.ChildList)
            if (child.Rect is { } rect)
            {
                if (rect.anchorMin != rect.anchorMax)
                    rect.Invalidate();
                child.Moved();
            }
    }
}
