/*
 * Shows one place for a crew as at work, free or locked. SetData derives this from the crew's
 * table row and the unlocked flag and stores the cell in gridId, which the button reads when it is
 * pressed. While a crew works, a countdown calls Left for text and bar and ends in ShowDone.
 */
using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Expedition;

/// <summary>A crew at work somewhere in the explore grid, room for one, or a place that only VIPs have.</summary>
public sealed partial class UI_ExploreGridInfo : LayoutScript
{
    int gridId = -1;

    /// <summary>Told the cell to go to.</summary>
    public Action<int>? Clicked { get; set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = () =>
    {
        // Only a locked place gets as far as the offer, since SetData switches the button off for
        // a free one.
        if (gridId > 0)
            Clicked?.Invoke(gridId);
        else
            OfferVip();
    };

    public static void OfferVip() => GameCommon.Confirm(LanguageManager.GetValue("Explore_UpgradeVIPLevel"), GameCommon.CommonOpenVipLevels, "CommonPrompt");

    /// <param name="cell">Null where nobody is at work.</param>
    public void SetData(ExploreInfo? cell, bool isUnlocked)
    {
        var row = cell is null ? null : GameTables.Current.ExploreData.GetElement(cell.dataID);
        gridId = row?.ID ?? -1;
        // A crew at work goes before the lock: its progress shows even on a place that is not
        // unlocked.
        notUnlockImage.Active = !isUnlocked && row is null;
        openText.Active = isUnlocked && row is null;
        Node.Get<Button>()!.Interactable = !openText.Active;
        exploitationAssetImage.Active = depthBox.Active = mineTimeText.Node.Active = mineProgressImage.Node.Active = row is not null;
        completeImage.Node.Active = false;
        // A countdown from an earlier call must not run on for the former crew.
        Countdown.Stop(mineTimeText);
        if (row is null)
            return;
        depthLevelText.Text = GameCommon.Format("Mist_Depth", row.y);
        GameCommon.SetSprite(assetIcon, "Game/UIAtlas/CommonImage", row.mainlyResourceType);
        // Left also sets the bar, so a finished crew gets a full one although no countdown starts.
        if (Left() > 0)
            Countdown.Start(mineTimeText, Left, ended: ShowDone);
        else
            ShowDone();

        void ShowDone()
        {
            mineTimeText.Text = "";
            completeImage.Node.Active = true;
        }

        long Left()
        {
            var left = cell!.startTime + Harvest.FullAfterSeconds - ApiDateTime.SecondsFromBegin();
            // With a quarter of the time left the bar stands at 0.75. The clamp holds an overdue
            // crew at 1.
            mineProgressImage.Value = 1 - Math.Clamp((float)left / Harvest.FullAfterSeconds, 0, 1);
            return left;
        }
    }
}
