using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Pve.Farm;

/// <summary>What is ripe on one day of the week.</summary>
public sealed partial class UI_PveFarmRestraintItem : LayoutScript
{
    /// <param name="changed">Told when it closes, and the next day's opens.</param>
    public void SetData(int day, Action<ZOR_Data_PVEStageFarm> enter, Action changed)
    {
        var isOpen = Farms.IsOpen([day]);
        (openImage.Active, notOpenImage.Active) = (isOpen, !isOpen);
        (strengthText.Node.Active, openTimeText.Node.Active) = (isOpen, false);
        farmItemPrefab.Fill(Farms.Ripe(Farms.OfDay(day)), (item, level) => item.SetData(level, isOpen, () => enter(level)));
        if (isOpen)
            Farms.CountDown(strengthText, [day], changed);
    }
}
