using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Pve.Farm;

/// <summary>What is ripe on one day of the week: the level to win next, and the one before it.</summary>
public sealed partial class UI_PveFarmRestraintItem : LayoutScript
{
    /// <param name="changed">Told when it closes, and the next day's opens.</param>
    public void SetData(int day, Action<ZOR_Data_PVEStageFarm> enter, Action changed)
    {
        var isOpen = Farms.IsOpen([day]);
        (openImage.Active, notOpenImage.Active) = (isOpen, !isOpen);
        (strengthText.Node.Active, openTimeText.Node.Active) = (isOpen, false);
        farmItemPrefab.Fill(Shown(Farms.OfDay(day)), (item, level) => item.SetData(level, isOpen, () => enter(level)));
        if (isOpen)
            Farms.CountDown(strengthText, [day], changed);
    }

    static ZOR_Data_PVEStageFarm[] Shown(IReadOnlyList<ZOR_Data_PVEStageFarm> levels)
    {
        var current = levels.FirstOrDefault(static level => Farms.StarsOf(level.ID) is null && Farms.IsReached(level)) ?? levels.LastOrDefault();
        return [.. new[] { current, levels.FirstOrDefault(level => level.ID == current?.ParentStageID) }.OfType<ZOR_Data_PVEStageFarm>()];
    }
}
