using Client.Ui.Pve.Farm;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>Seven beds, one for each day of the week.</summary>
[Panel(UITYPE.UI_PveFarmRestraintRelationship, "Game/UI/PveFarm/UI_PveFarmRestraintRelationship", Bar = PanelBar.Standard)]
public sealed partial class UI_PveFarmRestraintRelationship : UIBase
{
    public override void OnInit() => closeButton.Clicked = Pop;

    public override void OnShow()
    {
        base.OnShow();
        PlayMusic(Farms.Music);
        Listen<ResourcesUpdateEvent>(_ => RefreshCostInfo());
        Listen<LevelInfoUpdateEvent>(_ => Refresh());
        Refresh();
    }

    public override void Refresh()
    {
        for (var i = 0; i < beds.Length; i++)
            beds[i].SetData(i + 1, level => Farms.Enter(this, level), Refresh);
        RefreshCostInfo();
    }

    void RefreshCostInfo() => costText.Text = Farms.Left(FarmType.RestraintRelationship, "PveFarm_CostKey");
}
