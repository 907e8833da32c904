using Client.Api;
using Client.Ui.Pve.Farm;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>The farm with its three parts.</summary>
[Panel(UITYPE.UI_PveFarmMain, "Game/UI/PveFarm/UI_PveFarmMain", Bar = PanelBar.Standard)]
public sealed partial class UI_PveFarmProcessors : UIBase
{
    const float Between = 0.08f;

    public override void OnInit()
    {
        AClientApis.OnDisableTrigger(Shared.Net.Packets.ETriggers.UnlockPVEFarmAndNotEntry);
        closeButton.Clicked = () =>
        {
            Pop();
            GameCommon.OpenApplicationInNews();
        };
        var kinds = new[] { (FarmType.CorporateFactions, UITYPE.UI_PveFarmCorporateFactions), (FarmType.RestraintRelationship, UITYPE.UI_PveFarmRestraintRelationship), (FarmType.GoldCoin, UITYPE.UI_PveFarmTrainingGround) };
        foreach (var (place, (kind, panel)) in kinds.Index())
            pveFarmItems[place].Bind(kind, panel, Between * place);
    }

    public override void OnShow()
    {
        base.OnShow();
        PlayMusic(Farms.Music);
        Listen<ResourcesUpdateEvent>(_ => Refresh());
        Refresh();
    }

    public override void Refresh()
    {
        foreach (var sign in pveFarmItems)
            sign.RefreshInfo();
    }
}
