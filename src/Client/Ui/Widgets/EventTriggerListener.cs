using Engine.Input;
using Engine.Scene;

namespace Client.Ui.Widgets;

/// <summary>Pointer events of any node as callbacks, for scripts and for parts of panels that are no buttons. Each holds one callback.</summary>
public sealed class EventTriggerListener : Component, IPointerHandler
{
    public Action<Node>? onClick { get; set; }
    public Action<Node>? onDown { get; set; }
    public Action<Node>? onEnter { get; set; }
    public Action<Node>? onExit { get; set; }
    public Action<Node>? onUp { get; set; }
    public Action<Node>? onSelect { get; set; }

    /// <summary>In every frame while its node has the focus.</summary>
    public Action<Node>? onUpdateSelect { get; set; }

    public Action<Pointer>? onDrag { get; set; }
    public Action<Pointer>? onBeginDrag { get; set; }
    public Action<Pointer>? onEndDrag { get; set; }

    public static EventTriggerListener Get(Node node) => node.GetOrAdd<EventTriggerListener>();

    // Only what is listened to: a list still scrolls under an element that waits for clicks.
    PointerEvents IPointerHandler.Handles =>
        Heard(onClick, PointerEvents.Click) | Heard(onDown, PointerEvents.Down) | Heard(onUp, PointerEvents.Up)
        | Heard(onEnter, PointerEvents.Enter) | Heard(onExit, PointerEvents.Exit)
        | Heard(onSelect ?? onUpdateSelect, PointerEvents.Select)
        | Heard(onDrag, PointerEvents.Drag) | Heard(onBeginDrag, PointerEvents.BeginDrag) | Heard(onEndDrag, PointerEvents.EndDrag);

    protected override void Update(Time time)
    {
        if (onUpdateSelect is not null && Stage.Keyboard.Focus == Node)
            onUpdateSelect(Node);
    }

    static PointerEvents Heard(Delegate? callback, PointerEvents what) => callback is null ? PointerEvents.None : what;

    void IPointerHandler.Handle(PointerEvents what, Pointer pointer)
    {
        switch (what)
        {
            case PointerEvents.Drag: onDrag?.Invoke(pointer); break;
            case PointerEvents.BeginDrag: onBeginDrag?.Invoke(pointer); break;
            case PointerEvents.EndDrag: onEndDrag?.Invoke(pointer); break;
            default:
                (what switch
                {
                    PointerEvents.Click => onClick,
                    PointerEvents.Down => onDown,
                    PointerEvents.Up => onUp,
                    PointerEvents.Enter => onEnter,
                    PointerEvents.Exit => onExit,
                    _ => onSelect,
                })?.Invoke(Node);
                break;
        }
    }
}
