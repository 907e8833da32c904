using Engine.Input;
using Engine.Scene;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>
/// Makes something on a panel known to the guide: its finger can point there, and a tap on it is reported while the guide
/// runs. Panels that fill their elements anew call <see cref="Reset"/> after changing the ids.
/// </summary>
public sealed class UIPlayerGuideObjectEvent : Behaviour, IPointerHandler
{
    public int objectId { get; set; } = -1;

    /// <summary>A <see cref="PlayerGuideType"/> or the object's own id; -1 reports nothing.</summary>
    public int eventId { get; set; } = -1;

    PointerEvents IPointerHandler.Handles => eventId == -1 ? PointerEvents.None : PointerEvents.Click;

    public void Reset() => NewPlayerGuideManager.Instance.AddGuideObject(objectId, Node);

    protected override void Activated() => Reset();

    void IPointerHandler.Handle(PointerEvents what, Pointer pointer)
    {
        if (!NewPlayerGuideManager.Instance.isGuideOpen)
            return;
        AOutput.Log($" 触发事件 ID：{eventId}");
        NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnTrigerNerPlayerEvent, (PlayerGuideType)eventId);
    }
}
