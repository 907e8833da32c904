/*
 * Tests the formation screen and its store together with a test server: which team is sent, how
 * strengths are shown, and how skill plans and daily conditions are kept up to date. Most tests
 * call Recruit first, so that the player owns Bram, and then open the screen or load a formation
 * directly. Requests are answered with events, and the tests wait for these before they look at
 * the avatar, since its data changes only when the answer has come in.
 */
using Client.Api;
using Client.Modules;
using Client.Modules.Hero;
using Client.Ui.Formation;
using Client.Ui.Pve;
using Engine.Ui;
using Game.Tests.Api;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Ui;

public sealed class FormationOnServerTests
{
    const int FirstChapter = 100, FirstStage = 100100, Bram = 10106;

    [Fact]
    public void The_team_on_the_stones_goes_to_the_stage()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Bosun", new HeroModule());
        var panel = Open(client, screen);
        // AddHeroBattle takes a hero off again who already stands in the team, which empties it
        // here. ToList fixes the ids first, because each call changes the places they are read
        // from.
        foreach (var hero in panel.haveFrontHeroList.Concat(panel.haveBackHeroList).Select(static place => place.heroId).Where(static hero => hero > 0).ToList())
            panel.AddHeroBattle(hero);

        // Nobody is left, so nothing is sent.
        panel.battleButton.Click();
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_FunctionTip));
        // A double click on the card puts Bram on the first place, so the team sent is Bram and
        // five zeros.
        screen.DoubleClick(panel.teamPanel.CardOf(Bram)!.heroItem.Node);
        panel.battleButton.Click();
        Assert.Equal(GCEnterLevelResult.EResult.Success, ((object[])client.Expect(UEvents.EnterLevelEvent)!)[0]);
        Assert.Equal([Bram, 0, 0, 0, 0, 0], AClientApis.myAvatar!.OnGetHeroQueue(0));
        Assert.Empty(client.Faults);
    }

    [Fact]
    public void Both_strengths_stand_from_the_first_picture_on_and_then_run_to_new_ones()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Bosun", new HeroModule());
        Recruit(client);
        GameCommon.OpenFormation(new(ForMationType.Pve, FirstStage));
        screen.Step();
        var panel = screen.Windows.GetUIScript<UI_ForMationProcessors>()!;
        // Taken after a single frame. The values must be the same sixty frames later, so they may
        // not run up from zero when the screen opens.
        var (own, share) = (panel.power.ownText.Text, panel.power.share.Value);
        screen.Step(60);
        Assert.Equal((own, share), (panel.power.ownText.Text, panel.power.share.Value));

        panel.AddHeroBattle(Bram);
        screen.Step(5);
        // Five frames after the change the number is still running: it has left the old value and
        // not yet reached the one it shows after sixty more.
        var between = panel.power.ownText.Text;
        screen.Step(60);
        Assert.NotEqual(own, between);
        Assert.NotEqual(between, panel.power.ownText.Text);
    }

    /// <summary>Both buttons that set out stand at the same place.</summary>
    [Fact]
    public void A_double_click_in_a_chapter_leads_to_the_team_and_no_further()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Bosun", new HeroModule());
        Recruit(client);
        var chapter = screen.Windows.Open<UI_PveStage>(static panel => panel.EnterPveStage(FirstChapter, -1, StageMapType.PveStage, StageType.Explore))!;
        screen.Step(30);
        var energy = AClientApis.myAvatar!.Energy;
        // The first click opens the formation screen, and the second falls on the same spot, where
        // the button that enters the stage now is.
        screen.DoubleClick(chapter.stages.enterBattleButton.Node);

        // If the second click had sent the player into the stage, the energy would have dropped.
        // Waiting for the answer to a later heartbeat gives such a mistake time to show.
        AClientApis.OnHeartBeat();
        client.Expect(UEvents.CmdHeartBeatCbEvent);
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_ForMation));
        Assert.Equal(energy, AClientApis.myAvatar.Energy);
    }

    [Fact]
    public void The_order_on_show_forgets_a_captains_skill_that_is_put_away()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Bosun", new HeroModule());
        var panel = Open(client, screen);
        var team = panel.Team!.Team;
        // The captain's skill belongs to no hero and is entered in the plan under -1.
        team.Plan.Add(-1, team.CaptainSkill, CharacterType.TeamCharacter);
        panel.focusToggle.Click();
        Assert.NotNull(panel.focusPanel.RowAt(0));

        panel.ultimateSkillOpenButton.Click();
        // Choosing in the panel has to change the plan as well: row 0, filled a moment ago, is
        // empty afterwards without the focus panel being reopened.
        panel.ultimateSkillSelectionPanel.Node.AllBelow<UI_UltimateSkillItem>().First(choice => choice.Node.ActiveInTree).Node.Get<Button>()!.Click();
        Assert.Null(panel.focusPanel.RowAt(0));
    }

    [Fact]
    public void Conditions_of_yesterday_count_no_more()
    {
        const int Places = 11, Fewer = 22;
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Bosun", new HeroModule());
        Recruit(client);
        Draw($"{Places},{Fewer}");
        // The player has chosen both conditions on an earlier occasion; how many of them count
        // depends on what the server has drawn.
        PlayerPrefsManager.OnSetCodition(nameof(ForMationType.PvpManual), [Places, Fewer]);
        GameCommon.OpenFormation(new(ForMationType.PvpManual));
        screen.Step(2);
        var team = screen.Windows.GetUIScript<UI_ForMationProcessors>()!.Team!;
        // Both conditions together give 3 points. When only 11 is still drawn, 1 point is left,
        // and the formation already open has to notice by itself.
        Assert.Equal(3, team.Rules.Points);
        Draw($"{Places}");
        Assert.Equal(1, team.Rules.Points);

        void Draw(string conditions)
        {
            client.OnServer($"push {ParamNameDefs.ConditionIDs} {conditions}");
            // The event also reports other changes, so the wait compares the whole list of
            // conditions.
            client.Expect(UEvents.ResourcesUpdateEvent, _ => string.Join(',', AClientApis.myAvatar!.lConditionIDs) == conditions);
        }
    }

    [Fact]
    public void Orders_of_three_teams_are_switched_off_one_by_one()
    {
        const int Skill = InitValueDefs.DefaultSuperSkillID, First = InitValueDefs.Pvp3V3QueueType_1;
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Bosun", new HeroModule());
        Recruit(client);
        // Only the first of the three teams is stored with a plan, whose single entry is the
        // captain's skill.
        AClientApis.OnSetHeroQueue([Bram, 0, 0, 0, 0, 0], First, Skill, [new() { heroID = -1, skillID = Skill, bCombo = -1, type = (int)CharacterType.TeamCharacter }]);
        client.Expect(UEvents.ResourcesUpdateEvent, static _ => AClientApis.myAvatar!.IsHeroesSkillsQueueEnabled(First));

        var formation = FormationStore.Load(new(ForMationType.Pvp3V3));
        // SwitchPlan works on the current team, so the loop moves Current along. Each request is
        // answered before the next is sent, also for the teams that have no plan on the server.
        // Current ends one past the last team, so the formation is of no use afterwards.
        for (; formation.Current < formation.Teams.Count; formation.Current++)
        {
            FormationStore.SwitchPlan(formation, on: false);
            client.Expect(UEvents.EnableHeroSkillQueueEvent);
        }

        Assert.False(AClientApis.myAvatar!.IsHeroesSkillsQueueEnabled(First));
    }

    /// <summary>Nobody brings gear to live duels, and everybody has mastered all skills, whatever the hero's page says.</summary>
    [Fact]
    public void A_team_for_live_duels_is_as_strong_as_others_see_it()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Bosun", new HeroModule());
        Recruit(client);
        AClientApis.OnSetHeroQueue([Bram, 0, 0, 0, 0, 0], InitValueDefs.RealtimeBattleHeroQueueType, 0, []);
        // Both strengths below rest on the stored team, so it has to have arrived first.
        client.Expect(UEvents.SetHeroQueueEvent);

        var seen = 0;
        // The server's own figure for the duel team, taken from the only player online, is the
        // measure for what the client works out.
        client.Server.Do(() => seen = client.Server.World.Hall.Team(client.Server.World.Online.Single().Player!).Sum(static hero => hero.fightPower));
        Assert.Equal(seen, FormationStore.Load(FormationRequest.Duel(ForMationType.RealTimeBattle)).Strength);
    }

    [Fact]
    public void Whoever_has_no_time_left_between_two_rounds_sends_the_team_as_it_stands()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Bosun", new HeroModule());
        Recruit(client);
        // The time is up at the moment the screen opens. Nobody clicks anything, so the screen
        // must send the team of its own accord.
        GameCommon.OpenFormation(FormationRequest.Duel(ForMationType.RealTimeBattleChooseHero) with { Until = ApiDateTime.Now });
        screen.Step(3);
        client.Expect(UEvents.RealtimeSetHeroEvent);
    }

    /// <summary>
    /// Bram is recruited before the screen opens, so that there is a card for him. Two frames pass
    /// before the panel is handed out.
    /// </summary>
    static UI_ForMationProcessors Open(ApiClient client, PanelScreen screen)
    {
        Recruit(client);
        Assert.True(GameCommon.OpenFormation(new(ForMationType.Pve, FirstStage)));
        screen.Step(2);
        return screen.Windows.GetUIScript<UI_ForMationProcessors>()!;
    }

    /// <summary>
    /// Waits until the hero is in the client's own list, since an event may bring a list without
    /// him. If he is there already, nothing is waited for.
    /// </summary>
    static void Recruit(ApiClient client)
    {
        client.OnServer($"hero {Bram}");
        while (!DataManager.Instance.heroTeamData.havaHeroList.ContainsKey(Bram))
            client.Expect(UEvents.HeroListEvent);
    }
}
