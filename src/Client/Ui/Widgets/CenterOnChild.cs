using Engine.Input;
using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;

namespace Client.Ui.Widgets;

/// <summary>Where a <see cref="CenterOnChild"/> brings its children: to the middle of the view, or to the place of the first one.</summary>
public enum CenterMode { centerOnChild = 0, centerOnItem = 1 }

/// <summary>On a <see cref="Scroll"/>: once let go, it brings the nearest child of its content to rest in one place.</summary>
public class CenterOnChild : Behaviour, IPointerHandler
{
    const float Near = 0.01f;

    bool isCentering;
    float turned;

    public CenterMode centerMode { get; set; }

    /// <summary>Share of the way in a second, roughly.</summary>
    public float speed { get; set; } = 10;

    public Node? centeredObject { get; private set; }

    /// <summary>A child was chosen and moves to its place.</summary>
    public Action<Node>? onCenterCallBack { get; set; }

    /// <summary>It has arrived.</summary>
    public Action<Node>? onCenterFinshed { get; set; }

    protected Scroll Scroll => Node.Get<Scroll>()!;

    protected virtual bool IsAlong(Axis axis) => axis == Axis.Horizontal ? Scroll.Horizontal : Scroll.Vertical;

    PointerEvents IPointerHandler.Handles => PointerEvents.Drag | PointerEvents.EndDrag | PointerEvents.Wheel;

    void IPointerHandler.Handle(PointerEvents what, Pointer pointer)
    {
        if (what == PointerEvents.Drag)
            isCentering = false;
        else if (what == PointerEvents.EndDrag)
            Restore();
        else if ((centeredObject.Exists() ? centeredObject : Nearest(Vector2.Zero)) is { } child)
        {
            // A whole turn of the wheel leads to the neighbour, however large it is. By parts of one the list would come to rest between two.
            Scroll.Stop();
            turned += pointer.WheelDelta.Y - pointer.WheelDelta.X;
            var turn = (int)Math.Clamp(turned, -1, 1);
            if (turn == 0)
                return;
            turned = 0;
            Restore(WayTo(child) + child.Rect!.Size * (Scroll.Vertical ? new Vector2(0, turn) : new(-turn, 0)));
        }
    }

    public void CenterOn(Node child)
    {
        Scroll.Stop();
        (centeredObject, isCentering) = (child, true);
        onCenterCallBack?.Invoke(child);
    }

    /// <summary>Centres whatever is nearest now.</summary>
    public void Restore() => Restore(Vector2.Zero);

    void Restore(Vector2 place)
    {
        if (Nearest(place) is { } child)
            CenterOn(child);
    }

    // The view gives way at its ends, so that the first and last child reach their place too.
    protected override void Activated() => (Scroll.Ends, Scroll.Inertia) = (ScrollEnds.Open, false);

    protected override void LateUpdate(Time time)
    {
        if (!isCentering || Scroll.Content is not { } content)
            return;
        if (!centeredObject.Exists())
        {
            isCentering = false;
            return;
        }

        var way = -WayTo(centeredObject);
        isCentering = way.Length() >= Near;
        content.Position += new Vector3(isCentering ? way * Math.Min(speed * time.Unscaled, 1) : way, 0);
        if (!isCentering)
            onCenterFinshed?.Invoke(centeredObject);
    }

    Node? Nearest(Vector2 place) => Scroll.Content?.Children.Where(static c => c.Active).MinBy(c => (WayTo(c) - place).LengthSquared());

    /// <summary>From the place where children rest, along the ways that the list moves.</summary>
    Vector2 WayTo(Node child)
    {
        var view = Node.Rect!;
        var place = (view.Min + view.Max) / 2;
        if (centerMode == CenterMode.centerOnItem && Scroll.Content!.Children[0].Rect is { Size: var first })
            place = new(view.Min.X + first.X / 2, view.Max.Y - first.Y / 2);
        var way = MiddleOf(child) - place;
        return new(IsAlong(Axis.Horizontal) ? way.X : 0, IsAlong(Axis.Vertical) ? way.Y : 0);
    }

    Vector2 MiddleOf(Node child)
    {
        var box = child.Rect!;
        var middle = Vector3.Transform(new Vector3((box.Min + box.Max) / 2, 0), child.World * Matrix.Invert(Node.World));
        return new(middle.X, middle.Y);
    }
}

/// <summary>The same along one of the list's two ways, for pages; it tells which page is open.</summary>
public sealed class ScrollRectCenter : CenterOnChild
{
    public Axis Dir { get; set; }

    /// <summary>None while the player drags.</summary>
    public Node? CurCenterChildItem => Stage.Pointer.Dragged != Node && centeredObject.Exists() ? centeredObject : null;

    protected override bool IsAlong(Axis axis) => axis == Dir;
}
