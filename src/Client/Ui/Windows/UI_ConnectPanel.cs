namespace Client.Ui.Windows;

/// <summary>Shown while an answer of the server is awaited.</summary>
public sealed partial class UI_ConnectPanel : UIBase
{
    public void SetData(string text) => tipText.Text = text;
}
