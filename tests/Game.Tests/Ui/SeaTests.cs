using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Hero;
using Client.Ui.Pve;
using Client.Ui.Pve.Map;
using Game.Tests.App;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class SeaTests
{
    const int Boss = 100107;

    [Fact]
    public void The_list_of_stages_hides_no_stage_and_bares_no_edge_of_the_sea()
    {
        const float ListWidth = 482, HalfAScreen = 667;
        using var game = new TestGame().Start();
        game.EnterCity();
        UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.PveStage, -1, -1, StageType.Explore));
        game.Until(static () => Map.curStageMapType == StageMapType.PveStage && !Map.dragMap.animationMove);

        var (drag, picture) = (Map.dragMap, Map.dragMap.Target);
        drag.Cover = ListWidth;
        foreach (var lantern in Map.world.stageLanterns.Where(static lantern => lantern.Node.ActiveInTree))
        {
            drag.Move(lantern.Node, isclampX: true, offset: 0.35f);
            game.Until(() => !drag.animationMove);
            Assert.InRange(lantern.Node.WorldPosition.X, -HalfAScreen, HalfAScreen - ListWidth);
            Assert.True(picture.Position.X + picture.Rect!.Size.X / 2 >= HalfAScreen - 1, $"{lantern.Row?.ID} bares the edge");
        }
    }

    [Fact]
    public void A_chapter_that_opens_with_a_level_calls_the_player_to_its_sea()
    {
        const int Won = 102107, Next = 103102;
        using var game = new TestGame().Start();
        game.EnterCity();
        var avatar = AClientApis.myAvatar!;
        var past = GameTables.Current.PVEStage.Where(static stage => stage.StageType == (int)StageType.Explore && stage.ID <= Won);
        avatar.OnLevelUpdate([.. past.Select(static stage => new PktLevelInfo { levelID = stage.ID, levelStar = 3 })], GCLevelInfoUpdate.EOp.Update);
        avatar.SetParamValue(ParamNameDefs.Level, 15, false);
        UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.PveStage, -1, -1, StageType.Explore));
        game.Until(static () => Map.curStageMapType == StageMapType.PveStage && !Map.dragMap.animationMove);
        Assert.True(Map.world.PlaceOf(Won)!.ActiveInTree);

        avatar.SetParamValue(ParamNameDefs.Level, 16, false);
        Map.Refresh();
        Assert.True(Map.world.PlaceOf(Next)!.ActiveInTree);
    }

    [Fact]
    public void Whoever_comes_for_an_item_and_turns_to_another_fight_goes_on_from_the_map()
    {
        const int Stage = 100100;
        using var game = new TestGame().Start();
        game.EnterCity();
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.Energy, 100, false);
        AClientApis.myAvatar.OnLevelUpdate([new() { levelID = Stage, levelStar = 3 }], GCLevelInfoUpdate.EOp.Update);
        UIManager.Instance.Open<UI_PveMainMap>(static map =>
        {
            map.returnItemInfo = new() { returnPath = ReturntTargetType.BackPack };
            map.SetMapStageType(StageMapType.PveStage, 100, Stage);
        });
        game.Until(static () => Map.stages.closeStageButton!.Node.ActiveInTree);
        Map.stages.closeStageButton!.Click();
        Map.goalButton.Click();
        Map.stages.enterBattleButton.Click();
        Assert.True(UIManager.Instance.IsOpen(UITYPE.UI_ForMation));
        Assert.Null(DataManager.Instance.formationData.battleReturnInfo);
    }

    [Fact]
    public void A_full_chest_calls_from_another_sea_down_to_its_round_until_it_is_emptied()
    {
        const int First = 100, Won = 102107;
        using var game = new TestGame().Start();
        game.EnterCity();
        var (tables, avatar) = (GameTables.Current, AClientApis.myAvatar!);
        var stages = tables.PVEStage.Where(static stage => stage.StageType == (int)StageType.Explore && stage.ID <= Won).Select(static stage => stage.ID)
            .Concat(tables.RunsOf(StageMapType.PveStage, First, StageType.Recruit).Take(3).Select(static run => run.Closing));
        avatar.SetParamValue(ParamNameDefs.Level, 16, false);
        avatar.OnLevelUpdate([.. stages.Select(static stage => new PktLevelInfo { levelID = stage, levelStar = 3 })], GCLevelInfoUpdate.EOp.Update);
        Empty(StageType.Explore);
        UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.PveStage, -1, -1, StageType.Explore));
        game.Until(static () => Map.curStageMapType == StageMapType.PveStage && !Map.dragMap.animationMove);
        Assert.True(Map.seaBackDot.Node.ActiveInTree);
        Assert.Equal([true, false, false, false, false], Map.chestDots.Select(static dot => dot.Node.Active));

        Map.stages.EnterPveStage(First, StageMapType.PveStage, StageType.Explore);
        Assert.Equal([false, true, false], Map.stages.chestDots.Select(static dot => dot.Node.Active));
        Empty(StageType.Recruit);
        UEventListener.Instance.DispatchEvent(UEvents.PVEStarRewardInfoUpdateEvent);
        game.Until(static () => !Map.chestDots.Concat(Map.stages.chestDots).Any(static dot => dot.Node.Active));

        void Empty(StageType round) => avatar.OnPVEStarRewardUpdate(
            [.. tables.PVEStarRewards.Where(chest => chest.StageType == (int)round).Select(static chest => new PktPVEStarRewardInfo { id = chest.ID, receivedRewards = 1 })], GCPVEStarRewardInfoUpdate.EOp.Update);
    }

    /// <summary>Whether the player comes back from the last fight or has tried the next chapter at once.</summary>
    [Theory]
    [InlineData(100107)]
    [InlineData(101100)]
    public void The_end_of_a_chapter_is_celebrated_and_leads_to_the_next_one_while_that_is_closed(int last)
    {
        const int Next = 101100;
        using var game = new TestGame().Start();
        EndFirstChapter(game, last);
        game.Until(static () => Map.chapterEnd.Node.Active);
        Assert.Equal("23/24", Map.chapterEnd.chapterStars.Text);
        game.Until(static () => !Map.world.IsCelebrating && !Map.dragMap.animationMove);
        Assert.InRange(Map.world.PlaceOf(Next)!.WorldPosition.X, -100, 100);
        Assert.Equal(Next, Map.world.mStageMapList.Single(static call => call.Node.ActiveInTree).stageData!.ID);
        Assert.True(Map.goalRow.Node.ActiveInTree);
        Assert.Contains("8", Map.goalText.Text, StringComparison.Ordinal);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_end_of_a_chapter_is_not_told_over_stages_that_the_player_has_opened_meanwhile()
    {
        using var game = new TestGame().Start();
        EndFirstChapter(game, Boss);
        game.Until(static () => Map.world.IsCelebrating);
        Map.world.StageTapped!(GameTables.Current.PVEStage.GetElement(Boss)!);
        game.Until(static () => Map.chapterEnd.Node.Active || !Map.world.IsCelebrating);
        Assert.False(Map.chapterEnd.Node.Active);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_end_of_a_chapter_waits_for_whoever_looks_after_their_heroes_or_a_tale_first(bool isTale)
    {
        using var game = new TestGame().Start();
        EndFirstChapter(game, Boss);
        game.Until(static () => Map.world.IsCelebrating);
        if (isTale)
        {
            Map.SetMapStageType(StageMapType.SecondaryLineOne);
            game.Until(static () => !Map.world.IsCelebrating);
            Map.SetMapStageType(StageMapType.PveStage);
        }
        else
        {
            Map.Push();
            UIManager.Instance.OpenUIWindow(UITYPE.UI_HeroTeam);
            game.Step(10);
            UIManager.Instance.Pop(UITYPE.UI_HeroTeam);
        }

        game.Until(static () => Map.chapterEnd.Node.Active);
    }

    /// <param name="last">The stage from which the player comes back.</param>
    static void EndFirstChapter(TestGame game, int last)
    {
        game.EnterCity();
        var avatar = AClientApis.myAvatar!;
        avatar.SetParamValue(ParamNameDefs.Level, 7, false);
        Win(GameTables.Current.PVEStage.Where(static stage => stage.StageType == (int)StageType.Explore && stage.ID < Boss).Select(static stage => stage.ID));
        Show(-1);
        game.Until(static () => Map.curStageMapType == StageMapType.PveStage);
        Assert.Contains("1-8", Map.goalText.Text, StringComparison.Ordinal);
        UIManager.Instance.CloseUI(UITYPE.UI_PveMainMap);
        game.Step(10);

        Win([Boss]);
        Show(last);

        void Win(IEnumerable<int> stages) =>
            avatar.OnLevelUpdate([.. stages.Select(static stage => new PktLevelInfo { levelID = stage, levelStar = stage == Boss ? 2 : 3 })], GCLevelInfoUpdate.EOp.Update);
        static void Show(int stage) =>
            UIManager.Instance.Open<UI_PveMainMap>(map => map.SetMapStageType(StageMapType.PveStage, stage / 1000, stage, StageType.Explore));
    }

    [Fact]
    public void After_the_story_the_way_leads_to_missing_stars_and_harder_rounds()
    {
        const int Hard = 200100;
        using var game = new TestGame().Start();
        game.EnterCity();
        var story = GameTables.Current.PVEStage.Where(static stage => stage.StageType == (int)StageType.Explore).Select(static stage => stage.ID).ToList();
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.Level, 55, false);
        Win(2);
        Assert.Equal(story[0], AdventureWorld.NextOf(StageMapType.PveStage)?.ID);
        Win(3);
        Assert.Equal(Hard, AdventureWorld.NextOf(StageMapType.PveStage)?.ID);

        UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.PveStage, -1, -1, StageType.Explore));
        game.Until(static () => Map.curStageMapType == StageMapType.PveStage);
        Assert.True(Map.goalRow.Node.ActiveInTree);
        Map.goalButton.Clicked!();
        game.Until(static () => !Map.dragMap.animationMove);
        Assert.Equal(Hard, Map.stages.currentSeleciton?.Stages.Closing);
        Assert.True(Map.world.PlaceOf(Hard)!.ActiveInTree);

        void Win(int stars) => AClientApis.myAvatar!.OnLevelUpdate([.. story.Select(stage => new PktLevelInfo { levelID = stage, levelStar = stars })], GCLevelInfoUpdate.EOp.Update);
    }

    [Fact]
    public void A_closed_round_names_the_chapter_that_comes_first()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        var past = GameTables.Current.PVEStage.Where(static stage => stage.StageType == (int)StageType.Explore && stage.ChapterI <= 101);
        AClientApis.myAvatar!.OnLevelUpdate([.. past.Select(static stage => new PktLevelInfo { levelID = stage.ID, levelStar = 3 })], GCLevelInfoUpdate.EOp.Update);
        UIManager.Instance.Open<UI_PveStage>(static panel => panel.EnterPveStage(101, -1, StageMapType.PveStage, StageType.Explore));
        game.Step(3);

        UIManager.Instance.GetUIScript<UI_PveStage>()!.stages.recruitButton.Clicked!();
        game.Until(static () => UIManager.Instance.GetUIScript<UI_FunctionTip>() is { contentText.Text.Length: > 0 });
        Assert.Contains("Lantern Street", UIManager.Instance.GetUIScript<UI_FunctionTip>()!.contentText.Text, StringComparison.Ordinal);
    }

    [Fact]
    public void Several_levels_at_once_are_celebrated_together()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        Rise(5);
        Assert.False(UIManager.Instance.IsOpen(UITYPE.UI_HeroUpgrade));
        Rise(6);
        Rise(8);
        var panel = UIManager.Instance.GetUIScript<UI_HeroUpgradeProcessors>()!;
        game.Until(() => panel.levelUp.AllBelow<LevelOpening>(inactiveToo: false).Count() == 2);
        Assert.Equal(("5", "8", "+60"), (panel.level1.Text, panel.level2.Text, panel.strengthPower1.Text));
        panel.CloseUI();
        Assert.Null(GameMain.Instance.LevelBefore);

        void Rise(int level)
        {
            AClientApis.myAvatar!.SetParamValue(ParamNameDefs.Level, level, false);
            UEventListener.Instance.DispatchEvent(UEvents.ResourcesUpdateEvent, new List<ParamUpdate> { new() { paramHash = ParamNameDefs.GetIndex(ParamNameDefs.Level) } });
            game.Step(3);
        }
    }

    [Fact]
    public void Whatever_a_level_opens_shows_the_way_there()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        GameCommon.ShowPlayerLevelUp();
        game.Step(3);
        UIManager.Instance.GetUIScript<UI_HeroUpgradeProcessors>()!.opening.Fill(GameTables.Current.ExpData.Where(static level => !string.IsNullOrEmpty(level.AtlasName)).ToList(), static (ticket, level) =>
        {
            ticket.Show(level, static () => { });
            Assert.True(ticket.visitButton.Node.Active, $"Level {level.id}");
        });
    }

    /// <summary>Star chests hold more experience than anything else, and a new level refreshes the map before it hears of the chests.</summary>
    [Fact]
    public void All_chests_that_were_emptied_show_what_was_in_them_also_with_a_new_level()
    {
        const int Chapter = 101;
        using var game = new TestGame().Start();
        game.EnterCity();
        var avatar = AClientApis.myAvatar!;
        var past = GameTables.Current.PVEStage.Where(static stage => stage.StageType == (int)StageType.Explore && stage.ChapterI <= Chapter);
        avatar.OnLevelUpdate([.. past.Select(static stage => new PktLevelInfo { levelID = stage.ID, levelStar = 3 })], GCLevelInfoUpdate.EOp.Update);
        UIManager.Instance.Open<UI_PveStage>(static panel => panel.EnterPveStage(Chapter, -1, StageMapType.PveStage, StageType.Explore));
        game.Step(3);

        var panel = UIManager.Instance.GetUIScript<UI_PveStage>()!;
        var chests = panel.stages.starRewardItems;
        avatar.OnPVEStarRewardUpdate([.. chests.Select(static chest => new PktPVEStarRewardInfo { id = chest.starRewardsData!.ID, receivedRewards = 1 })], GCPVEStarRewardInfoUpdate.EOp.Update);
        panel.Refresh();
        game.Step(3);
        var given = UIManager.Instance.GetUIScript<UI_GetAwardProcessors>()!.Node.AllBelow<ItemCommon>(inactiveToo: false).Select(static cell => cell.tableId);
        Assert.Equal(chests.SelectMany(static chest => chest.starRewardsData!.rewards).Select(static reward => reward.field1).Distinct(), given);
    }

    /// <summary>The city's entry stays behind the map's, and was built after it.</summary>
    [Fact]
    public void A_gift_for_staying_that_is_taken_on_the_map_shows_what_is_in_it()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        AClientApis.myAvatar!.OnlineGiftStartTime = 1;
        game.Until(static () => UIManager.Instance.GetUIScript<UI_CityMainProcessors>() is { isDisplay: false, isTween: false });
        Take(1, UIManager.Instance.GetUIScript<UI_CityMainProcessors>()!.onlineGifObject);
        UIManager.Instance.OpenUIWindow(UITYPE.UI_PveMainMap);
        game.Step(60);
        Take(2, Map.functions.onlineGifObject);

        void Take(int gift, OnlineGift entry)
        {
            entry.itemCommon.eventCall!(entry.itemCommon);
            AClientApis.myAvatar!.OnlineGiftID = gift;
            UEventListener.Instance.DispatchEvent(UEvents.OnlineGiftEvent, GCOnlineGiftResult.EResult.Success);
            game.Step(3);
            var given = UIManager.Instance.GetUIScript<UI_GetAwardProcessors>()!.Node.AllBelow<ItemCommon>(inactiveToo: false).Select(static cell => cell.tableId);
            Assert.Equal(GameTables.Current.OnlineGift.GetElement(gift)!.rewards.Select(static reward => reward.field1), given);
            UIManager.Instance.CloseUI(UITYPE.UI_GetAward);
        }
    }

    static UI_PveMainMap Map => UIManager.Instance.GetUIScript<UI_PveMainMap>()!;
}
