using Engine.Scene;

namespace Client.Ui.Windows;

/// <summary>Messages to all players run across the screen, one after the other, and then it closes.</summary>
[Panel(UITYPE.UI_GlobalAnnouncement, "Game/UI/SystemPrompt/UI_GlobalAnnouncement", Layer = UI_PRIORITY.SYSTEMPROMPT, IsKept = true, Back = 2)]
public sealed partial class UI_GlobalAnnouncement : UIBase
{
    const int Rounds = 3;

    readonly Queue<string> messageQueue = [];

    public void SetData(string? message)
    {
        if (!string.IsNullOrEmpty(message))
            messageQueue.Enqueue(message);
    }

    protected override void Update(Time time)
    {
        if (textRoll.isRoll)
            return;
        if (messageQueue.TryDequeue(out var message))
            textRoll.SetRollContent(message, Rounds);
        else
            CloseUI();
    }
}
