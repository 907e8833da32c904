using Client.Ui.Formation;

namespace Client.Ui.Pve;

/// <summary>Invites to a fight with heroes who have not joined the player yet.</summary>
[Panel(UITYPE.UI_PveTrain, "Game/UI/PveMap/UI_PveTrain")]
public sealed partial class UI_PveTrain : UIBase
{
    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        enterButton.Clicked = () => GameCommon.SetOut(this, FormationRequest.Training());
    }
}
