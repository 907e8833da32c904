/*
 * Routes pointer events to settable delegates. Handles reports which flags have a callback and
 * Handle passes one event on; both ask CallbackFor, so the reported mask and the dispatch follow
 * the same table. Nothing is cached, so setting or clearing a callback shows at the next read of
 * Handles.
 */
using Engine.Scene;

namespace Engine.Input;

/// <summary>Pointer events as callbacks for code that has no component of its own. Only what is set is handled.</summary>
public sealed class PointerListener : Component, IPointerHandler
{
    public Action<Pointer>? Entered { get; set; }
    public Action<Pointer>? Exited { get; set; }
    public Action<Pointer>? Pressed { get; set; }
    public Action<Pointer>? Released { get; set; }
    public Action<Pointer>? Clicked { get; set; }
    public Action<Pointer>? Held { get; set; }
    public Action<Pointer>? DragBegun { get; set; }
    public Action<Pointer>? Dragged { get; set; }
    public Action<Pointer>? DragEnded { get; set; }
    public Action<Pointer>? Dropped { get; set; }
    public Action<Pointer>? Wheeled { get; set; }
    public Action<Pointer>? Selected { get; set; }
    public Action<Pointer>? Deselected { get; set; }

    public PointerEvents Handles
    {
        get
        {
            var handled = PointerEvents.None;
            // Doubles the flag from 1 (Enter) to 8192 (Deselect); a flag placed after Deselect is
            // not visited unless this bound moves with it.
            for (var what = PointerEvents.Enter; what <= PointerEvents.Deselect; what = (PointerEvents)((int)what << 1))
                if (CallbackFor(what) is not null)
                    handled |= what;
            return handled;
        }
    }

    /// <summary>
    /// Expects a single flag: a combination such as Down | Up matches no arm of CallbackFor and
    /// calls nothing, just like an event whose callback is null.
    /// </summary>
    public void Handle(PointerEvents what, Pointer pointer) => CallbackFor(what)?.Invoke(pointer);

    Action<Pointer>? CallbackFor(PointerEvents what) => what switch
    {
        PointerEvents.Enter => Entered,
        PointerEvents.Exit => Exited,
        PointerEvents.Down => Pressed,
        PointerEvents.Up => Released,
        PointerEvents.Click => Clicked,
        PointerEvents.Held => Held,
        PointerEvents.BeginDrag => DragBegun,
        PointerEvents.Drag => Dragged,
        PointerEvents.EndDrag => DragEnded,
        PointerEvents.Drop => Dropped,
        PointerEvents.Wheel => Wheeled,
        PointerEvents.Select => Selected,
        PointerEvents.Deselect => Deselected,
        _ => null,
    };
}
