namespace Client.Ui.Pve;

/// <summary>Asks whether to fight or to sweep, beside the tickets that the player has left. Opened through <see cref="GameCommon.OpenPveFramSecondUI"/>.</summary>
[Panel(UITYPE.UI_PveFramSecondConfirm, "Game/UI/SecondConfirm/UI_PveFarmSecondConfirm", Layer = UI_PRIORITY.SYSTEMPROMPT, IsKept = true)]
public sealed partial class UI_PveFarmSecondConfirm : UIBase
{
    public override void OnInit() => closeButton.Clicked = CloseUI;

    public void SetData(string? content, string? title, IReadOnlyList<DataSecondButton?>? buttons, bool showClose)
    {
        if (content is not null)
            Content.Text = content;
        this.title.Text = title ?? "";
        this.title.Node.Active = !string.IsNullOrEmpty(title);
        closeButton.Node.Active = showClose;
        resoucesNumText.Text = GameCommon.Count(GameCommon.GetItemNum(ResourceType.SweepTicket));
        if (buttons is not [{ } first, { } second])
            return;
        foreach (var (button, data) in new[] { (yellowbuttonObj, first), (buttonObj, second) })
        {
            button.ClearEvent();
            button.SetData(data);
            button.callback += CloseUI;
        }
    }
}
