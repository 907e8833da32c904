using System.Globalization;
using Client.Api;
using Client.Ui.Shop;
using Engine.Ui;
using Game.Tests.Api;
using Game.Tests.Server;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Ui;

public sealed class ShopOnServerTests : IDisposable
{
    public void Dispose() => ApiDateTime.Clock = new(TimeProvider.System);

    [Fact]
    public void New_goods_are_asked_for_once_they_are_due_and_not_before()
    {
        ApiDateTime.Clock = StandingTime.Clock();
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Haggler");
        var due = ApiDateTime.SecondsFromBegin() / InitValueDefs.ThreeHourSeconds * InitValueDefs.ThreeHourSeconds;
        ApiDateTime.SetTime((int)due - 30);
        screen.Windows.Open<UI_GeneralShopProcessors>(panel => panel.SetData(ERandomShopType.NormalShop));
        screen.Step(2);

        // Whatever was asked too early is answered before this.
        Pass(due - 1);
        AClientApis.OnCouponRefresh(1);
        client.Expect(UEvents.CouponRefreshEvent);

        Pass(due);
        client.Expect(UEvents.RefreshRandomShopEvent);

        void Pass(long time)
        {
            ApiDateTime.SetTime((int)time);
            screen.Step(90);
        }
    }

    [Fact]
    public void Gold_never_seems_free_once_the_days_exchanges_are_used_up()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Changer");
        client.GiveDiamonds(1000);
        var changer = screen.Windows.Open<UI_ExchangeMoneyProgress>()!;
        screen.Step(2);
        Assert.Equal((true, Look.Normal), (int.Parse(changer.allPriceText.Text, CultureInfo.InvariantCulture) > 0, LookOf(changer.allButton)));

        changer.BuyAll();
        client.Expect(UEvents.ExchangeGoldEvent);
        screen.Step(2);
        Assert.Equal(("-", Look.Grey, Look.Grey), (changer.allPriceText.Text, LookOf(changer.allButton), LookOf(changer.oneButton)));

        static Look LookOf(Button button) => button.Node.Get<Group>()!.Look;
    }

    [Fact]
    public void The_coins_of_a_shop_say_what_they_are()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Numismatist");
        client.OnServer("level 20");
        client.GiveDiamonds(1000);
        foreach (var (shop, coin) in new[] { (ERandomShopType.ArenaShop, "Common_PvpScore"), (ERandomShopType.FriendShop, "Common_Fgift") })
        {
            var market = screen.Windows.Open<UI_GeneralShopProcessors>(panel => panel.SetData(shop))!;
            screen.Step(2);
            market.currencyButton.Click();
            screen.Step(2);
            Assert.Equal(LanguageManager.GetValue(coin), screen.Windows.GetShown<UI_CommonTip>()?.labelTitle.Text);
        }
    }

    [Fact]
    public void Whoever_goes_on_clicking_buys_nothing_from_the_shelf_behind()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Hasty");
        client.GiveDiamonds(5000);
        var market = screen.Windows.Open<UI_GeneralShopProcessors>(static panel => panel.SetData(ERandomShopType.CouponShop))!;
        screen.Step(60);
        market.shopItem.Shown.First().Node.AllBelow<Button>(inactiveToo: false).First().Click();
        screen.Step(60);
        screen.Stage.Pointer.Move(screen.Windows.GetShown<UI_BuyConfirmProcessors>()!.buyButton.Node.Middle(screen.Stage.Screen));
        screen.ClickHere();
        client.Expect(UEvents.RandomShopBuyEvent);
        for (var clicks = 0; clicks < 10; clicks++)
        {
            screen.ClickHere();
            Assert.Null(screen.Windows.GetShown<UI_BuyConfirmProcessors>());
        }

        // Those who have seen it mean it.
        screen.Step(60);
        screen.ClickHere();
        Assert.NotNull(screen.Windows.GetShown<UI_BuyConfirmProcessors>());
    }

    [Fact]
    public void An_outfit_waits_while_chalk_is_bought_for_it_in_the_same_market()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Dandy");
        var windows = screen.Windows;
        windows.Open<UI_GeneralShopProcessors>(static panel => panel.SetData(ERandomShopType.SkinShop));
        var outfit = GameTables.Current.HeroSkin.First();
        var mirror = windows.Open<UI_SkinBuyConfirm>(panel => panel.SetData(outfit.HeroId, outfit.Id))!;
        screen.Step(2);
        mirror.buyButton.Click();
        screen.Step(2);
        windows.GetUIScript<UI_SecondConfirm>()!.Node.AllBelow<Button>(inactiveToo: false).First().Clicked!();
        screen.Step(2);

        var market = windows.GetShown<UI_GeneralShopProcessors>()!;
        var chalk = AClientApis.myAvatar!.GetShopOffers(market.shopType).Find(static offer => offer.Goods.itemID == (int)ResourceType.HeroSkinTicket);
        windows.Open<UI_BuyConfirmProcessors>(panel => panel.SetPanelInfo(chalk))!.CloseUI();
        screen.Step(2);
        Assert.Null(windows.GetShown<UI_SkinBuyConfirm>());

        market.closeButton.Click();
        screen.Step(2);
        Assert.NotNull(windows.GetShown<UI_SkinBuyConfirm>());
    }
}
