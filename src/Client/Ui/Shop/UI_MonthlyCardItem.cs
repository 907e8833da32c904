/*
 * Shows one monthly card, tells whether it is running, and orders it on a click. SetData turns the
 * kind of card into a payment type, looks up its product and ends in Refresh, which can later be
 * called alone when only ownership may have changed. The hero's card also goes through ShowHero,
 * which picks the hero to advertise from the month and from IsOwned.
 */
using Client.Api;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Shop;

public enum MonthlyCardType { HeroMonthlyCard = 1, PowerMonthlyCard = 2, VIPMinthlyCard = 3 }

/// <summary>One of the monthly cards. The hero's changes with the calendar.</summary>
public sealed partial class UI_MonthlyCardItem : LayoutScript
{
    ZOR_Data_Payment? goodsData;
    EPaymentType payMentType;
    (int Hero, bool IsOwned) shown;

    static Channel Channel => GameMain.Instance.channel;

    /// <summary>Told the product when the player wants to know what the hero's card brings.</summary>
    public Action<int>? Explain { get; set; }

    /// <summary>
    /// Needs the twelve hero cards to have consecutive enum values: month 1 gives HeroMonthlyCard1
    /// itself, month 12 the value eleven above it.
    /// </summary>
    public static EPaymentType HeroCardOf(int month) => EPaymentType.HeroMonthlyCard1 + month - 1;

    protected override void Created() => Node.Get<Button>()!.Clicked = OnCreateOrder;

    public void SetData(MonthlyCardType card)
    {
        payMentType = card switch
        {
            MonthlyCardType.PowerMonthlyCard => EPaymentType.MonthlyCard2,
            MonthlyCardType.VIPMinthlyCard => EPaymentType.MonthlyCard3,
            _ => HeroCardOf(ApiDateTime.Now.Month),
        };
        // The product is chosen only here, so a new month's hero card appears after SetData, not
        // after Refresh alone.
        goodsData = Products.Find(payMentType);
        heroItem.onClickEvent = _ =>
        {
            if (goodsData is not null)
                Explain?.Invoke(goodsData.ID);
        };
        Refresh();
    }

    public void Refresh()
    {
        // A card without a product, or with one that is not enabled, is hidden altogether.
        Node.Active = goodsData is { Enable: 1 };
        if (goodsData is not { } product)
            return;
        nameText.Text = LanguageManager.GetValue(product.name);
        product.ShowPrice(priceText, discountObject.Node, discountText);
        completeImage.Active = IsOwned;
        if (payMentType is EPaymentType.MonthlyCard2 or EPaymentType.MonthlyCard3)
            monthGetText.Text = LanguageManager.GetValue(payMentType == EPaymentType.MonthlyCard2 ? "Payment_PowerMonthlyTips" : "Payment_VIPMonthlyTips");
        else
            ShowHero();
    }

    /// <summary>
    /// Renewed cards are judged by whether their pay coupon has expired, the others by whether the
    /// card is running. Without an avatar nothing counts as owned.
    /// </summary>
    bool IsOwned => AClientApis.myAvatar is { } avatar && (IsSubscription ? !avatar.IsPayCouponExpired((int)payMentType) : avatar.IsCardRunning(payMentType));

    /// <summary>Cards that the store itself renews each month.</summary>
    bool IsSubscription => Channel is Channel.AppleUSA or Channel.AppleCHN && payMentType is EPaymentType.MonthlyCard2 or EPaymentType.MonthlyCard3;

    /// <summary>Whoever has this month's card sees who comes next.</summary>
    void ShowHero()
    {
        var month = ApiDateTime.Now.Month;
        // An owner is shown the following month, with the year wrapping round: 11 gives 12, and 12
        // gives 12 % 12 + 1 = 1.
        month = IsOwned ? month % 12 + 1 : month;
        var hero = GameTables.Current.HeroBase.GetElement(GameTables.Current.MonthSubscriptionHeroes.FirstOrDefault(row => row.month == month)?.heroID ?? 0);
        heroItem.Node.Active = hero is not null;
        monthGetText.Text = hero is null ? "" : GameCommon.Format(IsOwned ? "Payment_HeroMonthlyTips2" : "Payment_HeroMonthlyTips", LanguageManager.GetValue(hero.NameKey));
        // The figure is loaded again only when the hero or the ownership differs from what is
        // shown, so repeated refreshes don't restart it.
        if (hero is null || shown == (hero.Id, IsOwned))
            return;
        shown = (hero.Id, IsOwned);
        heroItem.SetData(hero.Id);
        heroFigure.Node.GetOrAdd<FigurePlace>().Show(hero.Id, drawing: true, arrived: figure => figure.Look = IsOwned ? Look.Grey : Look.Normal);
    }

    void OnCreateOrder()
    {
        // A store that sells a card again while it runs makes it longer.
        if (IsOwned && (Channel != Channel.Google || payMentType >= EPaymentType.HeroMonthlyCard1))
            GameCommon.Refuse("MonthlyCard_Error02");
        else if (goodsData is not null)
            BuyProduct.Order(goodsData, linksAccount: true);
    }
}
