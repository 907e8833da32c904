using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Widgets;

/// <summary>A part of a panel that can slide off the screen. One that the layout has switched off begins there.</summary>
public sealed class SideDrawer : Behaviour
{
    const float ComeSeconds = 0.26f, GoSeconds = 0.16f;

    Vector2? home;
    bool? isOpen;
    Tween? moving;

    /// <summary>The way out, from where the layout has it.</summary>
    public Vector2 Away { get; set; }

    public bool IsOpen => isOpen ?? Node.Active;

    public void Open()
    {
        if (!Node.Active)
            Move(false, 0, Ease.Linear);
        Move(true, ComeSeconds, Ease.OutBack);
    }

    public void Close()
    {
        if (IsOpen)
            Move(false, GoSeconds, Ease.InQuad);
    }

    public void Place(bool isOpen) => Move(isOpen, 0, Ease.Linear);

    void Move(bool open, float seconds, Ease ease)
    {
        var rect = Node.Rect!;
        home ??= rect.AnchoredPosition;
        moving?.Kill();
        isOpen = open;
        var (from, to) = (rect.AnchoredPosition, open ? home.Value : home.Value + Away);
        if (seconds == 0)
        {
            rect.AnchoredPosition = to;
            Node.Active = open;
            return;
        }

        Node.Active = true;
        moving = Node.Animate(seconds, t => rect.AnchoredPosition = Vector2.Lerp(from, to, t)).Eased(ease, 0.9f).InRealTime().Then(() => Node.Active = open);
    }
}
