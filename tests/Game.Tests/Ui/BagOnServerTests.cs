/*
 * Plays the bag's windows against a server, from the click to the change that comes back. A test
 * logs in a new avatar through PanelScreen.Play, and most of them let Open grant an item and show
 * the bag at it. Clicks then send requests, and client.Expect waits for the event that carries the
 * answer, so the data may be checked only after it. The client is created before the screen and so
 * outlives it when both are disposed.
 */
using Client.Api;
using Client.Modules;
using Client.Modules.BackPack;
using Client.Modules.Hero;
using Game.Tests.Api;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.Ui;

public sealed class BagOnServerTests
{
    const int Potion = 100003, Shard = 110401, PaperBoat = 110121;

    [Fact]
    public void What_is_sold_turns_into_gold()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Seller", new BackPackModule());
        var (bag, item) = Open(client, screen, Potion, 5);
        // Taken before the sale, as the checks below compare against what the avatar had.
        var (count, gold) = (item.size, AClientApis.myAvatar!.Gold);

        bag.descPanel.sellButton.Click();
        screen.Step(2);
        var sale = screen.Windows.GetUIScript<UI_SellItemProcessor>()!;
        // The sale starts with one piece chosen, so one click makes it two.
        sale.addItemButton.Click();
        sale.sellButton.Click();
        Assert.Equal(2 * item.buyBackPrice, client.Expect(UEvents.SellItemEvent));
        // The sale's answer may come before the bag's own update, and an update need not be the
        // one for this item, so this waits until the count moves. The bag changes the same item
        // object, which is why item.size can be watched.
        while (item.size == count)
            client.Expect(UEvents.BagUpdateEvent);
        Assert.Equal(count - 2, item.size);
        Assert.Equal(GameCommon.Count(count - 2), bag.descPanel.item.itemNumText.Text);
        Assert.Equal(gold + 2 * item.buyBackPrice, AClientApis.myAvatar.Gold);
        Assert.Empty(client.Faults);
    }

    [Fact]
    public void A_story_that_was_seen_is_no_news_after_the_next_login()
    {
        const int Story = 110501;
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Reader", new BackPackModule());
        var (bag, story) = Open(client, screen, Story, 1);
        Assert.True(IsNews());
        // Opening the tab that holds the story is enough to count as having seen it.
        bag.goodsTab.IsOn = true;
        Assert.False(IsNews());

        // Plays the next login: the bag is emptied and filled anew. The same receiving time is no
        // news, while one that is later by 1 is.
        DataManager.Instance.bagData.normalItemList.Clear();
        Arrive(story.receivingTime);
        Assert.False(IsNews());
        Arrive(story.receivingTime + 1);
        Assert.True(IsNews());

        // All pages of the bag show it, and offer to read it.
        bag.allTab.IsOn = true;
        // The bag is already open, so it takes a Refresh to describe the item chosen here.
        bag.preSelectionid = Story;
        bag.Refresh();
        // Reading the story also marks it as seen, without a visit to its own tab.
        bag.descPanel.useButton.Click();
        Assert.False(IsNews());

        static bool IsNews() => RedTipsManager.Instance.RefreshTipsState("10000");
        static void Arrive(long time) => DataManager.Instance.bagData.InitNormlItemList([new() { itemID = $"{Story}", itemCount = 1, receivingTime = time }]);
    }

    [Fact]
    public void Bits_are_joined_to_something_that_the_player_hears_of()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Seller", new BackPackModule());
        // 15 bits are enough for joining 10 once, but not twice.
        var (bag, bits) = Open(client, screen, Shard, 15);

        bag.descPanel.useButton.Click();
        // Exactly one kind of item is announced: the joined one, not the bits that were spent.
        var received = Assert.Single((IEnumerable<ItemInfo>)client.Expect(UEvents.ItemNotifyEvent)!);
        Assert.Equal((PaperBoat, 1), (received.contentID, received.num));
        Assert.Equal(5, bits.size);
        Assert.Equal("5/10", bag.descPanel.item.synthesisNumText.Text);

        // Too few are not even sent.
        bag.descPanel.useButton.Click();
        // The refusal shows as a tip, and the 5 remaining bits are left alone.
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_FunctionTip));
        Assert.Equal(5, bits.size);
        Assert.Empty(client.Faults);
    }

    [Fact]
    public void A_hero_who_was_paid_for_steps_out()
    {
        const int GuestCard = 201;
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Patron", new BackPackModule(), new HeroModule());
        client.OnServer($"pay {GuestCard}");
        client.Expect(UEvents.ItemNotifyEvent);
        // The draw opens by itself once the payment has come through; nothing is clicked.
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_LuckyDraw));
        Assert.Empty(DataManager.Instance.heroTeamData.Strangers);
    }

    /// <summary>A new avatar's bag at an item that it was given.</summary>
    static (UI_BackPackProcessor Bag, ItemBase Item) Open(ApiClient client, PanelScreen screen, int item, int count)
    {
        // The item is given before the window opens, and chosen before the steps in which the bag
        // fills itself, so that the bag comes up describing it.
        client.GiveItem(item, count);
        screen.Windows.OpenUIWindow(UITYPE.UI_BackPack);
        var bag = screen.Windows.GetUIScript<UI_BackPackProcessor>()!;
        bag.preSelectionid = item;
        screen.Step(2);
        return (bag, DataManager.Instance.bagData.normalItemList[item]);
    }
}
