namespace Client.Ui.Windows;

/// <summary>Shown while an answer of the server is awaited.</summary>
[Panel(UITYPE.UI_Connect, "Game/UI/SystemPrompt/UI_ConnectPanel", Layer = UI_PRIORITY.SYSTEMPROMPT, IsKept = true, Back = 0)]
public sealed partial class UI_ConnectPanel : UIBase
{
    public void SetData(string text) => tipText.Text = text;
}
