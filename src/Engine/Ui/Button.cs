using Engine.Input;

namespace Engine.Ui;

public sealed class Button : Widget
{
    public Action? Clicked { get; set; }

    /// <summary>Played with every click; empty for none.</summary>
    public string Sound { get; set; } = "click";

    /// <summary>A double click counts once: the second press would take back the first, or do the same to whatever has moved up to this place.</summary>
    public bool Once { get; set; }

    protected override PointerEvents Hears => PointerEvents.Click;

    /// <summary>Does what a player's click does.</summary>
    public void Click()
    {
        if (!Interactable)
            return;
        if (Sound != "")
            Stage.PlaySound(Sound);
        Clicked?.Invoke();
    }

    protected override void Hear(PointerEvents what, Pointer pointer)
    {
        if (!Once || !pointer.IsRepeated)
            Click();
    }

    protected override void Activated() => Node.GetOrAdd<PressMotion>();
}
