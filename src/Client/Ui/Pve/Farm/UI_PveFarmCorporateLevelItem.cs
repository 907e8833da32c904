using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Pve.Farm;

/// <summary>A level of a faction's bed with what grows there.</summary>
public sealed partial class UI_PveFarmCorporateLevelItem : LayoutScript
{
    public void SetData(ZOR_Data_PVEStageFarm level, Action enter)
    {
        var isOpen = Farms.IsReached(level);
        Farms.ShowStars(starObjList, level.ID);
        LockImage.Node.Active = !isOpen;
        SelectionImage.Node.Active = isOpen && Farms.IsOpen(level.validTimes) && Farms.StarsOf(level.ID) is null;
        SelectionImage.Node.IsGrey = !Farms.IsOldEnough(level);
        costText.Text = GameCommon.Count(level.EnterEnergy + level.WinEnergy);
        LevelText.Text = GameCommon.Format("Common_Level", level.difficulty);
        itemCommon.SetData(level.reward);
        itemCommon.Node.IsGrey = !isOpen;
        itemCommon.eventCall = _ => enter();
        enterButton.Clicked = enter;
    }
}
