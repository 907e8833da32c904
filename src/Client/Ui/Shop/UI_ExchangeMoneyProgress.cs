/*
 * Sells gold for diamonds, either the next exchange or all that remain today. Both buttons go
 * through Buy, which checks with Exchange, notes the count and sends the request. OnExchanged adds
 * that count to the total only on success, and OnHide reports the total and resets it for the next
 * opening.
 */
using Client.Api;
using Engine.Motion;
using Shared.Model;
using Shared.Net.Packets;

namespace Client.Ui.Shop;

/// <summary>Gold for diamonds, once or as often as is left today.</summary>
[Panel(UITYPE.UI_ExchangeMoney, "Game/UI/ExchangeMoney/UI_ExchangeMoney", Bar = PanelBar.Standard)]
public sealed partial class UI_ExchangeMoneyProgress : UIBase
{
    /// <summary>
    /// useCount belongs to the last request, totalUseCount to the time the panel is open: one
    /// exchange and then the four left make 5.
    /// </summary>
    int useCount, totalUseCount;

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        oneButton.Clicked = BuyOne;
        allButton.Clicked = BuyAll;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<ExchangeGoldEvent>(OnExchanged);
        Listen<ResourcesUpdateEvent>(_ => Refresh());
    }

    public override void OnHide()
    {
        if (totalUseCount > 0)
            FaceBookAnalyticsaManager.LogExchangeEvent(totalUseCount);
        totalUseCount = 0;
    }

    public override void Refresh()
    {
        if (Avatar.GetExchange(ExchangeKind.Gold) is var (price, gold))
        {
            diamondPriceText.Text = onePriceText.Text = GameCommon.Count(price);
            goldText.Text = GameCommon.Count(gold);
        }

        // With nothing left for today the rest would seem to be free. Both buttons then tell how to get more.
        var rest = Avatar.GetExchangesLeft(ExchangeKind.Gold);
        // Each exchange left carries its own price, hence the sum: 10, 20 and 20 make 50.
        allPriceText.Text = rest.Count > 0 ? GameCommon.Count(rest.Sum(static offer => offer.Price)) : "-";
        allButton.Node.IsGrey = oneButton.Node.IsGrey = rest.Count == 0;
        dailyCountText.Text = Exchange.CountText(ExchangeKind.Gold);
    }

    public void BuyOne() => Buy(all: false, 1);

    /// <summary>
    /// The count is read before sending, since after a success these exchanges are no longer left.
    /// </summary>
    public void BuyAll() => Buy(all: true, Avatar.GetExchangesLeft(ExchangeKind.Gold).Count);

    void Buy(bool all, int count)
    {
        if (!Exchange.MayPay(ExchangeKind.Gold, all))
            return;
        useCount = count;
        AClientApis.OnExchangeGold(all);
    }

    void OnExchanged(ExchangeGoldEvent answer)
    {
        Exchange.Tell(answer.eResult);
        if (answer.eResult != GCExchangeGoldResult.EResult.Success)
            return;
        SoundManager.Instance.PlaySE("Game/Sound/SE/maitili");
        goldText.Node.Punch(0.2f, 0.3f);
        totalUseCount += useCount;
        Refresh();
    }
}
