using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Pve.Farm;

/// <summary>A level of a weekday's bed with how much it brings.</summary>
public sealed partial class UI_PveFarmRestraintGoodsItem : LayoutScript
{
    public void SetData(ZOR_Data_PVEStageFarm level, bool isOpen, Action enter)
    {
        Farms.ShowStars(starObjList, level.ID);
        costText.Text = GameCommon.Count(level.EnterEnergy + level.WinEnergy);
        levelText.Text = GameCommon.Format("Common_Level", level.difficulty);
        itemcommon.SetData(level.reward);
        itemcommon.itemNumBk.Active = true;
        itemcommon.itemNumText.Text = level.RandomItemMin == level.RandomItemMax ? GameCommon.Count(level.RandomItemMin) : $"{level.RandomItemMin}-{level.RandomItemMax}";
        itemcommon.eventCall = _ => enter();
        selectionImage.Node.Active = isOpen && Farms.StarsOf(level.ID) is null;
        selectionImage.Node.IsGrey = !Farms.IsOldEnough(level);
        Node.Get<Button>()!.Clicked = enter;
        itemcommon.Node.IsGrey = starObject.Node.IsGrey = !isOpen;
    }
}
