using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Input;

/// <summary>
/// The mouse or first finger. The host feeds it with window positions; once a frame it works out what they mean for
/// the nodes under it. Keys get their turn among its events, as they happened: a press may move the focus.
/// Positions are canvas units from the lower left corner of the screen.
/// </summary>
public sealed class Pointer(Stage stage)
{
    const float RepeatSeconds = 0.35f;
    const float CalmSeconds = 0.7f;

    enum Step { Move, Press, Release, Cancel, Wheel }

    static readonly Vector2 Nowhere = new(-10000);

    readonly Queue<(Step What, Vector2 Value, long KeysBefore)> incoming = [];
    readonly List<Node> hovered = [];
    readonly List<IPointerHandler> hearing = [];
    Vector2 followed = Nowhere;
    Node? aim;
    Node? reached;
    Node? touched;
    Node? clickable;
    Node? holding;
    float sincePress;
    bool triedToDrag;
    bool passedOn;

    /// <summary>Finds what can be touched at a place.</summary>
    public HitTest Hits { get; } = new(stage.Screen);

    /// <summary>Tells which two things a double click may reach, one after the other.</summary>
    public Func<Node, Node, bool> GoTogether { get; set; } = static (_, _) => false;

    /// <summary>How far it has to move while down before that is a drag.</summary>
    public float DragThreshold { get; set; } = 8;

    public Vector2 Position { get; private set; } = Nowhere;

    /// <summary>The last step; while a drag ends, the one that led there.</summary>
    public Vector2 Delta { get; private set; }

    public Vector2 PressPosition { get; private set; }

    public bool IsDown { get; private set; }

    /// <summary>It went down in this frame.</summary>
    public bool WentDown { get; private set; }
    public bool WentUp { get; private set; }

    /// <summary>Its wheel was turned in this frame.</summary>
    public bool WasTurned { get; private set; }

    /// <summary>2 when it went down twice at one place in quick succession, and so on.</summary>
    public int PressCount { get; private set; }

    /// <summary>The press before has just reached the same thing, so that both are one double click.</summary>
    public bool IsRepeated { get; private set; }

    /// <summary>The press before was at this place as well, a moment ago. Whatever has come there since may not have been seen yet.</summary>
    public bool GoesOn { get => field && !IsCalm; private set; }

    /// <summary>
    /// Whoever clicks something away goes on clicking for a moment after it has gone. What cannot be taken back, and comes by itself,
    /// waits until they have stopped.
    /// </summary>
    public bool IsCalm => sincePress > CalmSeconds;

    /// <summary>Turns of the wheel in the present event; y up is away from the user.</summary>
    public Vector2 WheelDelta { get; private set; }

    /// <summary>The topmost thing under the pointer that takes hits.</summary>
    public Node? Over { get; private set; }

    /// <summary>What heard the pointer go down.</summary>
    public Node? Pressed { get; private set; }

    /// <summary>What is being dragged; still set while it is dropped.</summary>
    public Node? Dragged { get; private set; }

    /// <summary>Takes a position in the window, in pixels from its upper left corner.</summary>
    public void MoveInWindow(Vector2 pixel) => Move(stage.Screen.FromWindow(pixel));

    public void Move(Vector2 position) => Add(Step.Move, position);
    public void Press() => Add(Step.Press);
    public void Release() => Add(Step.Release);
    public void Wheel(Vector2 turns) => Add(Step.Wheel, turns);

    /// <summary>It left the window and hovers over nothing.</summary>
    public void Leave() => Move(Nowhere);

    /// <summary>Lets go without a click or a drop, as when the window loses the pointer.</summary>
    public void Cancel() => Add(Step.Cancel);

    void Add(Step what, Vector2 value = default) => incoming.Enqueue((what, value, stage.Keyboard.Count));

    /// <summary>
    /// During BeginDrag: leaves the drag to the next node above that can be dragged.
    /// False when there is none, and the drag stays where it is.
    /// </summary>
    public bool PassOn() => passedOn = Find(Dragged?.Parent, PointerEvents.AnyDrag) is not null;

    /// <summary>The pointer as seen from a node's pivot.</summary>
    public Vector2 In(Node node) => stage.Screen.CameraOf(node).ScreenToNode(Position, node) ?? Vector2.Zero;

    /// <summary>Sends an event to the nearest node that handles it, from this one upward, and tells which that was.</summary>
    public Node? Send(Node? node, PointerEvents what)
    {
        while (node is not null && !Tell(node, what))
            node = node.Parent;
        return node;
    }

    internal void Update(Time time)
    {
        WentDown = WentUp = WasTurned = false;
        var before = Position;

        // A release waits for the next frame, so that code which only asks IsDown sees even the shortest tap. So does a press after
        // a release: it meets what the click has opened, such as the wait for an answer.
        while (incoming.TryPeek(out var next) && !(WentDown && next.What == Step.Release) && !(WentUp && next.What == Step.Press))
        {
            incoming.Dequeue();
            stage.Keyboard.HandOut(next.KeysBefore);
            if (next.What == Step.Move)
                Position = next.Value;
            else
                Take(next.What, next.Value);
        }

        // Not for the presses of this frame: they may have waited long while a click opened a screen, which nobody has seen yet.
        if (!WentDown)
            sincePress += time.Unscaled;

        Follow();
        if (Position == before)
            Delta = Vector2.Zero;
        if (IsDown && holding is not null)
            Tell(holding, PointerEvents.Held);
        stage.Keyboard.HandOut(incoming.TryPeek(out var waiting) ? waiting.KeysBefore : stage.Keyboard.Count);
    }

    void Take(Step what, Vector2 value)
    {
        Follow();
        switch (what)
        {
            case Step.Press when !IsDown:
                GoDown();
                break;
            case Step.Release when IsDown:
                GoUp(reaches: true);
                break;
            case Step.Cancel when IsDown:
                GoUp(reaches: false);
                break;
            case Step.Wheel:
                (WheelDelta, WasTurned) = (value, true);
                Send(Over, PointerEvents.Wheel);
                break;
        }
    }

    /// <summary>Brings hovering and dragging up to the present position; things may also have moved below a resting pointer.</summary>
    void Follow()
    {
        var moved = Position != followed;
        if (moved)
        {
            Delta = followed == Nowhere ? Vector2.Zero : Position - followed;
            followed = Position;
        }

        var over = Hits.At(Position);
        if (over != Over)
            Hover(over);
        if (!moved || !IsDown)
            return;
        if (!triedToDrag && Vector2.Distance(Position, PressPosition) > DragThreshold)
            BeginDrag();
        if (Dragged is not null)
            Tell(Dragged, PointerEvents.Drag);
    }

    void Hover(Node? over)
    {
        Over = over;
        var kept = 0;
        while (kept < hovered.Count)
        {
            var node = hovered[kept];
            if (node.Contains(over))
            {
                kept++;
                continue;
            }

            hovered.RemoveAt(kept);
            Tell(node, PointerEvents.Exit);
        }

        for (var (node, place) = (over, 0); node is not null && !hovered.Contains(node); node = node.Parent)
        {
            hovered.Insert(place++, node);
            Tell(node, PointerEvents.Enter);
        }
    }

    void GoDown()
    {
        IsDown = WentDown = true;
        var isSamePlace = Vector2.Distance(Position, PressPosition) <= DragThreshold;
        PressCount = sincePress < RepeatSeconds && isSamePlace ? PressCount + 1 : 1;
        GoesOn = !IsCalm && isSamePlace;
        sincePress = 0;
        PressPosition = Position;
        triedToDrag = false;
        touched = Over;
        var target = Find(Over, PointerEvents.Down | PointerEvents.Click);
        var isMeant = IsMeantFor(target);
        IsRepeated = PressCount > 1 && reached == target;
        reached = isMeant ? target : null;
        clickable = isMeant ? Find(Over, PointerEvents.Click) : null;
        holding = Find(Over, PointerEvents.Held);
        stage.Keyboard.Focus = Find(Over, PointerEvents.Select);
        for (var node = Over; node is not null; node = node.Parent)
            Tell(node, PointerEvents.Grab);
        Pressed = isMeant ? Send(Over, PointerEvents.Down) : null;
    }

    /// <summary>
    /// Many players press everything twice. The second press is not meant for what the first has opened or uncovered at the same place,
    /// which nobody has seen yet; that can only be dragged.
    /// </summary>
    bool IsMeantFor(Node? target)
    {
        var before = aim;
        aim = target;
        return PressCount == 1 || before is null || target is null || before == target || GoTogether(before, target);
    }

    void BeginDrag()
    {
        triedToDrag = true;
        for (var node = Find(touched, PointerEvents.AnyDrag); node is not null; node = Find(node.Parent, PointerEvents.AnyDrag))
        {
            passedOn = false;
            Dragged = node;
            Tell(node, PointerEvents.BeginDrag);
            if (!passedOn)
                break;
            Dragged = null;
        }

        if (Dragged is null)
            return;
        clickable = null;
        if (holding != Dragged)
            holding = null;
        if (Pressed != Dragged)
            LetGo();
    }

    void GoUp(bool reaches)
    {
        IsDown = false;
        WentUp = true;
        LetGo();

        // A button that shrank away under a resting finger still counts as hit.
        if (reaches && clickable is { } clicked && (Find(Over, PointerEvents.Click) == clicked || !triedToDrag))
            Tell(clicked, PointerEvents.Click);
        if (Dragged is { } dragged)
        {
            if (reaches)
                Send(Over, PointerEvents.Drop);
            Tell(dragged, PointerEvents.EndDrag);
        }

        touched = clickable = holding = Dragged = null;
    }

    void LetGo()
    {
        if (Pressed is not { } pressed)
            return;
        Pressed = null;
        Tell(pressed, PointerEvents.Up);
    }

    static Node? Find(Node? node, PointerEvents what)
    {
        while (node is not null && !Hears(node, what))
            node = node.Parent;
        return node;
    }

    static bool Hears(Node node, PointerEvents what)
    {
        for (var i = 0; i < node.Components.Count; i++)
            if (Hears(node.Components[i], what))
                return true;
        return false;
    }

    static bool Hears(Component component, PointerEvents what) =>
        component.Live && component is IPointerHandler handler && (handler.Handles & what) != 0;

    /// <summary>Tells all components of one node; false when none handles it.</summary>
    internal bool Tell(Node node, PointerEvents what)
    {
        // Handlers may add and remove components or send events themselves, so each call walks its own part of the list.
        var first = hearing.Count;
        for (var i = 0; i < node.Components.Count; i++)
            if (Hears(node.Components[i], what))
                hearing.Add((IPointerHandler)node.Components[i]);

        var count = hearing.Count - first;
        for (var i = 0; i < count; i++)
        {
            var handler = hearing[first + i];
            if (!((Component)handler).Live)
                continue;
            try
            {
                handler.Handle(what, this);
            }
            catch (Exception error)
            {
                stage.Failed(error, $"{what} on {node.Path}");
            }
        }

        hearing.RemoveRange(first, count);
        return count > 0;
    }
}
