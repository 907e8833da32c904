/*
 * Plays one stage from login to victory through the game's window and checks that the map then
 * marks it as won and offers the next one. GameWindow supplies the clicks and waits; only the
 * fight is steered directly, through the battle object of the current scene. The steps build on
 * each other: EnterCity has to remove the guide before the map can be opened, and Leave has to
 * bring the city scene back before the lanterns are read.
 */
using Client.Battle.Flow;
using Client.Ui.Pve;
using Client.Ui.Pve.Map;
using Xunit;

namespace Game.Tests.Road;

/// <summary>The round that carries the game, against a real server: city, map, stage, team, fight, and back to a map that shows it.</summary>
public sealed class MapTests : WindowTest
{
    const int First = 100100, Second = 100101;

    GameWindow game = null!;

    static UIManager Windows => UIManager.Instance;
    static UI_PveMainMap Map => Windows.GetUIScript<UI_PveMainMap>()!;

    [Fact]
    public void A_won_stage_lights_its_lantern_and_leads_to_the_next() => WindowThread.Run(() =>
    {
        using var window = game = OpenGame();
        EnterCity();
        // A click may come to nothing, so the button is pressed again after each second of game
        // time until the map is visible.
        while (!game.Shows("world"))
        {
            game.Click("adventureButton");
            game.Pass(1);
        }

        game.Reach("map", "world");
        game.Click(Map.world.PlaceOf(First)!);
        game.Reach("stages", "enterBattleButton");
        game.Click("enterBattleButton");
        game.Reach("team", "battleButton");
        game.Click("battleButton");
        game.Until(() => SceneManager.Instance is { isChangeScene: false, mSceneAI: not null }, "the battle did not begin");
        var battle = SceneManager.Instance.mSceneAI!;
        battle.isSkipStory = true;
        game.Until(() => battle.BattlePhash == BattlePhase.Battle, "the fight did not begin");
        (battle.Fight.IsAutomatic, battle.Clock.Speed) = (true, 4);
        // Outcome is read only once the phase has reached Finish.
        while (battle.BattlePhash < BattlePhase.Finish)
            game.Pass(0.1f);
        Assert.True(battle.Outcome!.IsWon);
        Leave();

        // The player stands before the next fight while the new lantern is lit.
        game.Until(() => Windows.IsOpen(UITYPE.UI_PveMainMap), "the map did not come back");
        // Waits for the celebration to end and a stage to be selected, or the checks below could
        // read the map halfway through its change.
        game.Until(() => !Map.world.IsCelebrating && Map.stages.currentSeleciton is not null, "the way did not go on");
        game.Reach("next-stage", "enterBattleButton");
        Assert.Equal(Second, Map.stages.currentSeleciton!.cuttentStageId);
        Assert.Equal(LanternLight.Won, Map.world.stageLanterns[0].Light);
        Assert.Equal(LanternLight.Next, Map.world.stageLanterns[1].Light);
        Assert.Empty(game.Errors);
    });

    /// <summary>From whatever the battle shows at its end.</summary>
    void Leave()
    {
        // Gives up quietly after 60 rounds of at least one game second each; the wait for the map
        // that follows in the test then reports the failure.
        for (var i = 0; i < 60 && SceneManager.Instance.sceneType != SceneType.CityMain; i++)
        {
            foreach (var way in new[] { "box", "buttonClose" })
                if (game.Shows(way))
                    game.Click(way);
            game.Pass(1);
        }
    }

    void EnterCity()
    {
        game.Click("touristlogin");
        game.Click("skipButton");
        game.Until(() => Windows.IsOpen(UITYPE.UI_CityMain) && !SceneManager.Instance.isChangeScene, "The city did not appear");
        while (NewPlayerGuideManager.Instance.isGuideOpen)
        {
            NewPlayerGuideManager.Instance.SkipGuide(isContinue: true);
            game.Pass(0.1f);
        }

        Windows.CloseUI(UITYPE.UI_NewPlayerGuide);
    }
}
