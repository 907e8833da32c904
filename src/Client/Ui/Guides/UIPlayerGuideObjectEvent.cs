using Engine.Input;
using Engine.Scene;
using Shared.Util;

namespace Client.Ui.Guides;

/// <summary>
/// Makes something on a panel known to the guide: its finger can point there, and a tap on it is reported while the guide
/// runs. Panels that fill their elements anew call <see cref="Reset"/> after changing the ids.
/// </summary>
public sealed class UIPlayerGuideObjectEvent : Behaviour, IPointerHandler
{
    public int objectId { get; set; } = -1;

    /// <summary>A <see cref="PlayerGuideType"/> or the object's own id; -1 reports nothing.</summary>
    public int eventId { get; set; } = -1;

    long releasedIn = -1;

    PointerEvents IPointerHandler.Handles => eventId == -1 ? PointerEvents.None : PointerEvents.Up | PointerEvents.Click;

    public void Reset() => NewPlayerGuideManager.Instance.AddGuideObject(objectId, Node);

    protected override void Activated() => Reset();

    // A tap that closes its panel is over before it gets here.
    protected override void Deactivated()
    {
        if (releasedIn == Stage.Time.Frame)
            Report();
    }

    void IPointerHandler.Handle(PointerEvents what, Pointer pointer)
    {
        releasedIn = what == PointerEvents.Up ? Stage.Time.Frame : -1;
        if (what == PointerEvents.Click)
            Report();
    }

    void Report()
    {
        releasedIn = -1;
        if (!NewPlayerGuideManager.Instance.isGuideOpen)
            return;
        AOutput.Log($"Guide event {eventId}");
        NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnTrigerNerPlayerEvent, (PlayerGuideType)eventId);
    }
}
