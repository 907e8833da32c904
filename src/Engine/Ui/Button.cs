using Engine.Input;

namespace Engine.Ui;

public sealed class Button : Widget
{
    public Action? Clicked { get; set; }

    /// <summary>Played with every click; empty for none.</summary>
    public string Sound { get; set; } = "click";

    /// <summary>The next click takes back what this one does. So a double click counts once, or it would do nothing.</summary>
    public bool TakesBack { get; set; }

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
        if (!TakesBack || !pointer.IsRepeated)
            Click();
    }

    protected override void Activated() => Node.GetOrAdd<PressMotion>();
}
