using Client.Ui.Pve.Farm;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>One, two or three teams against the sacks.</summary>
[Panel(UITYPE.UI_PveFarmTrainingGround, "Game/UI/PveFarm/UI_PveFarmTrainingGround", Bar = PanelBar.Standard)]
public sealed partial class UI_PveFarmTrainingGround : UIBase
{
    public override void OnInit() => closeButton.Clicked = Pop;

    public override void OnShow()
    {
        base.OnShow();
        PlayMusic(Farms.Music);
        Listen<ResourcesUpdateEvent>(_ => Refresh());
        Refresh();
    }

    public override void Refresh()
    {
        for (var i = 0; i < grounds.Length; i++)
            if (Farms.Ground((TrainingGroundType)(i + 1)) is { } level)
                grounds[i].SetData(level, () => Farms.Enter(this, level));
        costText.Text = Farms.Left(FarmType.GoldCoin, "PveFarmTrainingGround_CostKey");
    }
}
