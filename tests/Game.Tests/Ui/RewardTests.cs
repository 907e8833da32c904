using Client.Api;
using Client.Modules;
using Client.Ui.Hero;
using Client.Ui.Shop.Draw;
using Microsoft.Xna.Framework;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Ui;

/// <summary>Panels that show what there is to win, and where.</summary>
public sealed class RewardTests : IDisposable
{
    const int Gold = (int)ResourceType.Money, Potion = 100001, Ticket = (int)ResourceType.BlueShadowCard;
    const int ArenaNews = 5;

    readonly GameTables before = GameTables.Current;
    readonly PanelScreen screen = new();

    public RewardTests()
    {
        GameTables.Publish(TestContent.Tables);
        DataManager.Instance.CleraAllData();
        AClientApis.SetOffLineAvatarDate();
    }

    public void Dispose()
    {
        AClientApis.myAvatar = null;
        GameTables.Publish(before);
        screen.Dispose();
    }

    T Script<T>() where T : UIBase => screen.Windows.GetUIScript<T>()!;

    void Tap(Vector2? at = null)
    {
        screen.Stage.Pointer.Move(at ?? new Vector2(Screen.Width, Screen.Height) / 2);
        screen.Stage.Pointer.Press();
        screen.Step();
        screen.Stage.Pointer.Release();
        screen.Step();
    }

    /// <summary>Two rows hold fourteen pieces. Money always comes as one heap, and so does the rest when there is more of it.</summary>
    [Theory]
    [InlineData(10)]
    [InlineData(11)]
    public void A_chest_shows_all_that_it_holds_and_closes_after_the_last(int tickets)
    {
        screen.Windows.OpenUIWindow(UITYPE.UI_BoxRewardPreview);
        var chest = Script<UI_BoxRewardPreview>();
        chest.SetData([new Int2(Gold, 3000), new Int2(Potion, 3)], [new Int2(Ticket, tickets)]);
        screen.Step(2);
        Tap();
        Tap();
        screen.Step(400);

        var shown = chest.Node.AllBelow<ItemCommon>(inactiveToo: false).Select(static cell => (cell.tableId, cell.itemNumBk.Active ? cell.itemNumText.Text : ""));
        Assert.Equal(tickets == 10 ? [(Gold, "3,000"), .. Enumerable.Repeat((Potion, ""), 3), .. Enumerable.Repeat((Ticket, ""), 10)] : [(Gold, "3,000"), (Potion, "3"), (Ticket, "11")], shown);
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_BoxRewardPreview));
        Tap();
        Assert.False(screen.Windows.IsOpen(UITYPE.UI_BoxRewardPreview));
    }

    [Fact]
    public void A_chest_of_the_map_promises_keepsakes_of_a_hero_who_is_here_already()
    {
        const int hero = 10101;
        DataManager.Instance.heroTeamData.AddHero(hero);
        var row = GameTables.Current.HeroBase.GetElement(hero)!;
        screen.Windows.OpenUIWindow(UITYPE.UI_RewardPreview);
        Script<UI_RewardPreview>().SetData([new Int2(hero, 1)], null, 1);
        var cell = Assert.Single(Script<UI_RewardPreview>().Node.AllBelow<ItemCommon>(inactiveToo: false));
        Assert.Equal((row.HeroFragmentId, GameCommon.Count(row.HeroFragmentCount)), (cell.tableId, cell.itemNumText.Text));
    }

    [Fact]
    public void A_counter_goes_once_the_player_turns_to_something_else()
    {
        var steps = new List<int>();
        GameCommon.PushSelectItem(9, 9, 0, 1, Vector3.Zero, steps.Add);
        screen.Step(30);
        Tap(Script<UI_CommonSelectItem>().addOneButton.Node.Middle(screen.Stage.Screen));
        Assert.Equal([1], steps);
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_CommonSelectItem));
        Tap(Vector2.One);
        Assert.False(screen.Windows.IsOpen(UITYPE.UI_CommonSelectItem));
    }

    [Fact]
    public void A_tapped_reward_explains_itself_but_ends_a_celebration()
    {
        void TapReward(UIBase panel) => Tap(panel.Node.AllBelow<ItemCommon>(inactiveToo: false).First().Node.Middle(screen.Stage.Screen));

        screen.Windows.OpenUIWindow(UITYPE.UI_RewardPreview);
        var preview = Script<UI_RewardPreview>();
        preview.SetData([new Int2(Potion, 3)], null, 1);
        screen.Step(30);
        TapReward(preview);
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_CommonTips));

        screen.Windows.OpenUIWindow(UITYPE.UI_GetAward);
        var celebration = Script<UI_GetAwardProcessors>();
        celebration.ShowPanel([new() { contentID = Potion, num = 3 }]);
        screen.Step(60);
        TapReward(celebration);
        Assert.Equal((false, false), (screen.Windows.IsOpen(UITYPE.UI_GetAward), screen.Windows.IsOpen(UITYPE.UI_CommonTips)));
    }

    /// <summary>The tower leads to the daily tasks, whose rewards bring levels, and waits behind them.</summary>
    [Fact]
    public void A_new_level_in_front_of_the_tower_can_be_closed()
    {
        AClientApis.myAvatar!.Level = 2;
        screen.Windows.OpenUIWindow(UITYPE.UI_LuckyDraw);
        screen.Step(2);
        screen.Windows.Open<UI_HeroUpgradeProcessors>(static panel => panel.ShowPlayerLevelUpPanel());
        screen.Step(300);
        screen.Windows.GoBack();
        Assert.False(screen.Windows.IsOpen(UITYPE.UI_HeroUpgrade));
    }

    [Fact]
    public void A_new_level_is_celebrated_when_the_loading_screen_has_gone()
    {
        AClientApis.myAvatar!.Level = 2;
        screen.Windows.OpenUIWindow(UITYPE.UI_Loading);
        GameCommon.ShowPlayerLevelUp();
        screen.Step(60);
        Assert.False(Script<UI_HeroUpgradeProcessors>().levelUp.Active);
        screen.Windows.CloseUI(UITYPE.UI_Loading);
        Assert.True(Script<UI_HeroUpgradeProcessors>().levelUp.Active);
    }

    [Fact]
    public void A_new_level_tells_patrons_how_much_oil_their_lamp_has_held_so_far()
    {
        var avatar = AClientApis.myAvatar!;
        (avatar.Level, avatar.VipLevel) = (1, 2);
        var before = avatar.MaxEnergy;
        avatar.Level = 2;
        screen.Windows.Open<UI_HeroUpgradeProcessors>(static panel => panel.ShowPlayerLevelUpPanel());
        screen.Step(300);
        Assert.Equal((GameCommon.Count(before), GameCommon.Count(avatar.MaxEnergy)), (Script<UI_HeroUpgradeProcessors>().pwoer1.Text, Script<UI_HeroUpgradeProcessors>().pwoer2.Text));
    }

    /// <summary>Each new level brings more oil than the lamp has room for.</summary>
    [Fact]
    public void Nobody_waits_for_oil_while_the_lamp_is_full()
    {
        LanguageManager.ChangeLanguage(LanguageManager.English);
        var avatar = AClientApis.myAvatar!;
        avatar.Level = 2;
        avatar.Energy = avatar.MaxEnergy;
        Assert.EndsWith($" {avatar.MaxEnergy}.", GameCommon.StaminaTip(), StringComparison.Ordinal);
        avatar.Energy--;
        Assert.Contains("00:05:4", GameCommon.StaminaTip(), StringComparison.Ordinal);
    }

    [Fact]
    public void A_panel_that_was_shown_again_meanwhile_comes_back_with_what_it_was_told_first()
    {
        List<string> told = [];
        screen.Windows.Open<UI_BoxRewardPreview>(_ => told.Add("first"));
        Script<UI_BoxRewardPreview>().Push();
        screen.Windows.Open<UI_BoxRewardPreview>(_ => told.Add("second"));
        screen.Windows.CloseUI(UITYPE.UI_BoxRewardPreview);

        Assert.Equal(["first", "second", "first"], told);
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_BoxRewardPreview));
    }

    [Fact]
    public void Whoever_joins_while_the_tower_is_open_steps_out_there_one_after_the_other()
    {
        int[] heroes = [10101, 10102];
        screen.Windows.OpenUIWindow(UITYPE.UI_LuckyDraw);
        screen.Step(2);
        var (tower, names) = (Script<UI_LuckyDrawProcessors>(), new List<string>());
        foreach (var hero in heroes)
            GameCommon.ShowNewHero(hero);
        for (var frames = 0; frames < 2000; frames++)
        {
            screen.Step();
            if (screen.Windows.IsOpen(UITYPE.UI_Story))
                screen.Windows.CloseUI(UITYPE.UI_Story);
            else if (tower.heroInfoPanel.Active)
                names.Add(tower.heroNameText.Text);
            if (tower.showModelPanel.Active)
                tower.stageButton.Click();
        }

        Assert.Equal(heroes.Select(static hero => LanguageManager.GetValue(GameTables.Current.HeroBase.GetElement(hero)!.NameKey)), names.Distinct());
        Assert.True(tower.luckydrawPanel.ActiveInTree);
    }

    [Fact]
    public void What_is_reached_together_is_celebrated_one_after_the_other()
    {
        AClientApis.myAvatar!.Level = 2;
        DataManager.Instance.heroTeamData.AddHero(10101);
        GameCommon.OpenHeroUpgradePanel(UpgradeOccasion.Star, 10101);
        screen.Step(2);
        GameCommon.ShowPlayerLevelUp();
        var panel = Script<UI_HeroUpgradeProcessors>();
        List<bool> stars = [];
        for (var left = 0; left < 2; left++)
        {
            screen.Step(300);
            stars.Add(panel.starUp.ActiveInTree && !panel.levelUp.ActiveInTree);
            screen.Windows.GoBack();
        }

        Assert.Equal([true, false], stars);
        Assert.False(screen.Windows.IsOpen(UITYPE.UI_HeroUpgrade));
    }

    [Theory]
    [InlineData(9, false)]
    [InlineData(10, true)]
    public void News_lead_only_where_the_player_may_go(int level, bool leads)
    {
        screen.Record(UITYPE.UI_PvpMain);
        AClientApis.myAvatar!.Level = level;
        GameCommon.CommonOpenApplicationInNews(ArenaNews);
        screen.Step(2);
        Script<UI_ApplicationInNews>().gobutton.Clicked!();
        Assert.Equal((leads, !leads), (screen.Windows.IsOpen(UITYPE.UI_PvpMain), screen.Windows.IsOpen(UITYPE.UI_ApplicationInNews)));
    }
}
