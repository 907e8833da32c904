using Client.App;
using Client.Ui.Core;
using Client.Ui.Tasks;
using Engine.Scene;
using Xunit;

namespace Game.Tests.Ui;

public sealed class StartCartoonTests : IDisposable
{
    const UITYPE Cartoon = UITYPE.UI_StartCartoon;

    readonly PanelScreen screen = new();
    readonly IDisposable clock;
    readonly UI_StartCartoonProcessors panel;

    public StartCartoonTests()
    {
        CoroutineManagerMonoBehaviour.Init(screen.Stage);
        clock = screen.Stage.On(FramePhase.Root, Timers.Timer.Update);
        screen.Windows.OpenUIWindow(Cartoon);
        panel = screen.Windows.GetUIScript<UI_StartCartoonProcessors>(Cartoon)!;
        foreach (var page in panel.cartoonPages)
            page.delay = 3;
        screen.Step();
    }

    public void Dispose()
    {
        clock.Dispose();
        Timers.Timer.ClearAll();
        screen.Dispose();
    }

    /// <summary>Number of the page that shows, 0 before the first.</summary>
    int Page => 1 + Array.FindIndex(panel.cartoonPages, p => p.Node.Active);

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
        Assert.True(screen.Windows.IsOpen(Cartoon));
        Wait(1);
        Assert.False(screen.Windows.IsOpen(Cartoon));
    }

    [Fact]
    public void Skipping_ends_it_and_everything_that_waits()
    {
        Wait(7);
        panel.skipButton.Click();
        Assert.False(screen.Windows.IsOpen(Cartoon));
        Assert.Equal(0, Timers.Timer.Count);
    }

    void Wait(float seconds) => screen.Step((int)(seconds * 60));
}
