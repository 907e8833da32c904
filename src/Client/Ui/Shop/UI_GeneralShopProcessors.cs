using Client.Api;
using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Shop;

/// <summary>The night market: one stall for all shops whose goods are paid with what the game itself brings.</summary>
[Panel(UITYPE.UI_GeneralShop, "Game/UI/Shop/UI_GeneralShop", Bar = PanelBar.Shop)]
public sealed partial class UI_GeneralShopProcessors : UIBase
{
    /// <summary>The outfit has a price; others are won at festivals.</summary>
    const int Sold = 1;

    const float ArriveSeconds = 0.16f, ArriveDelay = 0.04f;

    (Toggle Tab, ERandomShopType Shop)[] tabs = [];
    Routine? countDown;

    /// <summary>The goods that were paid for last, until others are chosen.</summary>
    int bought;

    /// <summary>The shop on show; whoever opens the panel may choose it before the first frame.</summary>
    public ERandomShopType shopType { get; private set; } = ERandomShopType.Num;

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    /// <summary>All outfits that this build sells.</summary>
    static List<ZOR_Data_HeroSkin> Outfits =>
        [.. GameTables.Current.HeroSkin.Where(static skin => skin.Channel == Sold && !skin.NotShowChannel.Contains(GameMain.Instance.channel.ToString()))];

    public void SetData(ERandomShopType shop)
    {
        if (IsInitialization && shop == shopType)
            GameCommon.Tell("Shop_Here", TipsType.Reward);
        shopType = shop;
        if (IsInitialization)
            Refresh();
    }

    public override void OnInit()
    {
        closeButton.Clicked = () =>
        {
            // Who comes back to the market wants all stalls, and the tailor's hides the others.
            if (shopType == ERandomShopType.SkinShop)
                shopType = ERandomShopType.Num;
            CloseOrPop();
        };
        refreshButton.Clicked = RefreshShop;
        tabs =
        [
            (couponToggle, ERandomShopType.CouponShop), (normalToggle, ERandomShopType.NormalShop), (arenaToggle, ERandomShopType.ArenaShop),
            (friendToggle, ERandomShopType.FriendShop), (guildToggle, ERandomShopType.GuildShop), (expeditionToggle, ERandomShopType.YuanZhengShop),
            (towerToggle, ERandomShopType.TowerShop), (skinToggle, ERandomShopType.SkinShop),
        ];
        foreach (var (tab, shop) in tabs)
            tab.Changed = isOn =>
            {
                if (isOn)
                    ChangeShopType(shop);
            };
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<RefreshRandomShopEvent>(OnRefreshed);
        Listen<RandomShopBuyEvent>(OnBought);
        Listen<ResourcesUpdateEvent>(update => OnResources([.. update.lParamList.Select(static parameter => ParamNameDefs.GetDef(parameter.paramHash))]));
    }

    /// <summary>The tailor has a stall of their own; the others share one.</summary>
    public override void Refresh()
    {
        if (!GameCommon.ShopIsOpen(shopType) || shopType == ERandomShopType.Num)
            shopType = ERandomShopType.CouponShop;
        foreach (var (tab, shop) in tabs)
        {
            tab.Node.Active = shopType == ERandomShopType.SkinShop == (shop == ERandomShopType.SkinShop) && GameCommon.ShopIsOpen(shop);
            if (shop == shopType)
                tab.IsOn = true;
        }

        ShowShop();
    }

    public void ChangeShopType(ERandomShopType shop)
    {
        if (shop == shopType)
            return;
        shopType = shop;
        ShowShop();
    }

    void ShowShop()
    {
        var (isTailor, isFixed) = (shopType == ERandomShopType.SkinShop, shopType == ERandomShopType.CouponShop);
        (goodsPage.Active, skinPage.Active, skinTips.Node.Active) = (!isTailor, isTailor, isTailor);
        refreshButton.Node.Active = shopType == ERandomShopType.NormalShop;
        timeObject.Node.Active = !isTailor && !isFixed;
        goodsScroll.ToStart();
        ShowGoods(arrive: true);
        countDown?.Stop();
        countDown = timeObject.Node.Active ? Run(CountDown()) : null;
    }

    void ShowGoods(bool arrive = false)
    {
        if (shopType == ERandomShopType.SkinShop)
            shopSkinItem.Fill(Outfits, static (item, skin) => item.SetItemInfo(skin));
        else
            shopItem.Fill(Avatar.GetShopOffers(shopType), (item, goods) =>
            {
                item.Chosen = Choose;
                item.SetItemInfo(goods);
            });
        var cards = shopType == ERandomShopType.SkinShop ? shopSkinItem.Shown.Select(static item => item.Node) : shopItem.Shown.Select(static item => item.Node);
        emptyPage.Active = !cards.Any();
        emptyText.Text = LanguageManager.GetValue(shopType == ERandomShopType.SkinShop ? "Shop_NoOutfits" : "Shop_Empty");
        skinTips.Node.Active &= !emptyPage.Active;
        ShowCurrency();
        if (!arrive)
            return;
        foreach (var (place, card) in cards.Index())
        {
            Stage.Tweens.Kill(card);
            card.Scale = new(0.9f);
            card.ScaleTo(1, ArriveSeconds).Delayed(place * ArriveDelay);
        }
    }

    /// <summary>Shops that take their own coins show how many there are; the rest stands at the top of the screen.</summary>
    void ShowCurrency()
    {
        var coins = shopType == ERandomShopType.SkinShop
            ? [(int)ResourceType.HeroSkinTicket]
            : Avatar.GetShopOffers(shopType).Select(static offer => offer.Goods.costType).Distinct().ToArray();
        currencyObject.Active = coins is [not ((int)ResourceType.Money or (int)ResourceType.Diamonds)];
        if (!currencyObject.Active)
            return;
        var coin = new ItemBase(coins[0]);
        GameCommon.SetSprite(currencyIcon, coin.atlasPath, coin.iconName);
        currencyText.Text = GameCommon.Count(DataManager.Instance.resourceData.GetResourceNum(coins[0]));
        currencyButton.Clicked = () => GameCommon.PushItemTips(coins[0], currencyIcon.Node);
    }

    /// <summary>New goods come by themselves. The normal shop asks for them once they are due, so that nobody waits for the next sign of life.</summary>
    IEnumerator<Wait> CountDown()
    {
        for (var before = long.MaxValue; ;)
        {
            var left = Avatar.SecondsToNewGoods(shopType);
            refreshTimeText.Text = GameCommon.GetTimeString(left);

            // A clock that is set back a little makes the time longer, too. Asking then would cost a ticket.
            if (shopType == ERandomShopType.NormalShop && left > before && Avatar.AreGoodsChanging(shopType))
                AClientApis.OnRefreshRandomShop(shopType);
            before = left;
            yield return Wait.RealSeconds(1);
        }
    }

    void RefreshShop()
    {
        var shop = shopType;
        if (Avatar.AreGoodsChanging(shop))
            GameCommon.Refuse("Shop_JustNew");
        else
            GameCommon.AskToPay(GameCommon.Format("ShopPurchasePrompt", 1), ResourceType.RefreshTicket, 1, () => AClientApis.OnRefreshRandomShop(shop));
    }

    /// <summary>Whoever goes on clicking where they have just bought something does not mean the goods that lie behind it.</summary>
    void Choose(ShopOffer goods)
    {
        if (Stage.Pointer.GoesOn && bought > 0 && bought != goods.Goods.ID)
            return;
        bought = 0;
        UIManager.Instance.Open<UI_BuyConfirmProcessors>(panel => panel.SetPanelInfo(goods));
    }

    void OnRefreshed(RefreshRandomShopEvent answer)
    {
        if (answer.eResult != GCRefreshRandomShopResult.EResult.Success)
        {
            GameCommon.ShowBuyResourceWindow(ResourceType.RefreshTicket);
            return;
        }

        GameCommon.Tell("ShopRefreshSuccess", TipsType.Reward);
        ShowGoods(arrive: true);
    }

    void OnBought(RandomShopBuyEvent answer)
    {
        bought = answer.goodID;
        ShowGoods();
        UIManager.Instance.CloseUI(UITYPE.UI_BuyConfirm);
        switch (answer.eResult)
        {
            case GCRandomShopBuyResult.EResult.Success:
                SoundManager.Instance.PlaySE("Game/Sound/SE/goumaichenggong");
                keeper.Play("win", loops: false);
                keeper.Queue("idle", loops: true);
                if (GameTables.Current.RandomShop.GetElement(answer.goodID) is { } goods)
                    UIManager.Instance.PushFunctionTip($"{LanguageManager.GetValue("CommonLuckyDrawGet")} {LanguageManager.GetValue(new ItemBase(goods.itemID).itemName)} ×{GameCommon.Count(goods.sellCount)}", TipsType.Reward);
                break;
            case GCRandomShopBuyResult.EResult.NotEnoughMoney:
                GameCommon.ShowBuyResourceWindow((ResourceType)(GameTables.Current.RandomShop.GetElement(answer.goodID)?.costType ?? 0));
                break;
            case GCRandomShopBuyResult.EResult.LowVip:
                GameCommon.ShowBuyResourceWindow(ResourceType.VipLevel);
                break;
            default:
                GameCommon.Refuse("Shop_Gone");
                break;
        }
    }

    void OnResources(HashSet<string> changed)
    {
        ShowCurrency();
        if (shopType == ERandomShopType.SkinShop)
        {
            foreach (var item in shopSkinItem.Shown)
                item.RefreshSkinData();
            return;
        }

        // The goods themselves are new when their text is.
        if (changed.Contains(AAvatarCommon.GetRandomShopStartTimeParamName(shopType)))
            ShowGoods(arrive: true);
        else
            foreach (var item in shopItem.Shown)
                item.Refresh();
    }
}
