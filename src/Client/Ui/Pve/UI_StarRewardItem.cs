/*
 * Works out the state of one chest from the chapter's stars and the avatar's record of received
 * rewards, and draws the chest to match. SetData picks the reward and the star total; RefreshData
 * can then be called alone whenever the record has changed. Claim only sends requests: the chest
 * counts as emptied once RefreshData reads that from the record, and the step from CanReceive to
 * HaveReceived sets off the celebration.
 */
using Client.Api;
using Engine.Motion;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>A chest that opens once a chapter has brought enough stars.</summary>
public sealed partial class UI_StarRewardItem : LayoutScript
{
    const float RockAngle = 6, RockSeconds = 0.6f, Hop = 14;

    Tween? rocking;
    int totalValue;

    public ZOR_Data_PVEStarRewards? starRewardsData { get; private set; }
    public StarRewardState rewardState { get; private set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = Open;

    protected override void Activated() => Rock();

    /// <summary>What is emptied elsewhere until somebody looks again was celebrated there.</summary>
    protected override void Deactivated()
    {
        rocking?.Kill();
        rewardState = StarRewardState.None;
    }

    /// <param name="total">Stars that the player has in the chapter.</param>
    public void SetData(int reward, int total)
    {
        // Another reward must not inherit the old state, or a full chest followed by an emptied
        // one would look as if it had just been emptied.
        if (starRewardsData?.ID != reward)
            rewardState = StarRewardState.None;
        (starRewardsData, totalValue) = (GameTables.Current.PVEStarRewards.GetElement(reward), total);
        RefreshData();
    }

    public void RefreshData()
    {
        if (starRewardsData is not { } row)
            return;
        var before = rewardState;
        // Stars are tested first. For a chest of 10 stars, 9 give UnableReceive, and 10 give
        // CanReceive unless the record says 1. A missing avatar or record counts as not received.
        rewardState = totalValue < row.starNumber ? StarRewardState.UnableReceive
            : AClientApis.myAvatar?.GetPVEStarRewardInfo(row.ID) is { receivedRewards: 1 } ? StarRewardState.HaveReceived
            : StarRewardState.CanReceive;
        starNumText.Text = GameCommon.Count(row.starNumber);
        rewardOpen.Node.Active = rewardState == StarRewardState.HaveReceived;
        rewardNotOpen.Node.Active = rewardState == StarRewardState.UnableReceive;
        rewardNotOpenAnima.Node.Active = canRewardImage.Node.Active = rewardState == StarRewardState.CanReceive;
        Rock();

        // The map behind a chapter shows the same chest, and only the one on the screen celebrates.
        if (!Node.ActiveInTree)
            return;
        var isEmptied = before == StarRewardState.CanReceive && rewardState == StarRewardState.HaveReceived;
        if (isEmptied)
            rewardOpen.Node.Hop(Hop, 0.25f);
        // A preview already open for this reward shows the result itself, so the separate award
        // window comes up only without one.
        if (rewardState != StarRewardState.UnableReceive && UIManager.Instance.GetShown<UI_RewardPreview>() is { } preview && preview.rewardDataId == row.ID)
            preview.SetSuccessData(row.rewards, this, row.ID);
        else if (isEmptied)
            GameCommon.ShowAwards(GameCommon.RewardsOf(row.rewards));
    }

    /// <summary>Empties this chest, and with it all others of the chapter that are full.</summary>
    public void Claim()
    {
        if (starRewardsData is not { } row)
            return;
        // Sends one request per chest. With chests at 5, 10 and 15 stars and a total of 10, the
        // first two are asked for, less those already received.
        foreach (var other in GameTables.Current.PVEStarRewards)
            if (other.ChapterId == row.ChapterId && other.StageType == row.StageType && other.starNumber <= totalValue && AClientApis.myAvatar?.GetPVEStarRewardInfo(other.ID) is not { receivedRewards: 1 })
                AClientApis.OnReceivePVEStarReward(other.ID);
    }

    void Rock()
    {
        // The old tween goes first, so that repeated calls never leave two of them turning the
        // same node, and a chest that is no longer full comes to rest.
        rocking?.Kill();
        if (rewardState != StarRewardState.CanReceive || !Node.ActiveInTree)
            return;
        // Starting at -6 degrees makes the swing to 6 and back even on both sides.
        rewardNotOpenAnima.Node.Rotation = new(0, 0, -RockAngle);
        rocking = rewardNotOpenAnima.Node.RotateTo(new Vector3(0, 0, RockAngle), RockSeconds).Eased(Ease.InOutSine).Repeated(-1, Repeat.BackAndForth);
    }

    void Open()
    {
        if (starRewardsData is not { } row)
            return;
        if (rewardState == StarRewardState.HaveReceived)
        {
            GameCommon.Refuse("LoginAward_HaveReceived");
            return;
        }

        if (UIManager.Instance.Open<UI_RewardPreview>() is not { } preview)
            return;
        // A chest that is short of stars can be looked into as well, but through SetData.
        if (rewardState == StarRewardState.CanReceive)
            preview.SetSuccessData(row.rewards, this, row.ID);
        else
            preview.SetData(row.rewards, this, row.ID);
    }
}
