using Engine.Ui.Layouts;

namespace Client.Ui.Pve;

public sealed partial class UI_StarRewardItem : LayoutScript
{
    public StarRewardState rewardState { get; private set; }
}
