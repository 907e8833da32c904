/*
 * Shows the rewards of one memory and lets the player claim them. SetData stores the scene, and
 * Refresh draws it from the table and the avatar. The confirm button only sends the request; the
 * panel closes and shows the chest when the answer arrives.
 */
using Client.Api;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>What a memory gives back once it was won with three stars.</summary>
[Panel(UITYPE.UI_MemorySpaceRewardPreview, "Game/UI/Hero/UI_MemorySpaceRewardPreview", Back = 2)]
public sealed partial class UI_MemorySpaceRewardPreview : UIBase
{
    int rewardDataId = -1;

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    public void SetData(int scene) => rewardDataId = scene;

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        confirmButton.Clicked = () => AClientApis.OnReceiveSoulMineReward(rewardDataId);
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<CmdReceiveSoulMineReward>(answer =>
        {
            // An answer for another scene, or one after which the avatar does not count the reward
            // as received, leaves the panel open.
            if (answer.id != rewardDataId || !Avatar.IsSoulMineRewardReceived(rewardDataId))
                return;
            CloseUI();
            UIManager.Instance.Open<UI_BoxRewardPreview>(chest => chest.SetData([.. GameTables.Current.SoulMine.GetElement(rewardDataId)!.rewards]));
        });
    }

    public override void Refresh()
    {
        // A scene without a row, such as before SetData, leaves everything as it was.
        if (GameTables.Current.SoulMine.GetElement(rewardDataId) is not { } row)
            return;
        rewardItem.Fill([.. row.rewards], static (cell, reward) => cell.SetItemInfo(reward.field1, reward.field2));
        var isReceived = Avatar.IsSoulMineRewardReceived(row.ID);
        // A memory without level info fails the pattern and so counts as not won.
        confirmButton.Node.Active = !isReceived && Avatar.GetLevelInfo(row.ID) is { levelStar: >= Chapters.AllStars };
        // Button and text exclude each other: the text stands for both a reward already taken and
        // one not yet earned.
        unlockObejct.Node.Active = !confirmButton.Node.Active;
        unlockObejct.Text = LanguageManager.GetValue(isReceived ? "Soul_Calm" : "Soul_Yours");
        titleText.Text = LanguageManager.GetValue(isReceived ? "ObjLanguageKey_-182102" : "ObjLanguageKey_-335200");
    }
}
