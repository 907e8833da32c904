namespace Client.Ui.Windows;

/// <summary>Shown while an answer of the server is awaited.</summary>
public sealed partial class UI_ConnectPanel : UIBase
{
    public override void OnShow()
    {
        base.OnShow();
        SetData(LanguageManager.GetValue("ObjLanguageKey_14798"));
    }

    public void SetData(string text) => tipText.Text = text;
}
