/*
 * Tests the bag, its item cells, the sale window and the month hero's mark without a server.
 * Receive takes the server's place: it dispatches the same update event that a real change would
 * cause, and the registered processors carry it into DataManager and the open panels. Tables,
 * player data, avatar and red marks are shared by the whole process, so the constructor sets them
 * up and Dispose puts them back or clears them.
 */
using Client.Api;
using Client.Modules;
using Client.Modules.BackPack;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class BagTests : IDisposable
{
    /// <summary>
    /// Whetstone and Potion fall under different filters although their numbers are close. Shard is
    /// the one that is joined from several pieces.
    /// </summary>
    const int Potion = 100001, Whetstone = 100011, Shard = 110401, Blade = 200101, Keepsake = 380106, BetterKeepsake = 380119;

    /// <summary>
    /// Field initializers run before the constructor's body, so this still holds the tables from
    /// before the test's own are published.
    /// </summary>
    readonly GameTables before = GameTables.Current;
    readonly PanelScreen screen = new();
    readonly BackPackModule module = new();

    public BagTests()
    {
        // The tables come first, as items are looked up in them, and the bag is filled last, once
        // the processors that listen for the update are registered.
        GameTables.Publish(TestContent.Tables);
        DataManager.Instance.CleraAllData();
        AClientApis.SetOffLineAvatarDate();
        module.RegisterProcessors();
        Receive((Potion, 3), (Whetstone, 5), (Blade, 1), (Keepsake, 2));
    }

    /// <summary>What the server pushes after every change of the bag.</summary>
    void Receive(params (int Id, int Count)[] items)
    {
        // The dispatched event is delivered by OnTick, and the two steps let open panels follow. A
        // count of 0 means that the item is used up.
        UEventListener.Instance.DispatchEvent(UEvents.BagUpdateEvent, items.Select(i => new BagItemInfo { itemID = $"{i.Id}", itemCount = i.Count }).ToList());
        UEventListener.Instance.OnTick();
        screen.Step(2);
    }

    T Open<T>() where T : UIBase
    {
        var panel = screen.Windows.Open<T>();
        Assert.NotNull(panel);
        screen.Step(2);
        return panel;
    }

    /// <summary>
    /// Gives the visible cells in their order as "id:count"; cells that are switched off are left
    /// out.
    /// </summary>
    static string Shown(UI_BackPackProcessor bag) =>
        string.Join(' ', bag.itemsGrid.Node.AllBelow<ItemCommon>(inactiveToo: false).Select(c => $"{c.tableId}:{c.itemNumText.Text}"));

    [Fact]
    public void A_new_hero_of_the_month_is_marked_until_seen()
    {
        void Announce(int hero)
        {
            UEventListener.Instance.DispatchEvent(UEvents.CmdMonthHero, hero);
            UEventListener.Instance.OnTick();
        }

        RedTipsManager.Instance.ClearAll();
        Announce(10003);
        Assert.True(RedTipsManager.Instance.RefreshTipsState("10001"));
        // Marks the announcement as seen.
        RedTipsManager.Instance.AddTipsTypeState("10001", false, callone: true);
        // Clears the marks but not the memory of which hero was seen: the same one stays quiet
        // afterwards, and only another one is news.
        RedTipsManager.Instance.ClearAll();
        Announce(10003);
        Assert.False(RedTipsManager.Instance.RefreshTipsState("10001"));
        Announce(10026);
        Assert.True(RedTipsManager.Instance.RefreshTipsState("10001"));
    }

    [Fact]
    public void Follows_the_server_and_the_filters()
    {
        var bag = Open<UI_BackPackProcessor>();
        Assert.Equal($"{Keepsake}:2 {Blade}:1 {Whetstone}:5 {Potion}:3", Shown(bag));
        // With nothing chosen beforehand, the first cell is the one described.
        Assert.Equal(Keepsake, bag.descPanel.item.tableId);

        // What is new stands at the end, whatever its worth; what is used up goes, and is no longer described.
        Receive((Keepsake, 0), (Potion, 2), (BetterKeepsake, 1));
        // The potion changes its count where it stands, the keepsake with a count of 0 is gone,
        // and nothing takes its place in the description.
        Assert.Equal($"{Blade}:1 {Whetstone}:5 {Potion}:2 {BetterKeepsake}:1", Shown(bag));
        Assert.False(bag.descPanel.Node.Active);
        Assert.True(bag.selectionTipsText.Node.Active);

        // The whetstone is no prop, so only the potion is left.
        bag.propTab.IsOn = true;
        Assert.Equal($"{Potion}:2", Shown(bag));
        bag.itemsGrid.Node.AllBelow<ItemCommon>(inactiveToo: false).First().OnCLick();
        Assert.Equal(Potion, bag.descPanel.item.tableId);

        // Updates respect the filter, and another filter takes the described item away.
        Receive((Whetstone, 9));
        Assert.Equal($"{Potion}:2", Shown(bag));
        bag.equipmentTab.IsOn = true;
        // The potion was described until now but is hidden by this filter, so its description goes
        // too.
        Assert.Equal($"{Blade}:1", Shown(bag));
        Assert.False(bag.descPanel.Node.Active);
    }

    /// <summary>
    /// A need of -1 means that none is asked for: the cell shows the owned count alone, or nothing
    /// when it is 0. Any other need is shown behind a slash, even 0, and an owned count below it
    /// turns red. A shard without a need shows how many pieces make a whole, as in 3/10.
    /// </summary>
    [Theory]
    [InlineData(Potion, 0, -1, "")]
    [InlineData(Potion, 7, -1, "7")]
    [InlineData(Potion, 4, 0, "4/0")]
    [InlineData(Potion, 5, 5, "5/5")]
    [InlineData(Potion, 3, 5, "<color=#FF0000FF>3</color>/5")]
    [InlineData(Shard, 0, -1, "")]
    [InlineData(Shard, 3, -1, "3/10")]
    public void A_cell_tells_what_is_owned_and_needed(int id, int owned, int need, string text)
    {
        var cell = GameCommon.AddCommonItem(screen.Windows.UIController!);
        cell.SetData(new ItemBase(id) { size = owned }, need);
        cell.RefreshNeedColor();
        // The cell has two badges for counts. Whichever is visible is read, and neither being
        // visible counts as an empty text.
        var shown = cell.itemNumBk.ActiveInTree ? cell.itemNumText : cell.synthesisNumBK.ActiveInTree ? cell.synthesisNumText : null;
        Assert.Equal(text, shown?.Text ?? "");
    }

    [Fact]
    public void A_cell_keeps_nothing_of_the_item_before()
    {
        var cell = GameCommon.AddCommonItem(screen.Windows.UIController!);
        // The level is the number of steps that the experience has reached: one point short of
        // steps[1] is still level 1, and anything past the last step stays at the highest level.
        var steps = new ItemBase(Blade).forgingExp;
        cell.SetData(Blade, star: 1, enhance: steps[1] - 1);
        Assert.Equal((1, true, false), (cell.GetItemForgingLevel(), cell.star[0].Node.ActiveInTree, cell.star[1].Node.ActiveInTree));
        cell.SetData(Blade, star: 1, enhance: steps[^1] + 1);
        Assert.Equal(steps.Count, cell.GetItemForgingLevel());
        cell.SetData(Keepsake);
        Assert.True(cell.classLvBorder.Node.Active);
        // Money has neither stars nor a class, so what the blade and the keepsake left in the
        // reused cell must be hidden.
        cell.SetData((int)ResourceType.Money);
        Assert.Equal((false, false), (cell.stars.Node.Active, cell.classLvBorder.Node.Active));
    }

    [Fact]
    public void What_was_chosen_of_an_item_can_be_taken_back()
    {
        var cell = GameCommon.AddCommonItem(screen.Windows.UIController!);
        cell.SetData(new ItemBase(Whetstone) { size = 5 });
        var taken = 0;
        (cell.clickNum, cell.minus.Node.Active, cell.minusCall) = (2, true, _ => taken++);
        // From 2 chosen, the first click leaves 1 of 5. The second leaves 0 and hides the button,
        // and the callback has run for both.
        cell.minus.Click();
        Assert.Equal("1/5", cell.itemNumText.Text);
        cell.minus.Click();
        Assert.Equal(("0/5", false, 2), (cell.itemNumText.Text, cell.minus.Node.Active, taken));
    }

    [Fact]
    public void Sells_no_more_than_there_is()
    {
        var bag = Open<UI_BackPackProcessor>();
        bag.preSelectionid = Potion;
        // The open bag takes up the new choice only when it is refreshed.
        bag.Refresh();
        bag.descPanel.sellButton.Click();
        screen.Step(2);
        var sale = screen.Windows.GetUIScript<UI_SellItemProcessor>()!;
        Assert.Equal("1/3", sale.selectCountText.Text);

        // Adding ten to 1 stops at the 3 that are owned, at 10 gold each. Taking ten away stops at
        // 1, not at 0.
        sale.addTenItemButton.Click();
        Assert.Equal(("3/3", "30"), (sale.selectCountText.Text, sale.totalPriceText.Text));
        sale.reduceTenButton.Click();
        Assert.Equal("1/3", sale.selectCountText.Text);

        // The last one went another way meanwhile.
        Receive((Potion, 0));
        sale.Refresh();
        // The choice keeps its lower bound of 1 even when nothing is left; selling then just
        // closes the window.
        Assert.Equal("1/0", sale.selectCountText.Text);
        sale.sellButton.Click();
        Assert.False(screen.Windows.IsOpen(UITYPE.UI_SellItemPanel));
    }

    public void Dispose()
    {
        // The processors are removed first, while the screen and the data they work on still
        // exist. The earlier tables come back last, after everything that was built on the test's
        // own is gone.
        module.RemoveProcessors();
        screen.Dispose();
        AClientApis.myAvatar = null;
        DataManager.Instance.CleraAllData();
        RedTipsManager.Instance.ClearAll();
        GameTables.Publish(before);
    }
}
