/*
 * Plays the card draw against a test server, from the click on a draw button to the turned cards.
 * Each drawing test gives the player boats, clicks, waits for CouponEvent and then steps frames
 * until the panel reaches the state it needs. Watch does that stepping for the first test and
 * fills the dictionary of seen cards, which is then compared with the items in the server's
 * answer. The last test draws nothing and only pushes a changed value to an open panel.
 */
using Client.Api;
using Client.Modules.BackPack;
using Client.Modules.Hero;
using Client.Ui.Shop;
using Client.Ui.Shop.Draw;
using Engine.Scene;
using Engine.Ui;
using Game.Tests.Api;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class DrawOnServerTests
{
    const int BrassBoat = 110122, Sorrel = 10101;

    /// <summary>
    /// Holds the item last shown by each card. Watch overwrites the entry while the card is active,
    /// so the value at the end of the wait is the one that counts.
    /// </summary>
    readonly Dictionary<LuckyDrawItem, int> seen = [];

    [Fact]
    public void The_chosen_card_brings_the_first_guest_and_more_boats_come_when_cards_run_out()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Lamplighter", new HeroModule(), new BackPackModule());
        client.GiveItem(BrassBoat, 10);

        screen.Windows.OpenUIWindow(UITYPE.UI_LuckyDraw);
        screen.Step(2);
        var tower = screen.Windows.GetUIScript<UI_LuckyDrawProcessors>()!;
        tower.diamondOneButton.Click();
        client.Expect(UEvents.CouponEvent);
        Watch(screen, tower, () => tower.pickTip.Node.Active);
        var chosen = tower.itemGoParent.AllBelow<LuckyDrawItem>().ElementAt(3);
        chosen.Node.Get<Button>()!.Click();
        Watch(screen, tower, () => tower.againRow.Node.Active);
        Assert.Equal((Sorrel, 9, 10), (chosen.GetItemId(), tower.GetActiveLandmarkCount(), GameCommon.GetItemNum(BrassBoat)));

        // The notes of the first draw would otherwise be mixed into the comparison of the second.
        seen.Clear();
        tower.extractAgainButton.Click();
        var brought = (IEnumerable<ItemInfo>)((object[])client.Expect(UEvents.CouponEvent)!)[2];
        Watch(screen, tower, () => tower.againRow.Node.Active);
        // The card picked in the first draw is still on show and gets noted again, though it is no
        // part of the new answer. Both lists are sorted below because cards need not turn in the
        // order of the answer.
        seen.Remove(chosen);
        Assert.Equal(brought.Select(item => item.contentID).Order(), seen.Values.Order());
        Assert.Equal(9, tower.GetActiveLandmarkCount());

        // Whoever has too few golden boats is led to where they are sold.
        tower.BuySeniorSoulBnCard();
        screen.Step(2);
        // Hidden buttons are left out, so First is the first button the player could see in the
        // confirmation.
        screen.Windows.GetUIScript<UI_SecondConfirm>()!.Node.AllBelow<Button>(inactiveToo: false).First().Clicked!();
        screen.Step(2);
        var shop = screen.Windows.GetUIScript<UI_GeneralShopProcessors>()!.shopType;
        Assert.Contains(AClientApis.myAvatar!.GetShopOffers(shop), static offer => offer.Goods.itemID == InitValueDefs.FocusedTickPullID);
        Assert.Empty(client.Faults);
    }

    [Fact]
    public void Whoever_clicks_through_the_cards_sends_no_more_boats()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Hasty", new HeroModule(), new BackPackModule());
        client.GiveItem(BrassBoat, 30);
        var tower = screen.Windows.Open<UI_LuckyDrawProcessors>()!;
        screen.Step(2);
        var pointer = screen.Stage.Pointer;
        // Sends the screen click event in each frame in which the pointer is down, so that code
        // waiting for a click anywhere hears the presses too. The subscription ends with the test.
        using var presses = screen.Stage.On(FramePhase.Root, _ =>
        {
            if (pointer.IsDown)
                ModuleEventManager.DispatchEvent(new ClickScreenEvent());
        });
        tower.diamondTenButton.Click();
        client.Expect(UEvents.CouponEvent);

        // Where others can be sent out later.
        pointer.Move(tower.againRow.Node.Middle(screen.Stage.Screen) + new Vector2(80, 0));
        for (var clicks = 0; clicks < 150; clicks++)
        {
            screen.ClickHere();
            Assert.False(tower.againRow.Node.Active);
        }

        // Once the clicking stops, sixty quiet frames must be enough for the row to appear.
        screen.Step(60);
        Assert.True(tower.againRow.Node.Active);
    }

    [Fact]
    public void Black_boats_look_for_whom_the_player_sees_though_the_answer_was_lost()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Gambler");
        var tower = screen.Windows.Open<UI_LuckyDrawProcessors>()!;
        screen.Step(2);
        var hero = GameTables.Current.HeroBase.GetElement(Sorrel)!;
        client.OnServer($"push {ParamNameDefs.BlackHero} {hero.Id}");
        // Other updates may raise the same event, so the wait ends only when the avatar carries
        // the pushed hero. The panel was opened before that and has to refresh its text by itself.
        client.Expect(UEvents.ResourcesUpdateEvent, _ => AClientApis.myAvatar!.BlackHero == hero.Id);
        Assert.Equal(LanguageManager.GetValue(hero.NameKey), tower.blackInfoText.Text);
    }

    /// <summary>Looks on, impatiently, and notes every card that is turned.</summary>
    void Watch(PanelScreen screen, UI_LuckyDrawProcessors tower, Func<bool> condition)
    {
        // Gives the click before it two frames to take effect, since the row of the previous draw
        // may still satisfy the condition.
        screen.Step(2);
        // The condition is checked again only after the cards of the last frame were noted, so a
        // card turned in that very frame is not missed.
        for (var frames = 0; !condition(); frames++)
        {
            Assert.True(frames < 20_000, "the boats never came");
            screen.Step();
            foreach (var card in tower.itemGoParent.AllBelow<LuckyDrawItem>().Where(card => card.IsActive()))
                seen[card] = card.GetItemId();
            if (tower.skipButton.Node.ActiveInTree)
                tower.skipButton.Click();
            // A story is closed before the model panel is clicked on; one of the two is handled
            // per frame.
            if (screen.Windows.IsOpen(UITYPE.UI_Story))
                screen.Windows.CloseUI(UITYPE.UI_Story);
            else if (tower.showModelPanel.Active)
                tower.stageButton.Click();
        }
    }
}
