namespace Client.Ui.Windows;

/// <summary>Stands in for a panel that nobody has laid out yet.</summary>
public sealed partial class UI_Missing : UIBase
{
    public override void OnInit() => Name.Text = $"{mUIData!.uitype} · {mUIData.uiPath}";
}
