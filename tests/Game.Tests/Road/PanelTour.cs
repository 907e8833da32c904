/*
 * Leads a running game through its panels, photographs each state and has PanelReview look for
 * faults. EnterCity first equips the player through server commands; then the Show methods run
 * once in English and once in Chinese, each opening panels, bringing them into a telling state and
 * calling Picture. Faults are gathered in one list and asserted only at the end, so that a single
 * run reports them all. The language field has to be set before any picture, because it becomes
 * part of the file names and fault messages.
 */
using Client.Api;
using Client.Modules;
using Client.Ui.Pve;
using Engine.Scene;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Road;

/// <summary>
/// Opens every common panel in the running game, with what a real server has given the player, in both languages.
/// Pictures of each, in the size of a small and of a large window, are left in out/panels for people to look at.
/// </summary>
public sealed class PanelTour : WindowTest
{
    const int Potion = 100003, Sword = 200301, Keepsake = 380106, Shard = 110401;

    readonly string pictures = Directory.CreateDirectory(Path.Combine(TestContent.Project, "out", "panels")).FullName;
    /// <summary>
    /// Grows over both languages and is checked once, after the last picture.
    /// </summary>
    readonly List<string> faults = [];
    GameWindow game = null!;
    string language = "";

    static UIManager Windows => UIManager.Instance;

    [Fact]
    public void Every_common_panel_is_fit_to_be_seen() => WindowThread.Run(() =>
    {
        using var window = game = OpenGame();
        EnterCity();
        foreach (var (number, name) in new[] { (LanguageManager.English, "en"), (LanguageManager.Chinese, "zh") })
        {
            language = name;
            // The language changes before the panels are opened, and a few frames pass before the
            // first of them.
            LanguageManager.ChangeLanguage(number);
            game.Pass(0.1f);
            ShowBag();
            ShowQuestions();
            ShowPrompts();
            ShowRewards();
            ShowCells();
        }

        ShowBlur();
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(game.Errors);
    });

    void EnterCity()
    {
        game.Click("touristlogin");
        game.Click("skipButton");
        game.Until(() => Windows.IsOpen(UITYPE.UI_CityMain) && !SceneManager.Instance.isChangeScene, "The city did not appear");
        Server.Type("level 30");
        // The wait below looks for item 110301 and for the money, which stand at the end of this
        // list; gifts added after them would not be waited for.
        foreach (var (item, count) in new[] { (Potion, 128), (100001, 12), (100011, 7), (Sword, 2), (200102, 1), (200605, 1), (Keepsake, 14), (Shard, 7), (110121, 3), (110123, 1), (110301, 5), ((int)ResourceType.Diamonds, 4650), ((int)ResourceType.Money, 1_280_000) })
            Server.Type($"give {item} {count}");
        // Gold above 1,000,000 can be told from a new player's purse only because 1,280,000 is
        // given.
        game.Until(() => DataManager.Instance.bagData.GetHasItem(110301) && AClientApis.myAvatar is { Level: 30, Gold: > 1_000_000 }, "The gifts did not arrive");
        while (NewPlayerGuideManager.Instance.isGuideOpen)
        {
            NewPlayerGuideManager.Instance.SkipGuide(isContinue: true);
            game.Pass(0.1f);
        }

        Windows.CloseUI(UITYPE.UI_NewPlayerGuide);
    }

    void ShowBag()
    {
        Windows.OpenUIWindow(UITYPE.UI_BackPack);
        var bag = Script<UI_BackPackProcessor>();
        bag.preSelectionid = Potion;
        // The resource bar is reviewed together with the bag here, and not again with each tab.
        Picture("bag", UITYPE.UI_BackPack, UITYPE.UI_CommonResource);
        foreach (var (tab, name) in new[] { (bag.equipmentTab, "equipment"), (bag.propTab, "usable"), (bag.goodsTab, "stories"), (bag.fragmentTab, "keepsakes") })
        {
            tab.IsOn = true;
            Picture($"bag-{name}", UITYPE.UI_BackPack);
        }

        // The tour of the tabs may have moved the selection. The sell and info buttons below act
        // on the item in descPanel, so the full list and the potion are chosen again first.
        bag.allTab.IsOn = true;
        bag.preSelectionid = Potion;
        bag.Refresh();
        bag.descPanel.sellButton.Click();
        // Script throws if its panel is not open, so the sale window gets a few frames to appear.
        game.Pass(0.1f);
        Script<UI_SellItemProcessor>().addTenItemButton.Click();
        Picture("selling", UITYPE.UI_SellItemPanel);
        Windows.CloseUI(UITYPE.UI_SellItemPanel);
        bag.descPanel.infoButton.Click();
        Picture("sources", UITYPE.UI_ItemDetails);
        Windows.CloseUI(UITYPE.UI_ItemDetails);
        GameCommon.PushSelectItem(40, 12, 4, 3, bag.descPanel.item.Node.WorldPosition, null, Potion);
        Picture("selection", UITYPE.UI_CommonSelectItem);
        Windows.CloseUI(UITYPE.UI_CommonSelectItem);
        Windows.CloseUI(UITYPE.UI_BackPack);
    }

    void ShowQuestions()
    {
        GameCommon.ShowBuyResourceWindow(ResourceType.Diamonds);
        Picture("question", UITYPE.UI_SecondConfirm);
        // The next question uses the same window, so this one has to be closed first.
        Windows.CloseUI(UITYPE.UI_SecondConfirm);
        GameCommon.OpenSecondUI(LanguageManager.GetValue("RefreshTicket_Lack"), LanguageManager.GetValue("Bag_Sell"),
            [new("CommonConfirm", null, new Int2(Potion, 5)), new("CommonCancel"), new("Common_Skip")], showClose: true, resourceId: Potion);
        Picture("question-price", UITYPE.UI_SecondConfirm);
        Windows.CloseUI(UITYPE.UI_SecondConfirm);

        // The list is fixed before the first click, since opening and closing tips changes the
        // node tree while the loop runs. These clicks go through the window and thus also show
        // that the icons can be reached.
        foreach (var counter in Script<UI_CommonResources>().Node.AllBelow<NormalResource>(inactiveToo: false).ToList())
        {
            game.Click(counter.resourceTypeIcon!.Node);
            Picture($"tip-{counter.type}", UITYPE.UI_CommonTips);
            Windows.CloseUI(UITYPE.UI_CommonTips);
        }
    }

    void ShowPrompts()
    {
        NetPromptManager.Instance.AddConnectingPrompt(nameof(PanelTour));
        Picture("connecting", UITYPE.UI_Connect);
        // The prompt is removed under the same name by which it was added.
        NetPromptManager.Instance.RemoveConnectingPrompt(nameof(PanelTour));

        Windows.OpenUIWindow(UITYPE.UI_Loading);
        game.Pass(0.1f);
        // A value between empty and full shows both parts of the bar.
        Script<UI_LoadingProcessors>().SetSliderVlaue(0.62f);
        Picture("loading", UITYPE.UI_Loading);
        Windows.CloseUI(UITYPE.UI_Loading);

        Windows.PushFunctionTip(LanguageManager.GetValue("CommonMaterialNotEnough"), TipsType.Error);
        Picture("toast-error", UITYPE.UI_FunctionTip);
        Windows.PushFunctionTip(LanguageManager.GetValue("LoginAward_HaveReceived"), TipsType.Reward);
        game.Pass(0.7f);
        Picture("toast-reward", UITYPE.UI_FunctionTip);

        // The announcement takes the way through the server, so its window opens only some time
        // after the command.
        Server.Type("say The market opens at noon!");
        game.Until(() => Windows.IsOpen(UITYPE.UI_GlobalAnnouncement), "The announcement did not arrive");
        // With the 0.6 seconds in Picture the text has 4.6 seconds to come into view.
        game.Pass(4);
        Picture("announcement", UITYPE.UI_GlobalAnnouncement);
        Windows.CloseUI(UITYPE.UI_GlobalAnnouncement);

        foreach (var message in GameTables.Current.Messages)
        {
            GameCommon.CommonOpenApplicationInNews(message.ID);
            Picture($"news-{message.ID}", UITYPE.UI_ApplicationInNews);
            Windows.CloseUI(UITYPE.UI_ApplicationInNews);
        }
    }

    void ShowRewards()
    {
        // Each pair is an item's number and its count, as the conversion to ItemInfo below shows.
        Int2[] rewards = [new(10107, 1), new(Keepsake, 2), new(1002, 200), new(1001, 12000), new(110121, 1), new(Potion, 3)];
        Windows.OpenUIWindow(UITYPE.UI_GetAward);
        Script<UI_GetAwardProcessors>().ShowPanel([.. rewards.Select(r => new Shared.Net.Packets.ItemInfo { contentID = r.field1, num = r.field2 })]);
        Picture("awards", UITYPE.UI_GetAward);
        Windows.CloseUI(UITYPE.UI_GetAward);

        Windows.OpenUIWindow(UITYPE.UI_BoxRewardPreview);
        Script<UI_BoxRewardPreview>().SetData(rewards, [new(110123, 1), new(1002, 50)]);
        Picture("box", UITYPE.UI_BoxRewardPreview);
        game.Click("boxAniamtion");
        // Gives the box eight seconds of game time to open; the Settle in Picture then lets the
        // server catch up.
        game.Pass(8);
        Picture("box-open", UITYPE.UI_BoxRewardPreview);
        Windows.CloseUI(UITYPE.UI_BoxRewardPreview);

        // One row stands for the whole table; an empty table gives no picture and no failure.
        foreach (var reward in GameTables.Current.PVEStarRewards.Take(1))
        {
            Windows.OpenUIWindow(UITYPE.UI_RewardPreview);
            Script<UI_RewardPreview>().SetData(reward.rewards, null, reward.ID);
            Picture("star-reward", UITYPE.UI_RewardPreview);
            Windows.CloseUI(UITYPE.UI_RewardPreview);
        }
    }

    /// <summary>The parts that later screens are made of.</summary>
    void ShowCells()
    {
        // These cells have no window of their own, so they are laid out on a sheet below the UI
        // root. Its canvas order is meant to lift it above the city, and its plain colour gives
        // the cells an even background.
        var sheet = new Node("Cells", Windows.UIController!);
        sheet.AddRect().Stretch();
        sheet.Add(new Canvas { Order = 3000 });
        sheet.Add(new Image { Color = new(0xf0, 0xdc, 0xb8) });
        var x = -580f;
        // Up to four cards stand side by side, at -580, -440, -300 and -160.
        foreach (var hero in DataManager.Instance.heroTeamData.havaHeroList.Values.Take(4))
        {
            var card = GameCommon.AddCommonHeroHeadItem(sheet);
            card.SetData(hero);
            card.heroNameText.Node.Active = true;
            card.SetHeroRarityIcon();
            card.Node.Position = new(x, 240, 0);
            x += 140;
        }

        x = -580;
        // The second number is the amount needed and the third the stars, with -1 where a cell
        // shows none. Keepsake needs 40 where 14 were given and 110123 needs 5 where one was
        // given, so RefreshNeedColor has shortages to show.
        foreach (var (item, need, star) in new[] { (Potion, -1, -1), (Sword, -1, 1), (Keepsake, 40, -1), (Shard, -1, -1), (110123, 5, -1), (10107, -1, -1) })
        {
            var cell = GameCommon.AddCommonItem(sheet);
            cell.SetData(new ItemBase(item) { size = GameCommon.GetItemNum(item) }, need, star, 500);
            cell.RefreshNeedColor();
            cell.itemNameText.Node.Active = true;
            cell.Node.Position = new(x, 70, 0);
            x += 120;
        }

        x = -450;
        foreach (var skill in GameTables.Current.SkillBase.Skip(1).Take(2))
        {
            var row = Windows.Build("Game/UI/Tools/SkillGroupItem", sheet);
            row.Get<UI_SkillGroupItem>()!.SetData(skill.Id);
            row.Position = new(x, -90, 0);
            x += 430;
        }

        var menu = Windows.Build("Game/UI/Tools/DropDownGroup", sheet).Get<UIDropDownGroup>()!;
        // The second group is left empty on purpose of display, beside a first one with two
        // entries; the data must be set before an entry can be selected.
        menu.SetData([("TryoutHeroType_Aggro", [new("Common_Monday", "1"), new("Common_Tuesday", "2")]), ("TryoutHeroType_Support", [])]);
        menu.SelectDropDownButton(0);
        menu.SelectDropDownItem(0, 1);
        menu.Node.Position = new(420, 200, 0);
        x = -500;
        foreach (var map in GameTables.Current.PVEMap)
        {
            var barrier = Windows.Build("Game/UI/Tools/ActiveBarrier", sheet);
            barrier.Get<UI_ActiveBarrier>()!.SetData(map.ID);
            barrier.Position = new(x, -220, 0);
            x += 220;
        }

        // The sheet is not a registered window that Picture could look up by type, so it is passed
        // to Review directly.
        Picture("cells");
        Review("cells", sheet);
        // Removed at once, so that the next language starts without the old cells.
        sheet.DestroyNow();
    }

    /// <summary>The city behind the panels, with only its middle sharp.</summary>
    void ShowBlur()
    {
        // Taken once, after both languages, since the effect does not depend on them. The
        // component is switched off again after the picture.
        var blur = CityCamera.Instance.mainCamera!.Node.Add(new CenterBlur());
        File.WriteAllBytes(Path.Combine(pictures, "blur.png"), game.TakePicture((int)Screen.Width, (int)Screen.Height));
        blur.Enabled = false;
    }

    /// <summary>
    /// Fails with the name of the missing panel instead of a null reference further on.
    /// </summary>
    static T Script<T>() where T : UIBase => Windows.GetUIScript<T>() ?? throw new InvalidOperationException($"{typeof(T).Name} is not open");

    /// <summary>Lets the panels arrive, looks at them and takes the pictures.</summary>
    void Picture(string name, params ReadOnlySpan<UITYPE> panels)
    {
        // Time for opening movements to end, as boxes measured on the way would give false faults.
        game.Pass(0.6f);
        game.Settle(); // or the game would take the server for lost
        // Each panel named has to be open, because its node is taken from the window data without
        // a check.
        foreach (var panel in panels)
            Review(name, Windows.GetUIData(panel)!.uiObejct!);
        // The review runs once, whereas the picture is drawn twice: at the game's own size and at
        // 1920 by 1080.
        File.WriteAllBytes(Path.Combine(pictures, $"{name}.{language}.png"), game.TakePicture((int)Screen.Width, (int)Screen.Height));
        File.WriteAllBytes(Path.Combine(pictures, $"{name}.{language}.large.png"), game.TakePicture(1920, 1080));
    }

    /// <summary>
    /// AddRange reads the lazy sequence to its end here, while the panel is still open.
    /// </summary>
    void Review(string name, Node panel) => faults.AddRange(PanelReview.Faults(panel).Select(fault => $"{name}.{language}: {fault}"));
}
