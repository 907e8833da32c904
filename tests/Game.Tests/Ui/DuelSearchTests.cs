/*
 * Checks when a search for a duel is called off and when a new rank is celebrated. The search
 * tests run a panel screen with a test server but feed in the successful enqueue result themselves
 * through BeginSearch. The rank tests run a whole TestGame and set the flag for a new bracket by
 * hand instead of fighting for it.
 */
using Client.Battle.Modes;
using Client.Modules;
using Client.Ui.Pvp;
using Game.Tests.Api;
using Game.Tests.App;
using Shared.Net.Packets;
using Shared.Util;
using Xunit;

namespace Game.Tests.Ui;

public sealed class DuelSearchTests : IDisposable
{
    /// <summary>
    /// The clock is static and outlives the test, so the hour set by SetHour would leak into later
    /// tests.
    /// </summary>
    public void Dispose() => ApiDateTime.Clock = new(TimeProvider.System);

    /// <summary>The match would end whatever fight has begun meanwhile.</summary>
    [Fact]
    public void Whoever_leaves_for_another_fight_is_not_sought_any_more()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Duellist");
        screen.Windows.Open<UI_RealTimeBattle>();
        screen.Step(2);
        BeginSearch();
        screen.Windows.CloseAllUI();
        screen.Step();
        // The test never asks to quit; closing the windows has to bring this about.
        client.Expect(UEvents.RealtimeQuitEvent);
    }

    /// <summary>Nobody would ever come, and a quick match could not begin.</summary>
    [Fact]
    public void A_search_for_players_ends_with_their_hours_also_while_its_screen_waits_behind_another()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Duellist");
        SetHour(13);
        var stage = screen.Windows.Open<UI_RealTimeBattle>()!;
        screen.Step(2);
        BeginSearch();
        Assert.True(stage.seekPanel.Active);

        // Push sets the stage aside without closing it, so the hour changes from 13 to 15 while it
        // is covered. After the return it has 90 frames to notice.
        stage.Push();
        screen.Windows.OpenUIWindow(UITYPE.UI_DailyTask);
        SetHour(15);
        screen.Windows.Pop(UITYPE.UI_DailyTask);
        screen.Step(90);
        Assert.False(stage.seekPanel.Active);

        static void SetHour(int hour) => ApiDateTime.SetTime((int)GameClock.SecondsFromBegin(new(2026, 7, 14, hour, 0, 0)));
    }

    /// <summary>
    /// Acts as if the server had accepted the player into the queue. OnTick delivers the event at
    /// once, without waiting for a frame.
    /// </summary>
    static void BeginSearch()
    {
        UEventListener.Instance.DispatchEvent(UEvents.RealtimeBattleEnqueueEvent, new object[] { GCRealtimeBattleEnqueueResult.EResult.Success, 0L });
        UEventListener.Instance.OnTick();
    }

    [Fact]
    public void A_new_rank_is_celebrated_once_the_player_has_read_the_sheet_of_the_match()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        DataManager.Instance.duelData.isEnterNewBracket = true;
        var end = UIManager.Instance.Open<UI_RealTimeBattleSettlement>(static panel => panel.SetData(iswin: true, 2, 2, [new()]))!;
        game.Step(60);
        end.stateButton.Clicked!();
        // The celebration has to hold back through all these frames because the settlement sheet
        // is still open; closing the sheet releases it.
        game.Step(240);
        Assert.False(UIManager.Instance.IsOpen(UITYPE.UI_RealTimeAdvanced));
        UIManager.Instance.CloseUI(UITYPE.UI_BattleSettlementData);
        game.Until(static () => UIManager.Instance.IsOpen(UITYPE.UI_RealTimeAdvanced));
    }

    [Fact]
    public void Whoever_leaves_the_results_in_a_hurry_hears_of_a_new_rank_on_the_stage()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        DataManager.Instance.duelData.isEnterNewBracket = true;
        // Calls the way back from a duel that was never fought. The celebration must be open right
        // after the call, before another frame runs.
        new LiveDuel(new(new(), 0), new()).Plan().Return!();
        Assert.True(UIManager.Instance.IsOpen(UITYPE.UI_RealTimeAdvanced));
    }
}
