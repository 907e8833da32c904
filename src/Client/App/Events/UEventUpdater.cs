using Engine.Scene;

namespace Client.App.Events;

/// <summary>Delivers the queued events, before anything else in the frame works with what they bring.</summary>
public sealed class UEventUpdater : Component
{
    public static UEventUpdater? Instance { get; private set; }

    protected override void Created()
    {
        Instance = this;
        Own(Stage.On(FramePhase.Events, static _ =>
        {
            if (!CApplicationQuit.bQuited)
                UEventListener.Instance.OnTick();
        }));
    }

    protected override void Destroyed() => Instance = null;
}
