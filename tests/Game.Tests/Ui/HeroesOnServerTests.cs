/*
 * Plays whole courses of equipping, promoting and teaching heroes between the client's windows and
 * a test server. Each test makes its own client and screen with the hero and backpack modules,
 * prepares the player by server commands, and then acts through windows or AClientApis. Loops
 * around client.Expect wait until the client's own data shows the wanted state, so the number of
 * answers does not matter. Screen steps let windows and delayed questions catch up.
 */
using Client.Api;
using Client.Modules;
using Client.Modules.BackPack;
using Client.Modules.Hero;
using Client.Ui.Hero;
using Engine.Ui;
using Game.Tests.Api;
using Shared.Model;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.Ui;

public sealed class HeroesOnServerTests
{
    const int Bram = 10106, Ysme = 10119, Tale = 100003;

    [Fact]
    public void A_hero_out_of_the_collection_puts_on_gear_and_rises_in_rank()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Steward", new HeroModule(), new BackPackModule());
        client.OnServer($"hero {Bram}");
        client.OnServer($"hero {Ysme}");
        // The client's live collection, not a snapshot, so the loops below see heroes and changes
        // as answers come in.
        var heroes = DataManager.Instance.heroTeamData.havaHeroList;
        while (!heroes.ContainsKey(Bram) || !heroes.ContainsKey(Ysme))
            client.Expect(UEvents.HeroListEvent);
        client.OnServer("level 30");
        client.GiveItem(Tale, 60);
        AClientApis.OnUseProp(Bram, Tale, 60);
        // Watches the level itself, since an update about something else may arrive first.
        while (heroes[Bram].heroLevel < 10)
            client.Expect(UEvents.HeroInfoUpdateEvent);
        // A class may need the same piece in more than one slot. CountBy joins these, so a piece
        // needed twice is given once with a count of two.
        foreach (var piece in GameCommon.GetHeroClassItems(Bram, 1).CountBy(static piece => piece))
            client.GiveItem(piece.Key, piece.Value);

        screen.Windows.OpenUIWindow(UITYPE.UI_HeroTeam);
        screen.Step(2);
        var collection = screen.Windows.GetUIScript<UI_HeroTeamProcessors>()!;
        collection.Node.AllBelow<UI_HeroItem>().First(static entry => entry.heroid == Bram).Node.Get<Button>()!.Click();
        screen.Step(2);

        var page = screen.Windows.GetUIScript<UI_HeroInfo>()!;
        Assert.Equal(Bram, page.mHeroinfodata!.heroId);
        page.EquipContent.onekeyEquipButton.Click();

        // The last piece leads on to the question, and any piece leads back to it.
        while (heroes[Bram].mheroEequipList.Count(static piece => piece > 0) < 6)
            client.Expect(UEvents.HeroEquipEvent);
        // The question after the last piece comes with a delay, and these steps wait it out before
        // it is closed.
        screen.Step(180);
        screen.Windows.CloseUI(UITYPE.UI_HeroUpgrade);

        // But not for a hero who has taken the place meanwhile.
        page.EquipContent.OnEquipped(new(GCHeroEquipResult.EResult.Success, heroes[Bram].mheroEequipList[5], 5, Bram));
        // Turns to the next hero right after the answer about slot 5, while the delayed reaction
        // is still due.
        page.buttonRight.Click();
        screen.Step(180);
        Assert.False(screen.Windows.IsOpen(UITYPE.UI_FunctionTip));
        page.buttonLeft.Click();

        // Nor over the page to which the player has turned before the answer came.
        page.skillTogle.IsOn = true;
        page.EquipContent.OnEquipped(new(GCHeroEquipResult.EResult.Success, heroes[Bram].mheroEequipList[5], 5, Bram));
        screen.Step(180);
        Assert.False(screen.Windows.IsOpen(UITYPE.UI_HeroUpgrade));
        page.equipTogle.IsOn = true;
        // Clicking a piece that is already worn opens the question again, and from there the
        // promotion goes to the server.
        page.EquipContent.equipSlot[0].equip.OnCLick();
        screen.Step(2);
        screen.Windows.GetUIScript<UI_HeroUpgradeProcessors>()!.confirmButton.Click();
        while (heroes[Bram].heroClassLevel == 1)
            client.Expect(UEvents.HeroInfoUpdateEvent);
        Assert.Equal(2, heroes[Bram].heroClassLevel);

        // His new rank is not celebrated on the next hero either.
        page.EquipContent.OnRankedUp(new(GCHeroUpgradeResult.EResult.Success, Bram, []));
        // Checked without a step between, so the effect must start in the call itself and stop in
        // the click that turns the page.
        Assert.True(page.EquipContent.upgradStartEffect.Node.Active);
        page.buttonRight.Click();
        Assert.False(page.EquipContent.upgradStartEffect.Node.Active);
        Assert.Empty(client.Faults);
    }

    [Fact]
    public void What_the_forge_gives_back_is_told_before_a_promotion_and_after_it()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Smith", new HeroModule(), new BackPackModule());
        var heroes = DataManager.Instance.heroTeamData.havaHeroList;
        // Names, comma and sentence are compared as text further down, so the language is fixed
        // first.
        LanguageManager.ChangeLanguage(LanguageManager.English);
        client.OnServer("give 1001 100000");
        client.Server.Do(() => client.Server.World.Change(client.Server.World.Online.Single(), static player =>
        {
            var hero = player.Heroes[Bram];
            player.SetLevel(20);
            hero.OnSetLevel(20);
            // Index counts from zero, so slot 0 gets 0 points and slots 1 to 5 get 12, 24, 36, 48
            // and 60. One bare piece among enhanced ones is covered too.
            foreach (var (slot, piece) in GameCommon.GetHeroClassItems(Bram, hero.HeroQuality).Index())
            {
                hero.SetParamValue($"{ParamNameDefs.WeaponPre}{slot}", piece, false);
                hero.SetParamValue($"{ParamNameDefs.EquipMultiPointPre}{slot}", 12 * slot, false);
            }
        }));
        // Five is the number of slots with points, so the wait ends when the whole change has
        // arrived. The hero may not be known at all at first.
        while (!heroes.TryGetValue(Bram, out var hero) || hero.equipEnhances.Count(static points => points > 0) < 5)
            client.Expect(UEvents.HeroInfoUpdateEvent);

        var question = screen.Windows.Open<UI_HeroUpgradeProcessors>(static panel => panel.ShowPanel(UpgradeOccasion.AskForRank, Bram))!;
        screen.Step(2);
        // Kept before the click, because it is to be compared with what the server gives
        // afterwards.
        var promise = question.forgedText.Text;
        question.confirmButton.Click();
        var given = (IEnumerable<ItemInfo>)client.Expect(UEvents.ItemNotifyEvent)!;
        // The promise must end with the same things in the same order, written as name, "×" and
        // number and joined by the language's comma.
        Assert.EndsWith(string.Join(LanguageManager.GetValue("Common_Comma"), given.Select(static item => $"{LanguageManager.GetValue(new ItemBase(item.contentID).itemName)} ×{item.num}")), promise, StringComparison.Ordinal);
        // The bag must hold the new things by the time the notice arrives. The numbers match
        // because none of them lay there before.
        Assert.All(given, static item => Assert.Equal(item.num, GameCommon.GetItemNum(item.contentID)));
    }

    [Fact]
    public void Nothing_is_told_to_a_hero_who_has_come_to_the_last_level()
    {
        // Of 20 tales, seven can be told in full. The eighth would overshoot the last level, so it
        // needs the player's consent.
        const int epic = 100005, given = 20, useful = 7;
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Mentor", new HeroModule(), new BackPackModule());
        var heroes = DataManager.Instance.heroTeamData.havaHeroList;
        while (!heroes.ContainsKey(Bram))
            client.Expect(UEvents.HeroListEvent);
        var hero = heroes[Bram];
        client.OnServer("level 100");
        client.OnServer("train 99 1 1");
        client.GiveItem(epic, given);
        Tell(useful);

        // The next one would teach less than it holds, so the player is asked.
        var panel = screen.Windows.Open<UI_HeroExpProcessor>(panel => panel.SetData(Bram))!;
        screen.Step(2);
        panel.itemObjectPrefab.Shown.First().item.OnCLick();
        screen.Step(2);
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        // Closing the question counts as a no: the later count is still 20 - 7 = 13.
        screen.Windows.CloseUI(UITYPE.UI_SecondConfirm);

        // So does whoever tells all at once: the shorter ones are told, and then comes the question.
        panel.onekeyExpButton.Click();
        client.Expect(nameof(CmdOnekeyLevelUp));
        screen.Step(2);
        // The first click used up the shorter tales and spared the epic ones. With these alone
        // left, the second must ask.
        panel.onekeyExpButton.Click();
        screen.Step(2);
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        Assert.Equal(given - useful, GameCommon.GetItemNum(epic));
        // Goes past the window straight to the server. The eighth brings the hero to level 100;
        // the one after it must be refused and stay in the bag, which leaves 20 - 7 - 1 = 12.
        Tell(1);
        Assert.Equal(100, hero.heroLevel);
        Tell(1);
        Assert.Equal(given - useful - 1, GameCommon.GetItemNum(epic));
        Assert.False(panel.onekeyExpButton.Interactable);

        void Tell(int count)
        {
            AClientApis.OnUseProp(Bram, epic, count);
            // An answer is awaited for a refused tale as well, so the checks after it do not run
            // ahead of the server.
            client.Expect(UEvents.UseItemEvent);
            screen.Step(2);
        }
    }
}
