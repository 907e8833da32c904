using Engine.Input;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Base of what players operate.</summary>
public abstract class Widget : Component, IPointerHandler
{
    /// <summary>Off, it still stops clicks from reaching what lies behind, but lets drags and the wheel through.</summary>
    public bool Interactable
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            ShowState();
        }
    } = true;

    /// <summary>Looks grey while it is off; not so for those that only display something.</summary>
    public bool GreyWhenOff { get; set { field = value; ShowState(); } } = true;

    PointerEvents IPointerHandler.Handles =>
        Interactable ? Hears : Hears & (PointerEvents.Down | PointerEvents.Up | PointerEvents.Click);

    void IPointerHandler.Handle(PointerEvents what, Pointer pointer)
    {
        if (Interactable)
            Hear(what, pointer);
    }

    protected abstract PointerEvents Hears { get; }

    protected abstract void Hear(PointerEvents what, Pointer pointer);

    protected override void Created() => ShowState();

    void ShowState()
    {
        var look = Interactable || !GreyWhenOff ? Look.Normal : Look.Grey;
        if (Node?.Get<Group>() is { } group)
            group.Look = look;
        else if (look == Look.Grey)
            Node?.Add(new Group { Look = look });
    }
}
