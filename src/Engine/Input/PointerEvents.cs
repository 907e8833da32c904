namespace Engine.Input;

[Flags]
public enum PointerEvents
{
    None = 0,

    /// <summary>The pointer came upon the node or something below it; also during a drag.</summary>
    Enter = 1 << 0,
    Exit = 1 << 1,
    Down = 1 << 2,

    /// <summary>Ends every Down: on release, or as soon as something else takes the pointer for a drag.</summary>
    Up = 1 << 3,
    Click = 1 << 4,

    /// <summary>Each frame while the pointer is down on the node.</summary>
    Held = 1 << 5,

    /// <summary>The pointer went down on something that could now be dragged; heard by all that could.</summary>
    Grab = 1 << 6,
    BeginDrag = 1 << 7,
    Drag = 1 << 8,
    EndDrag = 1 << 9,

    /// <summary>Something was dragged here and let go.</summary>
    Drop = 1 << 10,
    Wheel = 1 << 11,

    /// <summary>The node got the keyboard focus.</summary>
    Select = 1 << 12,
    Deselect = 1 << 13,

    AnyDrag = BeginDrag | Drag | EndDrag,
}
