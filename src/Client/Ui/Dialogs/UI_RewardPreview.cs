using Client.Ui.Pve;
using Shared.Util;

namespace Client.Ui.Dialogs;

/// <summary>What a chapter's star box holds, and the button that claims it once it can be claimed.</summary>
[Panel(UITYPE.UI_RewardPreview, "Game/UI/EquipPanel/UI_RewardPreview", Back = 2)]
public sealed partial class UI_RewardPreview : UIBase
{
    UI_StarRewardItem? rewardItme;

    /// <summary>Row of the star reward that is shown.</summary>
    public int rewardDataId { get; private set; } = -1;

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        confirmButton.Clicked = Confirm;
    }

    /// <summary>A box that cannot be claimed yet.</summary>
    public void SetData(IReadOnlyList<Int2> rewards, UI_StarRewardItem? box, int rewardId)
    {
        Show(rewards, box, rewardId, "ObjLanguageKey_-335200");
        confirmButton.Node.Parent!.Active = false;
    }

    /// <summary>A box that can be claimed; once it was, the preview makes room for what came out.</summary>
    public void SetSuccessData(IReadOnlyList<Int2> rewards, UI_StarRewardItem box, int rewardId)
    {
        Show(rewards, box, rewardId, "ObjLanguageKey_80060");
        confirmButton.Node.Parent!.Active = true;
        if (box.rewardState != StarRewardState.HaveReceived)
            return;
        CloseUI();
        GameCommon.ShowAwards(GameCommon.RewardsOf(rewards));
    }

    void Show(IReadOnlyList<Int2> rewards, UI_StarRewardItem? box, int rewardId, string title)
    {
        (rewardItme, rewardDataId) = (box, rewardId);
        titleText.Text = LanguageManager.GetValue(title);
        cell.Fill([.. rewards.Select(GameCommon.Given)], static (cell, reward) => cell.SetItemInfo(reward.field1, reward.field2));
    }

    void Confirm()
    {
        switch (rewardItme?.rewardState)
        {
            case StarRewardState.HaveReceived:
                CloseUI();
                break;
            case StarRewardState.CanReceive:
                rewardItme.Claim();
                break;
        }
    }
}
