using Client.Api;
using Client.Battle.Flow;
using Shared.Model;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Road;

/// <summary>The first hour against a real server, for somebody who taps only what the guide lights up. Fights are not watched.</summary>
public sealed class GuideTests : WindowTest
{
    const int Taps = 600, ThirdStage = 100102;

    /// <summary>Taps without any light. The guide needs fewer to find the player again.</summary>
    const int Patience = 6;

    GameWindow game = null!;
    int dark;

    static NewPlayerGuideManager Guide => NewPlayerGuideManager.Instance;
    static UIManager Windows => UIManager.Instance;
    static UI_NewPlayerGuide? Overlay => Windows.GetUIScript<UI_NewPlayerGuide>();

    /// <param name="fightsOn">The player wins the fourth stage before the guide shows where its hero comes from.</param>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Whoever_follows_the_light_wins_and_is_joined_by_a_fourth_hero(bool isKilledAtEachStep, bool fightsOn) => WindowThread.Run(() =>
    {
        using var window = game = OpenGame();
        game.Click("touristlogin");
        game.Click("skipButton");
        var seen = new HashSet<int>();
        var taps = 0;
        for (Arrive(); Guide.isGuideOpen; taps++)
        {
            Assert.True(taps < Taps, $"The guide leads nowhere: {string.Join(' ', seen)}");
            if (seen.Add(Guide.GetCurrentID) && isKilledAtEachStep && !SceneManager.Instance.IsBattleScene())
            {
                game.Restart();
                Arrive();
            }

            if (fightsOn && game.Shows("nextshutButton") && SceneManager.Instance.mSceneAI is { Plan.StageId: ThirdStage })
            {
                game.Click("nextshutButton");
                game.Until(() => SceneManager.Instance.mSceneAI is not { Plan.StageId: ThirdStage }, "the fourth stage did not begin");
            }
            else
            {
                Follow();
            }
        }

        Assert.Contains(DrawKind.FirstGuest, AClientApis.myAvatar!.OnGetHeroQueue(InitValueDefs.PveHeroQueueType));
        Assert.Empty(game.Errors);
    });

    void Arrive() => game.Until(() => Windows.IsOpen(UITYPE.UI_CityMain) && !SceneManager.Instance.isChangeScene && Overlay is not null, "the city did not appear");

    /// <summary>Taps what is lit, or else whatever asks to be tapped anywhere.</summary>
    void Follow()
    {
        game.Pass(0.5f);
        game.Settle();
        if (SceneManager.Instance is { isChangeScene: false, mSceneAI: { BattlePhash: > BattlePhase.Initialize and < BattlePhase.Finish } battle })
        {
            battle.isSkipStory = true;
            battle.SkipBattle();
            Windows.CloseUI(UITYPE.UI_Story);
        }
        else if (Overlay is { } overlay && overlay.mPointTween.Active)
        {
            dark = 0;
            game.Click(overlay.mPointTween);
        }
        else if (game.Shows("box"))
        {
            game.Click("box");
        }
        else if (SceneManager.Instance is { isChangeScene: false, sceneType: SceneType.CityMain } && !Windows.IsOnlyOpenMain() && ++dark > Patience)
        {
            // Advice after a lost fight has led to a screen that the guide leaves to the player.
            Windows.GoBack();
        }
        else
        {
            game.Click(Overlay!.Node);
        }
    }
}
