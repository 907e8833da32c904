using Client.Api;
using Client.Modules;
using Client.Ui.Hero;
using Client.Ui.Shop.Draw;
using Game.Tests.App;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class NewPlayerGuideTests : IDisposable
{
    /// <summary>The first step behind the greeting.</summary>
    const int FirstFight = 1100;

    const int Tale = 100001, ThirdStage = 100102;

    readonly string device = Directory.CreateTempSubdirectory("device").FullName;
    TestGame game;

    public NewPlayerGuideTests() => game = new TestGame(device).Start();

    public void Dispose()
    {
        game.Dispose();
        Directory.Delete(device, recursive: true);
    }

    static NewPlayerGuideManager Guide => NewPlayerGuideManager.Instance;

    static UI_NewPlayerGuide Overlay => TestGame.Windows.GetUIScript<UI_NewPlayerGuide>()!;

    void EnterCity(int status, int level = 1, params IEnumerable<int> won)
    {
        TestGame.LogIn("7");
        AClientApis.myAvatar!.Level = level;
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.NewCommerStatus, status, false);
        AClientApis.myAvatar!.OnLevelUpdate(won.Select(static stage => new PktLevelInfo { levelID = stage, levelStar = 3 }), GCLevelInfoUpdate.EOp.Update);
        GameMain.Instance.EnterScene();
        game.Until(() => !SceneManager.Instance.isChangeScene);
        game.Step(45);
    }

    void Tap() => Tap(new(660, 400));

    void Tap(Vector2 place)
    {
        var pointer = game.Stage.Pointer;
        pointer.Move(place);
        pointer.Press();
        game.Step(2);
        pointer.Release();
        game.Step(2);
    }

    [Theory]
    [InlineData(0, "Seven_Title", "Seven_Title")]
    // Somebody who has not joined yet.
    [InlineData(10101, "Seven_Title", "Hero_10106_Name")]
    public void Somebody_who_is_no_hero_may_speak(int hero, string name, string shown)
    {
        EnterCity(status: 0);
        Overlay.OpenGuide(new() { GuideDesc = "Guide_1000", HeroId = hero, NameKey = name });
        Assert.Equal(LanguageManager.GetValue(shown), Overlay.contentR.nameText.Text);
    }

    [Fact]
    public void Newcomers_are_greeted_once()
    {
        EnterCity(status: 0);
        Assert.True(Guide.isGuideOpen);
        var lines = new List<string>();
        while (Guide.GetCurrentID < FirstFight && lines.Count < 20)
        {
            var speaker = Overlay.contentL.Node.Active ? Overlay.contentL : Overlay.contentR;
            var line = speaker.contentText.Text;
            lines.Add(line);

            // The first tap shows the whole line, and one right behind it is too soon.
            Assert.True(speaker.iseffecting);
            Tap();
            Tap();
            Assert.Equal((line, false), (speaker.contentText.Text, speaker.iseffecting));
            game.Step(45);
            Tap();
        }

        Assert.Equal(4, lines.Distinct().Count());
        Assert.Equal(lines.Count, lines.Distinct().Count());
        Assert.Equal(1003, PlayerPrefsManager.GetInt("7NewPlayerGuide", 0));
    }

    [Fact]
    public void Whoever_knows_the_city_is_left_alone()
    {
        EnterCity(status: 100_000);
        Assert.False(Guide.isGuideOpen);
        Assert.False(Overlay.IsPlayerGuideing());
    }

    [Fact]
    public void Whoever_plays_next_is_not_led_through_the_lesson_of_somebody_else()
    {
        EnterCity(status: 1105, won: [ThirdStage]);

        // The next line waits for the way back to the city, and the session ends before that.
        TestGame.Windows.OpenUIWindow(UITYPE.UI_BackPack);
        Guide.SetGuideInfo();
        Assert.Equal(1201, Guide.GetCurrentID);
        GameMain.Instance.LoginOut();
        game.Until(() => GameMain.Instance.moduleList is not null && !SceneManager.Instance.isChangeScene);

        EnterCity(status: 100_000);
        Assert.False(Overlay.IsPlayerGuideing());
    }

    [Fact]
    public void Who_has_finished_it_before_still_hears_what_a_new_level_opens()
    {
        EnterCity(status: 100_000);
        Guide.SetLevelGuideInfo(2);
        game.Step(30);
        Assert.True(Overlay.IsPlayerGuideing());
    }

    [Fact]
    public void Who_has_found_what_a_new_level_opens_is_not_invited_there()
    {
        EnterCity(status: 100_000, level: 3);
        TestGame.Windows.OpenUIWindow(UITYPE.UI_Friend);
        Guide.SetLevelGuideInfo(3);
        game.Step(10);
        TestGame.Windows.CloseUI(UITYPE.UI_Friend);
        game.Step(45);
        Assert.False(Overlay.IsPlayerGuideing());
    }

    /// <summary>Whether the game ended behind the new level, in the middle of what is said about it, or before it heard of it.</summary>
    [Theory]
    [InlineData(true, false)]
    [InlineData(true, true)]
    [InlineData(false, false)]
    public void What_a_new_level_opens_is_heard_once_however_the_game_ends(bool isKnown, bool isBegun)
    {
        EnterCity(status: 100_000);
        if (isKnown)
        {
            AClientApis.myAvatar!.Level = 2;
            Guide.SetLevelGuideInfo(2);
        }

        if (isBegun)
            game.Step(30);
        Restart();
        Assert.True(Overlay.IsPlayerGuideing());
        Tap();
        game.Step(45);
        Tap();
        game.Step(45);
        Assert.False(Overlay.IsPlayerGuideing());
        Restart();
        Assert.False(Overlay.IsPlayerGuideing());

        void Restart()
        {
            game.Dispose();
            game = new TestGame(device).Start();
            EnterCity(status: 100_000, level: 2);
        }
    }

    /// <summary>The game ended with the first summons: before the hero stepped out, or afterwards.</summary>
    [Theory]
    [InlineData(1105, true)]
    [InlineData(1206, false)]
    public void Whoever_came_while_the_game_was_closed_is_still_introduced(int status, bool isStranger)
    {
        DataManager.Instance.heroTeamData.AddHero(DrawKind.FirstGuest);
        EnterCity(status, won: [ThirdStage]);
        Assert.Equal(isStranger, TestGame.Windows.GetUIScript<UI_LuckyDrawProcessors>() is { showType: UI_LuckyDrawProcessors.LuckDrawShowType.ShowNewHero });
    }

    [Fact]
    public void Whoever_has_won_a_fight_is_only_shown_the_gate()
    {
        EnterCity(status: 1003, won: [100100]);
        Assert.Equal((true, false, false), (Overlay.mPointTween.Active, Overlay.mask.Node.Active, Overlay.contentL.Node.Active));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_wears_gear_needs_no_lesson_in_it(bool isWorn)
    {
        var piece = GameCommon.GetHeroClassItems(InitValueDefs.FirstHero, 1)[0];
        DataManager.Instance.bagData.normalItemList[piece] = new(piece) { size = 1 };
        DataManager.Instance.heroTeamData.AddHero(new HeroInfoData(InitValueDefs.FirstHero, level: 10, classLevel: 1, star: 1, equipment: [isWorn ? piece : 0]));
        EnterCity(status: 1503);
        Assert.Equal(!isWorn, Guide.isGuideOpen);
    }

    [Fact]
    public void An_answer_to_a_question_leads_past_no_line()
    {
        EnterCity(status: 0);
        Tap();
        game.Step(45);
        var line = Guide.GetCurrentID;
        GameCommon.OpenSecondUI("Reconnect?", "", [new("CommonConfirm")], onTop: true);
        game.Step(45);
        Tap(TestGame.Windows.GetUIScript<UI_SecondConfirm>()!.grid.Node.Middle(game.Stage.Screen));
        Assert.Equal((false, line), (TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm), Guide.GetCurrentID));
    }

    [Fact]
    public void The_greeting_can_be_skipped()
    {
        EnterCity(status: 0);
        Tap(Overlay.skipButtonL.Node.Middle(game.Stage.Screen));
        Assert.InRange(Guide.GetCurrentID, FirstFight, FirstFight + 1);
    }

    [Fact]
    public void A_step_that_points_somewhere_can_be_skipped_after_a_while()
    {
        EnterCity(status: 0);
        Tap();
        game.Step(45);
        Tap();
        Assert.True(Overlay.mPointTween.Active);
        Assert.False(Overlay.skipButton.Node.Active);
        game.Step(11 * 30);
        Tap(Overlay.skipButton.Node.Middle(game.Stage.Screen));
        Assert.InRange(Guide.GetCurrentID, FirstFight, FirstFight + 1);
    }

    [Fact]
    public void Whoever_skips_a_lesson_hears_the_next_one_when_its_time_has_come()
    {
        EnterCity(status: 1003);
        game.Step(11 * 30);
        Tap(Overlay.skipButton.Node.Middle(game.Stage.Screen));
        game.Step(45);
        Assert.False(Overlay.IsPlayerGuideing());
        AClientApis.myAvatar!.OnLevelUpdate([new() { levelID = ThirdStage, levelStar = 1 }], GCLevelInfoUpdate.EOp.Update);
        Guide.Tell(PlayerGuideType.ExitPveBattle);
        game.Step(45);
        Assert.True(Overlay.IsPlayerGuideing());
    }

    /// <summary>Advice after a lost fight leads there, and what is said over it is read there.</summary>
    [Fact]
    public void A_lesson_whose_time_came_in_the_tower_begins_when_that_is_left()
    {
        EnterCity(status: 1003);
        game.Step(11 * 30);
        Tap(Overlay.skipButton.Node.Middle(game.Stage.Screen));
        TestGame.Windows.OpenUIWindow(UITYPE.UI_LuckyDraw);
        AClientApis.myAvatar!.OnLevelUpdate([new() { levelID = ThirdStage, levelStar = 1 }], GCLevelInfoUpdate.EOp.Update);
        game.Step(45);
        Assert.False(Overlay.IsPlayerGuideing());
        TestGame.Windows.CloseUI(UITYPE.UI_LuckyDraw);
        game.Step(45);
        Assert.True(Overlay.IsPlayerGuideing());
    }

    [Fact]
    public void The_back_key_leads_past_no_lesson()
    {
        EnterCity(status: 1003);
        for (var i = 0; i < 5; i++)
        {
            TestGame.Windows.GoBack();
            game.Step(10);
        }

        Assert.InRange(Guide.GetCurrentID, FirstFight, FirstFight + 1);
        Assert.True(Overlay.skipButton.Node.Active);
    }

    [Fact]
    public void A_tap_where_the_finger_points_leads_there_though_somebody_speaks()
    {
        EnterCity(status: 100_000, level: 8);
        Guide.SetLevelGuideInfo(8);
        game.Step(45);
        Assert.True(Overlay.contentL.iseffecting);
        Tap(DataManager.Instance.buildData.GetBuildingScript((int)BuildingType.Pagoda)!.buildImage.Node.Middle(game.Stage.Screen));
        game.Step(30);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_PveFarmMain));
        Assert.False(Guide.isGuideOpen);
    }

    [Fact]
    public void A_filter_hides_nobody_whom_a_lesson_is_about()
    {
        DataManager.Instance.heroTeamData.AddHero(new HeroInfoData(InitValueDefs.FirstHero, level: 1, classLevel: 1, star: 1, equipment: []));
        DataManager.Instance.bagData.normalItemList[Tale] = new(Tale) { size = 1 };
        EnterCity(status: 1403);
        TestGame.Windows.OpenUIWindow(UITYPE.UI_HeroTeam);
        var heroes = TestGame.Windows.GetUIScript<UI_HeroTeamProcessors>()!;
        game.Step(30);
        heroes.DisplaySort(Enum.GetValues<HeroDisplaySort>().First(static filter => !filter.Matches(GameTables.Current.HeroBase.GetElement(InitValueDefs.FirstHero)!, 1)));
        game.Step(30);
        Assert.False(Overlay.mPointTween.Active);
        TestGame.Windows.CloseUI(UITYPE.UI_HeroTeam);
        game.Step(30);
        TestGame.Windows.OpenUIWindow(UITYPE.UI_HeroTeam);
        game.Step(30);
        Assert.True(Overlay.mPointTween.Active);
    }

    /// <summary>There a tap takes a hero out.</summary>
    [Fact]
    public void A_lesson_about_a_hero_points_at_nobody_in_the_team()
    {
        DataManager.Instance.heroTeamData.AddHero(new HeroInfoData(InitValueDefs.FirstHero, level: 1, classLevel: 1, star: 1, equipment: []));
        DataManager.Instance.bagData.normalItemList[Tale] = new(Tale) { size = 1 };
        EnterCity(status: 1403);
        Assert.True(Overlay.mPointTween.Active);
        TestGame.Windows.OpenUIWindow(UITYPE.UI_ForMation);
        game.Step(60);
        Assert.False(Overlay.IsPlayerGuideing());
    }

    [Fact]
    public void A_window_over_a_step_is_not_blocked_by_it()
    {
        EnterCity(status: 1003);
        Assert.True(Overlay.mask.Node.Active);
        TestGame.Windows.OpenUIWindow(UITYPE.UI_BackPack);
        game.Step(30);
        Assert.False(Overlay.IsPlayerGuideing());
        TestGame.Windows.GetUIScript<UI_BackPackProcessor>()!.GoBack();
        game.Step(30);
        Assert.True(Overlay.mask.Node.Active);
    }
}
