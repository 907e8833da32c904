using Client.Api;
using Client.App;
using Client.Ui.Core;
using Client.Ui.Tasks;
using Game.Tests.App;
using Shared.Model;
using Xunit;

namespace Game.Tests.Ui;

public sealed class NewPlayerGuideTests : IDisposable
{
    readonly TestGame game = new TestGame().Start();

    public void Dispose() => game.Dispose();

    static NewPlayerGuideManager Guide => NewPlayerGuideManager.Instance;

    static UI_NewPlayerGuide Overlay => TestGame.Windows.GetUIScript<UI_NewPlayerGuide>(UITYPE.UI_NewPlayerGuide)!;

    void EnterCity(int status)
    {
        TestGame.LogIn("7");
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.NewCommerStatus, status, false);
        GameMain.Instance.EnterScene();
        game.Until(() => !SceneManager.Instance.isChangeScene);
        game.Step(45);
    }

    void Tap()
    {
        var pointer = game.Stage.Pointer;
        pointer.Move(new(660, 400));
        pointer.Press();
        game.Step(2);
        pointer.Release();
        game.Step(2);
    }

    [Fact]
    public void Newcomers_are_greeted_once()
    {
        EnterCity(status: 0);
        Assert.True(Guide.isGuideOpen);
        var lines = new List<string>();
        while (Guide.isGuideOpen && lines.Count < 20)
        {
            lines.Add((Overlay.contentL.Node.Active ? Overlay.contentL : Overlay.contentR).contentText.Text);
            Tap();

            // Too soon: the line stays.
            Tap();
            game.Step(45);
        }

        Assert.Equal(4, lines.Distinct().Count());
        Assert.Equal(lines.Count, lines.Distinct().Count());
        Assert.False(Overlay.IsPlayerGuideing());
        Assert.Equal(1003, PlayerPrefsManager.GetInt("7NewPlayerGuide", 0));
    }

    [Fact]
    public void Whoever_knows_the_city_is_left_alone()
    {
        EnterCity(status: 1003);
        Assert.False(Guide.isGuideOpen);
        Assert.False(Overlay.IsPlayerGuideing());
    }

    [Fact]
    public void The_greeting_can_be_skipped()
    {
        EnterCity(status: 0);
        Overlay.skipButtonL.Click();
        Assert.False(Guide.isGuideOpen);
        Assert.False(Overlay.IsPlayerGuideing());
    }
}
