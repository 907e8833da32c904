/*
 * Tests the expedition: the rules for moving over the chart, and the windows that show it. The
 * rule cases build a bare avatar with Avatar and ask Voyage; the window cases play a client on a
 * PanelScreen. Chart gives an avatar all the roads and the list of cleared places, and must run
 * before a voyage or chart is read.
 */
using Client.Api;
using Client.Ui.Expedition;
using Engine.Ui;
using Game.Tests.Api;
using Shared.Model;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Ui;

public sealed class VoyageTests
{
    const string Won = "0,1,3";

    // Island 3 has the neighbours 1, 2, 4 and 5. To 1 and 5 there are two resting places, to 2 and 4 one.
    [Theory]
    [InlineData(3, 1, 3, 1, Won, "30101>1 30200>2 40300>4 50300>5")]
    [InlineData(3, 1, 3, 2, Won, "30100>1 2>2 4>4 50301>5")]
    [InlineData(3, 1, 3, 6, Won, "1>1 2>2 4>4 5>5")]
    [InlineData(50300, 3, 5, 1, Won + ",50300", "50301>-1")]
    [InlineData(50300, 5, 3, 1, Won + ",50300", "3>-1")]
    [InlineData(50300, 3, 5, 1, Won, "")] // somebody is in the way
    [InlineData(3, 1, 3, 0, Won, "")]
    [InlineData(13, 12, 13, 2, "0,13", "")]
    public void Steps_lead_to_places_that_can_be_chosen(int point, int last, int next, int steps, string cleared, string choices)
    {
        var avatar = Avatar(cleared);
        (avatar.YuanzhengCurPoint, avatar.YuanzhengLastRoot, avatar.YuanzhengNextRoot, avatar.YuanzhengLastStep) = (point, last, next, steps);
        Assert.Equal(choices, string.Join(' ', new Voyage(avatar).Choices.Select(choice => $"{choice.Key}>{choice.Value}")));
    }

    /// <summary>
    /// Winning 0 and 1 reveals the roads that set out from them; 2 and 3 are seen as their ends,
    /// but not what lies beyond.
    /// </summary>
    [Fact]
    public void Roads_are_known_from_the_islands_that_were_won() =>
        Assert.Equal([(0, 1), (0, 2), (1, 3)], new Voyage(Avatar("0,1")).Roads);

    [Fact]
    public void Whoever_looks_away_from_the_wheel_still_sees_the_present()
    {
        const int Present = 2;
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Steward");
        screen.Windows.OpenUIWindow(UITYPE.UI_Expedition);
        screen.Step(2);
        UEventListener.Instance.DispatchEvent(UEvents.CmdYuanzhengDice, Present);
        UEventListener.Instance.OnTick();
        screen.Step(30);
        // The present is still held back after 30 frames. A click on the chart button then has to
        // show it at once, with no further frame.
        Assert.False(screen.Windows.IsOpen(UITYPE.UI_BoxRewardPreview));

        screen.Windows.GetUIScript<UI_ExpeditionProcessor>()!.roulettePanel.chartButton.Click();
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_BoxRewardPreview));
    }

    [Fact]
    public void The_chart_opens_where_the_ship_lies()
    {
        const int Island = 13;
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Helmsman");
        AClientApis.myAvatar!.YuanZhengDifficulty = (int)ExpeditionDifficulty.Normal;
        Chart(AClientApis.myAvatar, "0");
        AClientApis.myAvatar.YuanzhengCurPoint = Island;
        var chart = screen.Windows.Open<UI_ExpeditionProcessor>()!.chart;
        screen.Step();
        // The position after opening is compared with the one that Arrive gives for the same
        // island. It must not be 0, or a chart that never moved would pass as well.
        var first = chart.dragMap.Target.Position;
        Assert.NotEqual(0, first.X);
        chart.Arrive(Island);
        Assert.Equal(first, chart.dragMap.Target.Position);
    }

    [Fact]
    public void No_other_voyage_begins_under_the_autopilots_hands()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Helmsman");
        AClientApis.myAvatar!.YuanZhengDifficulty = (int)ExpeditionDifficulty.Normal;
        Chart(AClientApis.myAvatar, "0");
        var panel = screen.Windows.Open<UI_ExpeditionProcessor>()!;
        screen.Step(2);
        Assert.True(OffersAnother());
        panel.autoBattleButton.Click();
        Assert.True(panel.cancelAutoBattleButton.Node.Active);
        Assert.False(OffersAnother());

        // Closes the window again before it returns, so that the second call does not find it open
        // from the first.
        bool OffersAnother()
        {
            panel.selectDiffcultyButton.Click();
            var isOpen = screen.Windows.IsOpen(UITYPE.UI_ExpeditionSelectDifficulty);
            screen.Windows.CloseUI(UITYPE.UI_ExpeditionSelectDifficulty);
            return isOpen;
        }
    }

    [Fact]
    public void A_fight_on_the_way_does_not_forget_the_skill_that_was_chosen_on_an_island()
    {
        // The skill is picked on the island, a fight at slot -1 comes between, and the island's
        // panel has to show the skill as chosen when it opens again.
        const int Island = 6, OnTheWay = -1;
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Songbird");
        AClientApis.myAvatar!.YuanZhengDifficulty = (int)ExpeditionDifficulty.Normal;
        Meet(Island, static panel => panel.skillGroupA2.Node.Get<Button>()!.Click());
        Meet(OnTheWay, static _ => { });
        Meet(Island, static panel => Assert.True(panel.skillGroupA2.isSelecting));

        // The choice is made before battleButton is clicked, since it has to be in place when the
        // fight is set up. The team window and then the panel are closed, so the next call opens
        // the panel anew.
        void Meet(int slot, Action<UI_ExpeditionBattlePanel> choose)
        {
            var panel = screen.Windows.Open<UI_ExpeditionBattlePanel>(panel => panel.SetData(new() { slot = slot }))!;
            screen.Step(2);
            choose(panel);
            panel.battleButton.Click();
            screen.Windows.CloseUI(UITYPE.UI_ForMation);
            screen.Windows.CloseUI(UITYPE.UI_ExpeditionBattlePanel);
            screen.Step(30);
        }
    }

    /// <summary>
    /// Needs no server or login: the rules get their tables from TestContent and share one clock
    /// with the item data.
    /// </summary>
    static AAvatarClient Avatar(string cleared)
    {
        var clock = new GameClock(TimeProvider.System);
        var avatar = new AAvatarClient(new GameRules(new AItemDataManager(TestContent.Tables, clock), clock));
        Chart(avatar, cleared);
        return avatar;
    }

    static void Chart(AAvatarClient avatar, string cleared)
    {
        avatar.SetParamValue(ParamNameDefs.YuanzhengPaths, ExpeditionRoads.All, false);
        avatar.SetParamValue(ParamNameDefs.YuanzhengClearedEnemies, cleared, false);
    }
}
