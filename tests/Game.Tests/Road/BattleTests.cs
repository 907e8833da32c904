using Client.Api;
using Client.Battle.Flow;
using Client.Battle.Modes;
using Client.Modules;
using Client.Ui.Formation;
using Client.Ui.Pve.Map;
using Shared.Battle;
using Shared.Model;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Road;

/// <summary>Battles as players fight them, against a real server. Pictures are left in out/road.</summary>
public sealed class BattleTests : WindowTest
{
    const int FirstStage = 100100, HardStage = 100107;
    static readonly int[] Strangers = [10106, 10003, 10026, 10139, 10104];

    GameWindow game = null!;

    static SceneAI_BattleAuto Battle => SceneManager.Instance.mSceneAI!;

    [Fact]
    public void A_stage_is_fought_won_and_left_by_mouse() => WindowThread.Run(() =>
    {
        using var window = game = OpenGame();
        EnterCity();
        var gold = AClientApis.myAvatar!.Gold;
        for (var attempts = 0; attempts < 5 && !UIManager.Instance.IsOpen(UITYPE.UI_PveMainMap); attempts++)
        {
            game.Click("adventureButton");
            game.Pass(1);
        }

        game.Until(() => game.Stage.Root.AllBelow<UI_MapStageItem>(inactiveToo: false).Any(), "nobody calls the player to a stage");
        game.Pass(2);
        if (!game.Shows("enterBattleButton"))
            game.Click(game.Stage.Root.AllBelow<UI_MapStageItem>(inactiveToo: false).First().Node);
        game.Click("enterBattleButton");
        game.Reach("team", "battleButton");
        game.Click("battleButton");
        game.Until(() => SceneManager.Instance is { isChangeScene: false, mSceneAI.Plan.StageId: FirstStage }, "the battle did not begin");
        game.Reach("walk-in", "heroHeadList");
        Fight();

        Assert.True(Battle.Outcome!.IsWon);
        Assert.Equal(Battle.Outcome.Stars, AClientApis.myAvatar.GetLevelInfo(FirstStage)!.levelStar);
        Assert.True(AClientApis.myAvatar.Gold > gold);
        game.Click("nextshutButton");
        game.Until(() => !SceneManager.Instance.isChangeScene && SceneManager.Instance.mSceneAI is { Plan.StageId: FirstStage + 1 }, "the next stage did not begin");
        Fight();
        game.Click("buttonClose");
        game.Until(() => SceneManager.Instance is { sceneType: SceneType.CityMain, isChangeScene: false }, "the city did not come back");
        game.Until(() => UIManager.Instance.IsOpen(UITYPE.UI_PveMainMap), "the map did not open again");
        game.Pass(1);
        game.Reach("after-battle", "closeButton");
        Assert.Empty(game.Errors);
    });

    /// <summary>What the field shows agrees with the simulator in every frame, and the last window opens.</summary>
    void Fight()
    {
        Battle.isSkipStory = true;
        game.Until(() => Battle.BattlePhash == BattlePhase.Battle, "the fight did not begin");
        Battle.Fight.IsAutomatic = true;
        Battle.Clock.Speed = 4;
        while (Battle.BattlePhash < BattlePhase.Finish)
        {
            game.Pass(0.03f);
            foreach (var (id, shown) in Battle.Field.Characters)
                if (Battle.Fight.UnitOf(id) is { } unit && Battle.BattlePhash == BattlePhase.Battle)
                    Assert.Equal(unit.mData.hp, shown.mCharaData.Hp, 0.5f);
        }

        game.Until(() => UIManager.Instance.IsOpen(UITYPE.UI_BattleVictory), "nobody said who has won");
        game.Reach("victory", "star");
        game.Until(() => UIManager.Instance.IsOpen(UITYPE.UI_BoxRewardPreview), "the chest did not come");
        while (UIManager.Instance.IsOpen(UITYPE.UI_BoxRewardPreview))
        {
            game.Click("box");
            game.Pass(1);
        }

        game.Reach("win", "buttonClose");
        game.Pass(2);
        game.Reach("win-whole", "buttonClose");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_defeat_the_player_hears_what_helps(bool hasLostBefore) => WindowThread.Run(() =>
    {
        using var window = game = OpenGame();
        EnterCity();
        AClientApis.myAvatar!.Level = 5; // which heroes who fell behind could reach
        var units = new BattleUnits(GameTables.Current);
        SceneManager.Instance.StartBattle(new FriendBattle("", 1) { Opponents = new([.. Strangers.Select((id, place) => units.Hero(id, place, 40, 5, 5))], [], false) });
        game.Until(() => SceneManager.Instance is { isChangeScene: false, mSceneAI.BattlePhash: BattlePhase.Battle }, "the battle did not begin");
        Battle.Clock.Speed = 4;
        if (hasLostBefore)
            DataManager.Instance.heroTeamData.LostStages.Add(Battle.Plan.StageId);
        game.Until(() => UIManager.Instance.IsOpen(UITYPE.UI_BattleVictory), "nobody said who has won");
        game.Reach("defeat", "battleDefeatedEffect");
        foreach (var (number, name) in new[] { (LanguageManager.Chinese, "zh"), (LanguageManager.English, "en") })
        {
            LanguageManager.ChangeLanguage(number);
            game.Reach($"fail-{name}", "heroGrowUpItem");
            game.Click("battleDataButton");
            game.Reach($"statistics-{name}", "closeButton");
            game.Click("closeButton");
        }

        game.Click("heroGrowUpItem");
        game.Until(() => SceneManager.Instance is { sceneType: SceneType.CityMain, isChangeScene: false }, "the city did not come back");
        game.Pass(1);
        game.Reach("advice", "closeButton");

        // Whoever has followed it wants to try again.
        game.Click("closeButton");
        game.Until(() => UIManager.Instance.IsOpen(UITYPE.UI_Friend), "the screen from which the battle began did not come back");
        Assert.Empty(game.Errors);
    });

    [Fact]
    public void After_a_defeat_the_first_advice_fills_a_free_place() => WindowThread.Run(() =>
    {
        using var window = game = OpenGame();
        EnterCity();
        Server.Type($"give {DrawKind.FirstGuest} 1");
        game.Until(() => DataManager.Instance.heroTeamData.havaHeroList.ContainsKey(DrawKind.FirstGuest), "nobody has joined");
        SceneManager.Instance.StartBattle(new StageBattle(HardStage, []));
        game.Until(() => SceneManager.Instance is { isChangeScene: false, mSceneAI.BattlePhash: > BattlePhase.Initialize }, "the battle did not begin");
        Battle.isSkipStory = true;
        Battle.SkipBattle();
        game.Click("heroGrowUpItem");
        game.Until(() => UIManager.Instance.IsOpen(UITYPE.UI_ForMation), "the team did not appear");
        Assert.InRange(UIManager.Instance.GetUIScript<UI_ForMationProcessors>()!.Team!.Place(DrawKind.FirstGuest), 0, FormationTeam.Places - 1);
        Assert.Empty(game.Errors);
    });

    void EnterCity()
    {
        game.Click("touristlogin");
        game.Click("skipButton");
        game.Until(() => UIManager.Instance.IsOpen(UITYPE.UI_CityMain) && !SceneManager.Instance.isChangeScene, "The city did not appear");
        while (NewPlayerGuideManager.Instance.isGuideOpen)
        {
            NewPlayerGuideManager.Instance.SkipGuide(isContinue: true);
            game.Pass(0.1f);
        }

        UIManager.Instance.CloseUI(UITYPE.UI_NewPlayerGuide);
    }
}
