namespace Client.Ui.Tasks;

/// <summary>The calendar by itself, for a quick look on the way.</summary>
public sealed partial class UI_DailySignIn : UIBase
{
    public override void OnInit() => closeButton.Clicked = CloseUI;

    public override void Refresh() => calendar.InitData();
}
