using Client.Api;
using Client.Modules;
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
    /// <param name="hasGold">The pass has a golden side, bought or for sale.</param>
    /// <param name="claim">Asks for the free reward, later for the golden ones.</param>
    public void SetData(ZOR_Data_DoubleTaskRewards step, int lastValue, bool hasBelow, int score, bool hasGold, Action<ZOR_Data_DoubleTaskRewards> claim)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        var (isFreeTaken, isBought, isReached) = (avatar.CheckDoubleTaskRewardReceived(step.ID), avatar.IfPayTypeBought(step.PayType), score >= step.NeedScoreCount);
        IReadOnlyList<Int2> gold = hasGold ? step.PayRewards : [];
        var isPaidTaken = isBought && !avatar.HasGoldLeft(step);
        Show(normalItemObject, normalReceivedImage, normalLockImage, step.Rewards.ElementAtOrDefault(0), isFreeTaken, isReached);
        Show(payOneItemObject, payOneReceivedImage, payOneLockImage, gold.ElementAtOrDefault(0), isPaidTaken, isReached && isBought);
        Show(payTwoItemObject, payTwoReceivedImage, payTwoLockImage, gold.ElementAtOrDefault(1), isPaidTaken, isReached && isBought);

        // Without a golden side the gift has the row for itself, and room for its name.
        var isAlone = gold.Count == 0;
        freeGift.Rect!.AnchoredPosition = new(isAlone ? Alone : BesideGold, 0);
        giftName.Node.Active = isAlone;
        giftName.Text = normalItemObject.itemNameText.Text;

        receiveButton.Clicked = continueReceiveButton.Clicked = () => claim(step);
        receiveButton.Node.Active = isReached && !isFreeTaken;
        continueReceiveButton.Node.Active = isFreeTaken && !isAlone && !isPaidTaken;
        completeImage.Node.Active = isFreeTaken && (isAlone || isPaidTaken);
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
