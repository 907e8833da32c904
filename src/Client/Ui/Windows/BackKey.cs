using Engine.Scene;
using Engine.Ui;

namespace Client.Ui.Windows;

/// <summary>Marks the button that closes a panel or a part of it: the back key presses it too.</summary>
public sealed class BackKey : Behaviour
{
    /// <summary>Presses the frontmost such button that can be seen.</summary>
    /// <returns>Whether there is one.</returns>
    public static bool Press(Node panel)
    {
        if (panel.AllBelow<BackKey>(inactiveToo: false).LastOrDefault(static key => key.Node.Get<Button>() is { Interactable: true, Clicked: not null })?.Node.Get<Button>() is not { } button)
            return false;
        button.Click();
        return true;
    }
}
