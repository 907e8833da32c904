using Client.Api;
using Client.App;
using Client.Modules;
using Client.Modules.BackPack;
using Client.Ui.Core;
using Game.Tests.Api;
using Xunit;

namespace Game.Tests.Ui;

public sealed class BagOnServerTests
{
    const int Potion = 100003;

    [Fact]
    public async Task What_is_sold_turns_into_gold()
    {
        using var client = new ApiClient();
        await client.SignIn();

        // From here on there is no waiting, which could go on in another thread than the panels'.
        using var screen = new PanelScreen();
        new BackPackModule().RegisterProcessors();
        client.MakeAvatar("Seller");
        client.OnServer($"give {Potion} 5");
        while (!DataManager.Instance.bagData.GetHasItem(Potion))
            client.Expect(UEvents.BagUpdateEvent);

        screen.Windows.OpenUIWindow(UITYPE.UI_BackPack);
        var bag = screen.Windows.GetUIScript<UI_BackPackProcessor>(UITYPE.UI_BackPack)!;
        var item = DataManager.Instance.bagData.normalItemList[Potion];
        bag.preSelectionid = Potion;
        screen.Step(2);
        var (count, gold) = (item.size, AClientApis.myAvatar!.Gold);

        bag.descPanel.sellButton.Click();
        screen.Step(2);
        var sale = screen.Windows.GetUIScript<UI_SellItemProcessor>(UITYPE.UI_SellItemPanel)!;
        sale.addItemButton.Click();
        sale.sellButton.Click();
        Assert.Equal(2 * item.buyBackPrice, client.Expect(UEvents.SellItemEvent));
        while (item.size == count)
            client.Expect(UEvents.BagUpdateEvent);
        Assert.Equal(count - 2, item.size);
        Assert.Equal(GameCommon.Count(count - 2), bag.descPanel.item.itemNumText.Text);
        Assert.Equal(gold + 2 * item.buyBackPrice, AClientApis.myAvatar.Gold);
        Assert.Empty(client.Faults);
    }
}
