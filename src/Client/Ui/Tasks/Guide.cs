using Engine.Input;
using Engine.Scene;

namespace Client.Ui.Tasks;

/// <summary>On a picture over the whole screen: stops every tap but the one that the guide waits for.</summary>
public sealed class Guide : Behaviour, IPointerHandler
{
    PointerEvents IPointerHandler.Handles => PointerEvents.Click;

    void IPointerHandler.Handle(PointerEvents what, Pointer pointer)
    {
        if (!NewPlayerGuideManager.Instance.AwaitsTap)
            return;
        foreach (var hit in pointer.Hits.AllAt(pointer.Position))
            if (hit.GetAbove<UIPlayerGuideObjectEvent>() is { } target && NewPlayerGuideManager.Instance.Awaits(target.eventId))
            {
                foreach (var component in target.Node.Components.ToArray())
                    if (component is IPointerHandler handler && handler.Handles.HasFlag(PointerEvents.Click))
                        handler.Handle(PointerEvents.Click, pointer);
                return;
            }
    }
}
