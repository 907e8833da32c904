using Engine.Input;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>A switch, check box or tab. Inside a <see cref="ToggleGroup"/> it is the only one that is on.</summary>
public sealed class Toggle : Widget
{
    bool isOn;
    ToggleGroup? group;

    /// <summary>Raised for both edges, and only when the value changes.</summary>
    public Action<bool>? Changed { get; set; }

    /// <summary>Raised for a click on a tab that is on already, and not by the double click that turned it on.</summary>
    public Action? Repeated { get; set; }

    /// <summary>Shown only while it is on, such as a tick.</summary>
    public Node? WhenOn { get; set => Show(field = value, isOn); }

    /// <summary>Shown only while it is off.</summary>
    public Node? WhenOff { get; set => Show(field = value, !isOn); }

    public string Sound { get; set; } = "click";

    /// <summary>Found above by itself; set it for a toggle that stands elsewhere.</summary>
    public ToggleGroup? Group
    {
        get => group;
        set
        {
            if (group == value)
                return;
            group?.Remove(this);
            group = value;
            group?.Add(this);
        }
    }

    public bool IsOn
    {
        get => isOn;
        set
        {
            if (isOn == value)
                return;
            isOn = value;
            Show(WhenOn, isOn);
            Show(WhenOff, !isOn);
            // The one that goes off reports first.
            if (isOn)
                group?.TurnOffOthers(this);
            Changed?.Invoke(isOn);
        }
    }

    protected override PointerEvents Hears => PointerEvents.Click;

    protected override void Hear(PointerEvents what, Pointer pointer)
    {
        // A double click counts once, or it would take back what it does.
        if (pointer.IsRepeated)
            return;
        if (isOn && group is { AllowNone: false })
        {
            Repeated?.Invoke();
            return;
        }

        if (Sound != "")
            Stage.PlaySound(Sound);
        IsOn = !isOn;
    }

    protected override void Activated() => Group ??= Node.GetAbove<ToggleGroup>();

    protected override void Destroyed() => Group = null;

    static void Show(Node? part, bool visible)
    {
        if (part.Exists())
            part.Active = visible;
    }
}
