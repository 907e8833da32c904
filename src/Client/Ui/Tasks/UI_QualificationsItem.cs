using Client.Api;
using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>A rung of a pass: free at the left, golden at the right.</summary>
public sealed partial class UI_QualificationsItem : LayoutScript
{
    const float BesideGold = 201, Alone = 192;

    /// <param name="lastValue">The points of the rung before.</param>
    /// <param name="hasBelow">Another rung stands before it.</param>
    /// <param name="claim">Asks for the free reward, later for the golden ones.</param>
    public void SetData(ZOR_Data_DoubleTaskRewards step, int lastValue, bool hasBelow, int score, Action<ZOR_Data_DoubleTaskRewards> claim)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        var (isFreeTaken, isPaidTaken, isReached) = (avatar.CheckDoubleTaskRewardReceived(step.ID), avatar.CheckPaiedDoubleTaskRewardReceived(step.ID), score >= step.NeedScoreCount);
        Show(normalItemObject, normalReceivedImage, normalLockImage, step.Rewards.ElementAtOrDefault(0), isFreeTaken, isReached);
        var isUnlocked = isReached && avatar.IfPayTypeBought(step.PayType);
        Show(payOneItemObject, payOneReceivedImage, payOneLockImage, step.PayRewards.ElementAtOrDefault(0), isPaidTaken, isUnlocked);
        Show(payTwoItemObject, payTwoReceivedImage, payTwoLockImage, step.PayRewards.ElementAtOrDefault(1), isPaidTaken, isUnlocked);

        // Without a golden side the gift has the row for itself, and room for its name.
        var isAlone = step.PayRewards.Length == 0;
        freeGift.Rect!.AnchoredPosition = new(isAlone ? Alone : BesideGold, 0);
        giftName.Node.Active = isAlone;
        giftName.Text = normalItemObject.itemNameText.Text;

        receiveButton.Clicked = continueReceiveButton.Clicked = () => claim(step);
        receiveButton.Node.Active = isReached && !isFreeTaken;
        continueReceiveButton.Node.Active = isFreeTaken && !isPaidTaken;
        completeImage.Node.Active = isFreeTaken && isPaidTaken;
        notReceiveImage.Node.Active = !isReached && !isFreeTaken;

        badge.Active = freeGift.Active = true;
        canReceiveImage.Node.Active = showContentText.Node.Active = false;
        integralText.Text = GameCommon.Count(step.NeedScoreCount);
        ladder.Active = hasBelow;
        slider.Value = Math.Clamp((score - lastValue) / (float)Math.Max(step.NeedScoreCount - lastValue, 1), 0, 1);
    }

    /// <summary>A rung that everybody stands on, and that only says something.</summary>
    public void SetShowData(int index, string text)
    {
        foreach (var part in new[]
                 {
                     badge, freeGift, giftName.Node, payOneItemObject.Node, payOneReceivedImage.Node, payOneLockImage.Node, payTwoItemObject.Node, payTwoReceivedImage.Node, payTwoLockImage.Node,
                     receiveButton.Node, continueReceiveButton.Node, completeImage.Node, notReceiveImage.Node,
                 })
            part.Active = false;
        showContentText.Text = text;
        canReceiveImage.Node.Active = showContentText.Node.Active = true;
        (ladder.Active, slider.Value) = (index > 0, 1);
    }

    static void Show(ItemCommon cell, Image received, Image closed, Int2 gift, bool isTaken, bool isOpen)
    {
        cell.Node.Active = gift.field1 > 0;
        received.Node.Active = gift.field1 > 0 && isTaken;
        closed.Node.Active = gift.field1 > 0 && !isTaken && !isOpen;
        if (gift.field1 > 0)
            cell.SetData(new ItemBase(Meant(gift.field1)) { size = gift.field2 });
    }

    /// <summary>One id stands for the hero whom the player has chosen.</summary>
    internal static int Meant(int item) => item == InitValueDefs.ID_DoubleTaskHero ? AClientApis.myAvatar?.DoubleTaskHero ?? item : item;
}
