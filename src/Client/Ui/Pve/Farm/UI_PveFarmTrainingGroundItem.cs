using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Pve.Farm;

/// <summary>A training ground: as many sacks as teams may come.</summary>
public sealed partial class UI_PveFarmTrainingGroundItem : LayoutScript
{
    public void SetData(ZOR_Data_PVEStageFarmEndless level, Action enter)
    {
        var isOpen = Farms.IsOldEnough(level);
        lockArea.Active = !isOpen;
        openTimeText.Text = GameCommon.Format("PveFarm_OpenLevel", level.difficulty);
        costText.Text = GameCommon.Count(level.EnterEnergy + level.WinEnergy);
        Farms.ShowStars(starObjList, level.ID);
        Node.Get<Button>()!.Clicked = enter;
    }
}
