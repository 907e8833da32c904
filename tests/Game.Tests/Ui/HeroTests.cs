/*
 * Checks the hero windows and the hero's own numbers without waiting for a game server. The
 * constructor starts a game, logs in and hands the client one hero; Tell and Change then play the
 * server by dispatching its events by hand, followed by a frame for the windows to react. Tests
 * read the result from the hero, whose Health is worked out anew at each reading, or from the
 * texts and buttons of an open window. The client's data is reached through static instances, so
 * each test disposes its game.
 */
using System.Globalization;
using Client.Api;
using Client.Battle.Results;
using Client.Modules;
using Client.Ui.Bag;
using Client.Ui.Hero;
using Engine.Drawing.Lettering;
using Engine.Ui;
using Game.Tests.App;
using Game.Tests.Startup;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class HeroTests : IDisposable
{
    /// <summary>
    /// Ids from the game's tables. The hero knows Hammer and Oak from the start, while Bow comes
    /// with his fourth star. Blade is the gear he wears in the forge; Piece and Tale are things for
    /// the bag.
    /// </summary>
    const int Hask = 10003, Hammer = 100031, Oak = 100034, Bow = 100036, Blade = 200101, Piece = 200401, Tale = 100001;

    readonly TestGame game = new TestGame().Start();

    public HeroTests()
    {
        TestGame.LogIn("7");
        // Tests lean on these values: at star three Bow is still closed, both known skills are at
        // level 1, and Oak alone is equipped.
        Tell(UEvents.HeroListEvent, new List<HeroInfo>
        {
            new() { contentID = Hask, level = 30, star = 3, quality = 4, lSkills = [new() { skillID = Hammer, skillLevel = 1 }, new() { skillID = Oak, skillLevel = 1 }], equipedSkills = [Oak] },
        });
    }

    /// <summary>
    /// Fetched from the client's data at each use, so it would also notice if an update had put
    /// another object in the hero's place.
    /// </summary>
    static HeroInfoData Hero => DataManager.Instance.heroTeamData.havaHeroList[Hask];

    static float Health => Hero.GetHeroFinalAttr()[HeroAttr.MaxHp];

    public void Dispose() => game.Dispose();

    void Tell(string name, object value)
    {
        // Listeners run during the dispatch. The frame afterwards is for windows that redraw in
        // their step.
        UEventListener.Instance.DispatchEvent(name, value);
        game.Step();
    }

    /// <summary>
    /// Packs names and values the way the update packet carries them: the name as its index, the
    /// value as text. Several pairs in one call arrive as one update, which matters where a rank
    /// and a skill must count together.
    /// </summary>
    void Change(params (string Name, string Value)[] parameters) => Tell(UEvents.HeroInfoUpdateEvent, new GCHeroInfoUpdate
    {
        heroContentID = Hask, lUpdatedParams = [.. parameters.Select(p => new ParamUpdate { paramHash = ParamNameDefs.GetIndex(p.Name), paramValue = p.Value })],
    });

    [Fact]
    public void A_new_star_strengthens_the_hero_and_opens_skills()
    {
        // Taken before the star rises, as later lines compare against the same object, the old
        // health and the old battle value.
        var (held, before, value) = (Hero, Health, Hero.heroBattleValue);
        // The list of skills holds an empty part and an "x" on purpose. Both must be passed over,
        // which leaves Oak and Hammer in that order.
        Change(("Star", "4"), ("ske", $"{Oak},,x,{Hammer}"));
        Assert.Same(held, Hero);
        Assert.True(Health > before);
        // Experience alone arrives afterwards. It must not replace the remembered battle value
        // from before the star.
        Change(("Exp", "5"));
        Assert.Equal(value, held.heroBattleBeforeValue);
        Assert.Equal(1, held.mSkillList[Bow]);
        Assert.Equal([Oak, Hammer], held.equipedSkills);
    }

    [Fact]
    public void A_new_rank_counts_with_the_skill_that_it_teaches()
    {
        // Goes back a rank and takes Oak away, so that the next update brings the rank and the
        // skill at once.
        Change(("HeroQuality", "3"), ("ske", ""));
        Hero.mSkillList.Remove(Oak);
        Change(("HeroQuality", "4"), ("ske", $"{Oak}"));
        var risen = Health;
        // Works out the attributes once more from the finished state. If the update had counted
        // before the skill was in place, this would change the health.
        Hero.GenerateAttr();
        Assert.Equal(Health, risen);
    }

    [Fact]
    public void Training_counts_once_the_server_agrees()
    {
        var before = Health;
        // Refused first, then granted with the same hero, skill and number. Only the result
        // differs, so a change after the first answer would mean that the client had not looked at
        // it.
        Tell(UEvents.SkillUpEvent, new object[] { GCSkillUpResult.EResult.HeroLowLevel, Hask, Oak, 20 });
        Assert.Equal((1, before), (Hero.mSkillList[Oak], Health));
        Tell(UEvents.SkillUpEvent, new object[] { GCSkillUpResult.EResult.Success, Hask, Oak, 20 });
        Assert.True(Health > before);
    }

    /// <summary>Whoever had a dozen of them read that there were not enough.</summary>
    [Fact]
    public void Keepsakes_of_who_has_not_joined_yet_are_kept_for_calling_them()
    {
        // The first hero in Hask's relationships, who is not among the player's heroes. The bag
        // gets a dozen of this hero's keepsakes, so the refusal cannot be for want of them.
        var stranger = GameTables.Current.HeroBase.GetElement(GameTables.Current.HeroBase.GetElement(Hask)!.HeroRelationships[0])!;
        Tell(UEvents.BagUpdateEvent, new List<BagItemInfo> { new() { itemID = $"{stranger.HeroFragmentId}", itemCount = 12 } });
        var page = TestGame.Windows.Open<UI_HeroInfo>(page => (page.preSelectionId, page.page) = (Hask, HeroPage.StarUp))!;
        game.Step(20);
        // Calls the handler of the keepsake directly, without a pointer.
        page.Node.AllBelow<HeroStars>().Single().friend.Shown.First().keepsake.eventCall!(null!);
        game.Until(static () => TestGame.Windows.GetUIScript<UI_FunctionTip>()!.Node.AllBelow<Label>().Any(static label => label.Text == LanguageManager.GetValue("HeroStar_NotJoined")));
    }

    /// <summary>All that was chosen before they were found went with the new star.</summary>
    [Fact]
    public void Own_keepsakes_that_are_found_later_take_the_place_of_those_chosen_for_a_star()
    {
        var keepsake = GameTables.Current.HeroBase.GetElement(Hask)!.HeroFragmentId;
        // The universal fragment of the same quality, which can stand in for missing keepsakes.
        var wick = InitValueDefs.UniversalFragment(GameTables.Current.ItemFragment.GetElement(keepsake)!._Quality);
        var needed = GameTables.Current.HeroStarUp.GetElement(Hero.heroStar)!.needHeroFragment;
        // Leaves 20 keepsakes missing and 30 universal fragments to fill the gap.
        Hold((keepsake, needed - 20), (wick, 30));
        var page = TestGame.Windows.Open<UI_HeroInfo>(page => (page.preSelectionId, page.page) = (Hask, HeroPage.StarUp))!;
        game.Step(20);
        var stars = page.starUpPanel;
        stars.friend.Shown.Last().keepsake.eventCall!(null!);
        game.Step();
        // Asks for thirty in steps of ten, but no more than the missing 20 are taken, hence
        // "20/30" with the need exactly met.
        for (var i = 0; i < 3; i++)
            TestGame.Windows.GetUIScript<UI_CommonSelectItem>()!.addTenButton.Click();
        Assert.Equal(("20/30", $"{needed}/{needed}"), Shown());

        // Now 5 are missing, so 15 of the chosen fragments must return: "5/30", and the need is
        // still met. The fragments are not named in this update and keep their count of 30.
        Hold((keepsake, needed - 5));
        Assert.Equal(("5/30", $"{needed}/{needed}"), Shown());

        (string, string) Shown() => (stars.friend.Shown.Last().countText.Text, stars.heroFrameCountText.Text);
        // The counts are what the bag holds from now on, not what is added to it.
        void Hold(params (int Item, int Count)[] items) => Tell(UEvents.BagUpdateEvent, items.Select(static item => new BagItemInfo { itemID = $"{item.Item}", itemCount = item.Count }).ToList());
    }

    [Fact]
    public void Potions_that_the_server_refuses_have_taught_nothing()
    {
        const int Potion = 100001;
        AClientApis.myAvatar!.Level = 40;
        Tell(UEvents.BagUpdateEvent, new List<BagItemInfo> { new() { itemID = $"{Potion}", itemCount = 500 } });
        var panel = TestGame.Windows.Open<UI_HeroExpProcessor>(panel => panel.SetData(Hask))!;
        game.Step(20);
        var (potion, before) = (panel.itemObjectPrefab.Shown.First().item, panel.expValueText.Text);
        game.Stage.Pointer.Move(potion.Node.Middle(game.Stage.Screen));
        game.Stage.Pointer.Press();
        // The pointer stays down for 40 frames, and the panel pours potions ahead of any answer.
        // Count and experience have therefore moved before the refusal is told.
        game.Step(40);
        game.Stage.Pointer.Release();
        game.Step();
        Assert.NotEqual(("500", before), (potion.itemNumText.Text, panel.expValueText.Text));
        // An answer whose result of 1 must undo what was poured: the count is 500 again and the
        // experience reads as before.
        Tell(UEvents.UseItemEvent, new object[] { 1, Hask, Potion });
        Assert.Equal(("500", before), (potion.itemNumText.Text, panel.expValueText.Text));
    }

    /// <summary>One for each frame, so a display that shows more of them drank up a bag before anybody could let go.</summary>
    [Fact]
    public void A_quick_display_pours_out_no_more_potions()
    {
        const int Potion = 100001;
        AClientApis.myAvatar!.Level = 40;
        Tell(UEvents.BagUpdateEvent, new List<BagItemInfo> { new() { itemID = $"{Potion}", itemCount = 500 } });
        var panel = TestGame.Windows.Open<UI_HeroExpProcessor>(panel => panel.SetData(Hask))!;
        game.Step(20);
        var potion = panel.itemObjectPrefab.Shown.First().item;
        game.Stage.Pointer.Move(potion.Node.Middle(game.Stage.Screen));
        game.Stage.Pointer.Press();
        // 288 frames of 1/240 second make 1.2 seconds. Pouring must follow time, so 10 to 16
        // potions are gone; one for each frame would come to nearly 288.
        for (var frame = 0; frame < 240 * 1.2f; frame++)
            game.Stage.Step(1 / 240f);
        Assert.InRange(500 - int.Parse(potion.itemNumText.Text, CultureInfo.InvariantCulture), 10, 16);
    }

    /// <summary>One of five gears is to go into the hero's blade.</summary>
    (UI_ForgingProcessors Forge, ItemCommon Food) OfferGear()
    {
        // Dresses the hero in Blade alone, with no forging points, before the window opens, since
        // the window is filled from the hero and the bag. The click puts one of the five gears in,
        // which reads "1/5".
        const int Gear = 100011;
        (Hero.mheroEequipList, Hero.equipEnhances) = ([Blade], [0]);
        Tell(UEvents.BagUpdateEvent, new List<BagItemInfo> { new() { itemID = $"{Gear}", itemCount = 5 } });
        var forge = TestGame.Windows.Open<UI_ForgingProcessors>()!;
        game.Step();
        var food = forge.feedItem.Shown.First().item;
        food.OnCLick();
        return (forge, food);
    }

    [Fact]
    public void What_was_not_forged_lies_in_the_bag_again()
    {
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.Gold, 1000, false);
        var (forge, food) = OfferGear();
        Assert.Equal("1/5", food.itemNumText.Text);
        forge.forg.Click();
        // The refusal must take the gear back out of the fire, so the text goes from "1/5" to the
        // plain "5".
        Tell(UEvents.EquipMultiPlusEvent, new object[] { GCEquipMultiPlusResult.EResult.NotEnoughGold, 0, 0, Hask });
        Assert.Equal("5", food.itemNumText.Text);
    }

    [Fact]
    public void What_a_piece_no_longer_needs_is_not_offered_to_the_fire()
    {
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.VipLevel, 3, false);
        AClientApis.myAvatar.SetParamValue(ParamNameDefs.Money, 100_000, false);
        var (forge, food) = OfferGear();
        forge.quickForg.Click();
        game.Step();
        TestGame.Windows.GetUIScript<UI_SecondConfirm>()!.grid.Node.AllBelow<Button>().First().Click();
        // The last entry of forgingExp is the top of what this piece can take. It is set on the
        // hero before the success is told, so that the window finds the piece finished when it
        // fills itself again.
        Hero.equipEnhances = [new ItemBase(Blade).forgingExp[^1]];
        Tell(UEvents.EquipMultiPlusEvent, new object[] { GCEquipMultiPlusResult.EResult.Success, 0, 0, Hask });
        Assert.Equal("5", food.itemNumText.Text);
        // Five gears still lie in the bag, so the button is off because the piece needs nothing
        // more.
        Assert.False(forge.forg.Interactable);
    }

    /// <summary>A hero far behind the captain, who has lost here before.</summary>
    [Theory]
    [InlineData(Tale, GrowUpType.Upgrade)]
    [InlineData(Piece, GrowUpType.Dress)]
    public void What_helps_most_is_what_the_bag_holds(int item, GrowUpType expected)
    {
        AClientApis.myAvatar!.Level = 40;
        // The bag's content is what sets the two cases apart: with Tale the first hint is to raise
        // the hero's level, with Piece to dress him.
        DataManager.Instance.bagData.normalItemList[item] = new(item) { size = 100 };
        Assert.Equal((Hask, expected), GrowUp.Hints([new() { contentID = Hask }], null, isStubborn: true)[0]);
    }

    [Fact]
    public void Talk_that_was_on_a_break_is_there_when_the_player_looks_again()
    {
        // No answer is set for the comments yet, so the first look must end in the notice that
        // they cannot be reached.
        using var web = new TestWeb();
        GameCommon.SetWebServer(web.Address);
        var page = TestGame.Windows.Open<UI_HeroInfo>()!;
        game.Step();
        page.commentToggle.IsOn = true;
        game.Until(() => page.commonPanel.silenceText.Node.Active);
        Assert.Equal(LanguageManager.GetValue("Comment_Unreachable"), page.commonPanel.silenceText.Text);

        web["/account/api/HeroStat/HeroDiscussList"] = """{"hot":[],"recent":[],"mine":null}""";
        // Turning to another page and back makes the panel ask again. A toggle that is already on
        // would not change.
        page.skillTogle.IsOn = true;
        page.commentToggle.IsOn = true;
        game.Until(() => page.commonPanel.commentSendButton.Interactable);
    }

    [Fact]
    public void Prisms_fill_up_one_keepsake_and_not_the_next_without_asking()
    {
        const int Keepsake = 380003, Prism = 320001;
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.Gold, 100_000, false);
        // The bag is told of prisms and not of the keepsake, so making one depends on the toggle
        // that lets prisms fill the gap.
        Tell(UEvents.BagUpdateEvent, new List<BagItemInfo> { new() { itemID = $"{Prism}", itemCount = 50 } });
        var workbench = TestGame.Windows.Open<UI_CommonEquipPanel>(static panel => panel.SetData(new(Keepsake), slot: -1, isequiped: false, heroID: -1))!;
        game.Step();
        workbench.universalDebrisToggle.IsOn = true;
        Assert.True(workbench.buttonEquip.Interactable);
        workbench.buttonEquip.Click();
        Tell(UEvents.CompositeEvent, GCCompositeResult.EResult.Success);
        game.Step(120);
        // After one success the toggle must be off again, although prisms may be left. The next
        // keepsake then needs a new decision, and the button stays off until it is made.
        Assert.False(workbench.universalDebrisToggle.IsOn);
        Assert.False(workbench.buttonEquip.Interactable);
    }

    [Fact]
    public void An_outfit_can_be_put_on_after_the_link_was_lost_with_the_first_wish()
    {
        const int OffSeason = 100031;
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.UnlockedSkins, $"{OffSeason}", false);
        var looks = TestGame.Windows.Open<UI_HeroInfo>(static panel => panel.page = HeroPage.Skins)!.skinPanel;
        game.Step();
        looks.skinItem.Shown.First(static item => item.skinId == OffSeason).equipButton.Click();
        // The click has left the panel waiting for an answer. The reconnect that follows must end
        // the wait, as that answer will not come, and TryOn shows that the panel listens again.
        Assert.True(looks.isLoadSkinModeling);
        ModuleEventManager.DispatchEvent(new NetReconnectEvent());
        looks.TryOn(OffSeason);
        Assert.Equal(OffSeason, looks.curSelectSkinId);
    }

    [Fact]
    public void Nobody_stands_there_in_the_clothes_of_whoever_was_looked_at_before()
    {
        const int Sorrel = 10101, BorrowedHat = 101011, Odile = 10026;
        // Sorrel wears a skin and Odile none, so a skin carried over from one to the other would
        // show.
        Tell(UEvents.HeroListEvent, new List<HeroInfo> { new() { contentID = Sorrel, level = 9, star = 3, quality = 1, skinID = BorrowedHat }, new() { contentID = Odile, level = 8, star = 3, quality = 1 } });
        var page = TestGame.Windows.Open<UI_HeroInfo>(static panel => (panel.page, panel.preSelectionId) = (HeroPage.Skins, Sorrel))!;
        game.Step(30);
        // Takes Sorrel's skin off for a look, which leaves a choice on the page that must not
        // follow to the next hero.
        page.skinPanel.TryOn(0);
        game.Step(30);
        Assert.Same(Looks(Sorrel, 0), page.heroFigure.Figure.Data);
        page.buttonRight.Click();
        game.Step(30);
        Assert.Equal(Odile, page.mHeroinfodata!.heroId);
        Assert.Same(Looks(Odile, 0), page.heroFigure.Figure.Data);

        // Finds the loaded figure for a hero and skin. Assert.Same then compares objects, so an
        // equal-looking copy would not do.
        static object? Looks(int hero, int skin) => TestGame.Windows.Assets.FindReadyFigure(GameCommon.GetModelResource(hero, skin));
    }

    [Fact]
    public void Whoever_is_met_at_the_lamp_is_shown_also_when_the_way_there_began_at_another_hero()
    {
        const int Odile = 10026;
        Tell(UEvents.HeroListEvent, new List<HeroInfo> { new() { contentID = Odile, level = 1, star = 3, quality = 1 } });
        var page = TestGame.Windows.Open<UI_HeroInfo>(static panel => panel.preSelectionId = Hask)!;
        game.Step();
        TestGame.Windows.OpenUIWindow(UITYPE.UI_LuckyDraw);
        game.Step();
        // Follows the player's way: hero page, lamp, and from there the hero page again for
        // somebody else.
        TestGame.Windows.Push(UITYPE.UI_LuckyDraw);
        TestGame.Windows.Open<UI_HeroInfo>(static panel => (panel.page, panel.preSelectionId) = (HeroPage.StarUp, Odile));
        game.Step(2);
        // Read from the page opened first, so the second opening must have turned that same window
        // to Odile and to the page of stars.
        Assert.Equal(Odile, page.mHeroinfodata!.heroId);
        Assert.True(page.starUpToggle.IsOn);
    }
}
