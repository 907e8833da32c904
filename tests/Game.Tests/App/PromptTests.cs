using Client.Ui.Pve;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.App;

public sealed class PromptTests : IDisposable
{
    readonly TestGame game = new TestGame().Start();

    public PromptTests()
    {
        // The start scene has reasons of its own to wait.
        TestGame.Windows.CloseAllUI();
        Prompts.Initialize();
    }

    static NetPromptManager Prompts => NetPromptManager.Instance;

    public void Dispose() => game.Dispose();

    string? Shown()
    {
        game.Step(2);
        return TestGame.Windows.IsOpen(UITYPE.UI_Connect)
            ? TestGame.Windows.GetUIData(UITYPE.UI_Connect)!.uiObejct!.AllBelow<Label>(inactiveToo: false).First().Text
            : null;
    }

    [Fact]
    public void The_panel_tells_the_first_reason_until_none_is_left()
    {
        Prompts.AddConnectingPrompt("list");
        Prompts.AddConnectingPrompt("shop", loadingkey: "Buying");
        Assert.Equal(LanguageManager.GetValue("ObjLanguageKey_14798"), Shown());
        Prompts.RemoveConnectingPrompt("list");
        Assert.Equal("Buying", Shown());
        Prompts.RemoveConnectingPrompt("shop");
        Assert.Null(Shown());
    }

    [Fact]
    public void Nothing_to_wait_for_leaves_no_garbage()
    {
        Prompts.Update(0);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++)
            Prompts.Update(0);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    /// <summary>Those who try again after a time-out wait under the same name.</summary>
    [Fact]
    public void A_retry_goes_on_waiting()
    {
        var tries = 0;
        void Try() => Prompts.AddConnectingPrompt("Login", 0.5f, new(mErrorEvent: _ =>
        {
            if (++tries < 3)
                Try();
        }));

        Try();
        game.Step(25);
        Assert.Equal((1, true), (tries, Prompts.HasConnectingPrompt("Login")));
        game.Step(60);
        Assert.Equal((3, false), (tries, Prompts.HasConnectingPrompt("Login")));
    }

    [Fact]
    public void Requests_wait_for_their_answers()
    {
        const int challenge = 8980, answer = 3740, chat = 1;
        Tell(UEvents.SendPacketEvent, challenge, challenge, chat);
        Assert.NotNull(Shown());
        Tell(UEvents.ReceivePacketEvent, answer);
        Assert.Null(Shown());
    }

    [Fact]
    public void A_sweep_that_cannot_be_shown_can_be_closed()
    {
        game.EnterCity();
        var sweep = TestGame.Windows.Open<UI_SweepProcessors>()!;
        game.Step(2);
        var round = new RushLevelData { exp = int.MaxValue };
        Assert.Throws<OverflowException>(() => sweep.ShowPanel([round, round], []));
        sweep.closeButton.Click();
        sweep.closeButton.Click();
        game.Until(() => !TestGame.Windows.IsOpen(UITYPE.UI_Sweep));
    }

    static void Tell(string what, params int[] packets)
    {
        foreach (var packet in packets)
            UEventListener.Instance.DispatchEvent(what, packet);
    }
}
