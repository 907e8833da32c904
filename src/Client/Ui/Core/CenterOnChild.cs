using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;

namespace Client.Ui.Core;

/// <summary>On a <see cref="Scroll"/>: once let go, it brings the nearest child of its content to rest in the middle.</summary>
public sealed class CenterOnChild : Behaviour
{
    const float Near = 0.5f;

    Vector2? wasAt;
    bool isCentering;

    /// <summary>Share of the way in a second, roughly.</summary>
    public float Speed { get; set; } = 10;

    /// <summary>Children farther from the middle shrink to this; 1 leaves them alone.</summary>
    public float SideScale { get; set; } = 1;

    public Node? centeredObject { get; private set; }

    /// <summary>A child was chosen and moves to the middle.</summary>
    public Action<Node>? onCenterCallBack { get; set; }

    /// <summary>It has arrived.</summary>
    public Action<Node>? onCenterFinshed { get; set; }

    Scroll Scroll => Node.Get<Scroll>()!;

    public void CenterOn(Node child)
    {
        Scroll.Stop();
        (centeredObject, isCentering) = (child, true);
        onCenterCallBack?.Invoke(child);
    }

    /// <summary>Centres whatever is nearest now.</summary>
    public void Restore()
    {
        if (Nearest() is { } child)
            CenterOn(child);
    }

    // The view gives way at its ends, so that the first and last child reach the middle too.
    protected override void Activated() => (Scroll.Ends, Scroll.Inertia) = (ScrollEnds.Open, false);

    protected override void LateUpdate(Time time)
    {
        if (Scroll.Content is not { } content)
            return;
        var pointer = Stage.Pointer;
        var isHeld = pointer.IsDown && Node.Contains(pointer.Dragged);
        var at = new Vector2(content.Position.X, content.Position.Y);
        if (isHeld)
            isCentering = false;
        else if (!isCentering && wasAt is { } before && before != at)
            Restore();
        if (isCentering)
            Move(content, time);
        wasAt = isHeld ? new Vector2(float.NaN) : new(content.Position.X, content.Position.Y);
        if (SideScale != 1)
            Shrink(content);
    }

    void Move(Node content, Time time)
    {
        if (!centeredObject.Exists())
        {
            isCentering = false;
            return;
        }

        var way = -WayFromMiddle(centeredObject);
        var isThere = way.Length() < Near;
        content.Position += new Vector3(isThere ? way : way * Math.Min(Speed * time.Unscaled, 1), 0);
        if (!isThere)
            return;
        isCentering = false;
        onCenterFinshed?.Invoke(centeredObject);
    }

    Node? Nearest() => Scroll.Content?.Children.Where(static c => c.Active).MinBy(c => WayFromMiddle(c).LengthSquared());

    /// <summary>Seen from the middle of the view, along the ways it scrolls.</summary>
    Vector2 WayFromMiddle(Node child)
    {
        Rect view = Node.Rect!, box = child.Rect!;
        var middle = Vector3.Transform(new Vector3((box.Min + box.Max) / 2, 0), child.World * Matrix.Invert(Node.World));
        var way = new Vector2(middle.X, middle.Y) - (view.Min + view.Max) / 2;
        return new(Scroll.Horizontal ? way.X : 0, Scroll.Vertical ? way.Y : 0);
    }

    void Shrink(Node content)
    {
        var reach = Node.Rect!.Size.Y / 2;
        foreach (var child in content.Children)
            child.Scale = new(MathHelper.Lerp(1, SideScale, Math.Min(WayFromMiddle(child).Length() / reach, 1)));
    }
}
