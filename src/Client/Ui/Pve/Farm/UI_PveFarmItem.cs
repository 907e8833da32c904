using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Pve.Farm;

/// <summary>A sign that invites to a part of the farm; the place behind it answers as well.</summary>
public sealed partial class UI_PveFarmItem : LayoutScript
{
    FarmType farmType;

    /// <param name="delay">The signs rise one after the other.</param>
    public void Bind(FarmType kind, UITYPE panel, float delay)
    {
        farmType = kind;
        enterButton.Clicked = enterArea.Clicked = () => UIManager.Instance.OpenUIWindow(panel);
        entrance.Delay = delay;
    }

    public void RefreshInfo() => dallyRewardText.Text = Farms.Left(farmType, "PveFarm_DallyReward");
}
