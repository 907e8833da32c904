namespace Client.Ui.Tasks;

/// <summary>The calendar by itself, for a quick look on the way.</summary>
[Panel(UITYPE.UI_DailySignIn, "Game/UI/Activity/UI_DailySignIn")]
public sealed partial class UI_DailySignIn : UIBase
{
    public override void OnInit() => closeButton.Clicked = CloseUI;

    public override void Refresh() => calendar.InitData();
}
