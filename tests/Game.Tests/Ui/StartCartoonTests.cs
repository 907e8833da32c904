using Client.Api;
using Game.Tests.App;
using Xunit;

namespace Game.Tests.Ui;

public sealed class StartCartoonTests : IDisposable
{
    readonly TestGame game = new TestGame().Start();
    readonly UI_StartCartoonProcessors panel;

    public StartCartoonTests()
    {
        TestGame.LogIn("7");
        GameMain.Instance.StartCartoon();
        panel = TestGame.Windows.GetUIScript<UI_StartCartoonProcessors>()!;
        foreach (var page in panel.cartoonPages)
            page.delay = 3;
        game.Step();
    }

    public void Dispose() => game.Dispose();

    /// <summary>Number of the page that shows, 0 before the first.</summary>
    int Page => 1 + Array.FindIndex(panel.cartoonPages, p => p.Node.Active);

    static bool IsOpen => TestGame.Windows.IsOpen(UITYPE.UI_StartCartoon);

    [Fact]
    public void Pages_follow_each_other_until_the_last_has_faded()
    {
        Assert.Equal(0, Page);
        for (var page = 1; page <= panel.cartoonPages.Length; page++)
        {
            Wait(page == 1 ? 1 : 3);
            Assert.Equal(page, Page);
            Assert.Equal(page > 2, panel.skipButton.Node.Active);
        }

        Wait(4);
        Assert.True(IsOpen);
        Wait(1);
        Assert.False(IsOpen);
        AssertCity();
    }

    [Fact]
    public void Skipping_leads_to_the_city_at_once_and_ends_nothing_else()
    {
        var called = false;
        Timers.Timer.CallOne(() => called = true, 8);
        Wait(7);
        panel.skipButton.Click();
        Assert.False(IsOpen);
        AssertCity();
        Wait(2);
        Assert.True(called);
    }

    /// <summary>As when the account signs in on another device.</summary>
    [Fact]
    public void Signing_out_leads_to_the_login_instead()
    {
        SdkPlugins.LoginOut();
        game.Until(() => TestGame.Windows.IsOpen(UITYPE.UI_Login));
        Wait(2);
        Assert.Equal((SceneType.GameMain, false), (SceneManager.Instance.sceneType, SceneManager.Instance.isChangeScene));
        Assert.Null(AClientApis.myAvatar);
    }

    void AssertCity()
    {
        game.Until(() => !SceneManager.Instance.isChangeScene);
        Assert.Equal(SceneType.CityMain, SceneManager.Instance.sceneType);
    }

    void Wait(float seconds) => game.Step((int)(seconds * 30));
}
