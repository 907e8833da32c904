using Client.Api;
using Client.Battle.Flow;
using Client.Battle.Modes;
using Client.Ui.Hero;
using Client.Ui.Pve;
using Engine.Motion;
using Engine.Scene;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.App;

public sealed class SceneTests : IDisposable
{
    readonly TestGame game = new TestGame().Start();

    static SceneManager Scenes => SceneManager.Instance;

    public void Dispose() => game.Dispose();

    /// <summary>A fight that is won as soon as the test says so.</summary>
    sealed class Quarrel : Fight
    {
        public bool IsOver { get; set; }

        public BEXScript_ActionBase? Record { get; init; }

        public override GCPVPBattleResult Teams { get; } = new();
        public override int Fallen => 0;
        public override BEXScript_MpData EnergyOf(BATTLE_SIDE side) => new(0, 1, 1, 1);

        public override bool Advance(float seconds, Action<BEXScript_ActionBase> show)
        {
            Winner = BATTLE_SIDE.A;
            if (Record is not null)
                show(Record);
            return IsOver;
        }
    }

    /// <summary>The city stands, and the loading screen waits for the server.</summary>
    void WaitForState()
    {
        game.Until(() => Scenes.sceneType == SceneType.CityMain);
        game.Step(30);
        Assert.True(Scenes.isChangeScene);
    }

    void Settle() => game.Until(() => !Scenes.isChangeScene);

    [Fact]
    public void The_city_opens_once_the_player_s_state_is_there()
    {
        var arrived = new List<SceneType>();
        Scenes.sceneChangeAfter = arrived.Add;
        Scenes.EnterCityMain();
        WaitForState();
        Assert.Empty(arrived);

        TestGame.LogIn("7");
        Settle();
        Assert.Equal(SceneType.CityMain, Assert.Single(arrived));
        Assert.True(Scenes.initCiyMain);
        Assert.Contains(game.Lines, line => line.StartsWith("in the city as", StringComparison.Ordinal));
    }

    [Fact]
    public void Whoever_waited_for_the_city_cannot_take_it_away()
    {
        Scenes.sceneChangeAfter = _ => throw new InvalidOperationException("nowhere to go");
        game.EnterCity();
        Assert.Equal(SceneType.CityMain, Scenes.sceneType);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_CityMain));
    }

    /// <summary>The screens to which a fight leads back open a second before anybody sees them.</summary>
    [Fact]
    public void What_a_screen_begins_with_waits_until_the_loading_screen_has_gone()
    {
        var progress = -1f;
        Scenes.sceneChangeAfter = _ =>
        {
            TestGame.Windows.OpenUIWindow(UITYPE.UI_BackPack);
            TestGame.Windows.GetUIData(UITYPE.UI_BackPack)!.uiObejct!.Animate(0.3f, part => progress = part);
        };
        game.EnterCity();
        Assert.Equal(0, progress);
        game.Step(15);
        Assert.Equal(1, progress);
    }

    /// <summary>After a lost link the state that the city waits for may never come.</summary>
    [Fact]
    public void Logging_out_ends_a_switch_that_waits()
    {
        Scenes.EnterCityMain();
        WaitForState();

        GameMain.Instance.LoginOut();
        game.Until(() => GameMain.Instance.moduleList is not null && !Scenes.isChangeScene);
        Assert.Equal(SceneType.GameMain, Scenes.sceneType);

        // The one that was given up must not come back.
        TestGame.LogIn("7");
        game.Step(100);
        Assert.Equal(SceneType.GameMain, Scenes.sceneType);
        Assert.Equal("NewMain", Scenes.SceneRoot!.Name);

        game.EnterCity();
        Assert.Equal(SceneType.CityMain, Scenes.sceneType);
    }

    [Fact]
    public void A_city_that_waits_in_vain_gives_up()
    {
        Scenes.EnterCityMain();
        WaitForState();
        for (var i = 0; i < 61 * 3; i++)
            game.Stage.Step(1 / 3f);
        game.Until(() => GameMain.Instance.moduleList is not null && !Scenes.isChangeScene);
        Assert.Equal(SceneType.GameMain, Scenes.sceneType);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
    }

    [Fact]
    public void A_start_that_fails_asks_the_player()
    {
        RuntimeCommon.streamPath = game.Folder;
        CoroutineManagerMonoBehaviour.DoCoroutine(GameMain.Instance.StartGame());
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
    }

    [Fact]
    public void Battles_end_with_their_scene()
    {
        var battle = new StagedBattle(static () => new() { Bouts = [static () => new Quarrel()] });
        game.EnterCity();
        Scenes.StartBattle(battle);
        Settle();
        Assert.True(Scenes.mSceneAI is not null, string.Join('\n', game.Errors));
        var first = Scenes.mSceneAI!;

        // One battle after the other must not fill the memory with everybody who was ever met.
        const string Met = "Game/Model/hask";
        CachePoolManager.Instance.InCache(Met, 1, AssetsType.HeroModel, 10003);
        Assert.Equal(1, CachePoolManager.Instance.GetCacheCount(Met));

        var scene = Scenes.SceneRoot;
        Scenes.StartBattle(battle);
        Settle();
        Assert.Same(scene, Scenes.SceneRoot);
        Assert.False(first.Exists());
        Assert.Equal(0, CachePoolManager.Instance.GetCacheCount(Met));

        Scenes.EnterCityMain();
        Settle();
        Assert.Null(Scenes.mSceneAI);
    }

    [Fact]
    public void What_cannot_be_shown_costs_nobody_the_fight()
    {
        game.EnterCity();
        var fight = new Quarrel { Record = new BEXScript_ActionIdle() };
        Scenes.StartBattle(new StagedBattle(() => new() { Bouts = [() => fight] }));
        Settle();
        var (battle, failed) = (Scenes.mSceneAI!, 0);
        battle.Field.Shown += _ => throw new InvalidOperationException($"fault {++failed}");
        battle.PhaseChanged += static phase => throw new InvalidOperationException($"{phase}");
        game.Until(() => failed > 3);
        fight.IsOver = true;
        game.Until(() => battle.Outcome is not null);
        Assert.True(battle.IsVictory);
        Assert.Same(battle, Scenes.mSceneAI);
    }

    /// <summary>The way into the fight has ended the music, and not every screen brings its own.</summary>
    [Fact]
    public void The_screen_to_which_a_fight_leads_back_is_not_silent()
    {
        game.EnterCity();
        Scenes.StartBattle(new StagedBattle(static () => new() { Bouts = [static () => new Quarrel()], Return = static () => TestGame.Windows.OpenUIWindow(UITYPE.UI_TowerPanel) }));
        Settle();
        game.Step(3);
        Scenes.EnterCityMain();
        Settle();
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_TowerPanel));
        Assert.True(SoundManager.Instance.HasMusic);
    }

    /// <summary>The first training is a fight itself, and expeditions wait for more victories in the arena.</summary>
    [Theory]
    [InlineData(6, true)]
    [InlineData(20, false)]
    public void What_a_new_level_opens_is_reached_from_a_fight_as_well(int level, bool leadsOn)
    {
        game.EnterCity();
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.Level, level, false);
        Scenes.StartBattle(new StagedBattle(static () => new() { Bouts = [static () => new Quarrel()], Return = static () => TestGame.Windows.OpenUIWindow(UITYPE.UI_PveMainMap) }));
        Settle();
        GameCommon.ShowPlayerLevelUp();
        game.Step(3);
        var news = TestGame.Windows.GetUIScript<UI_HeroUpgradeProcessors>()!;
        news.opening.Fill([GameTables.Current.ExpData.GetElement(level)!], (ticket, row) => ticket.Show(row, news.CloseUI));
        news.opening.Shown.Single().visitButton.Clicked!();
        Settle();
        game.Step(3);
        Settle();
        Assert.Equal(leadsOn, Scenes.IsTrainBattle());
        Assert.Equal(!leadsOn, TestGame.Windows.GetShown<UI_PveMainMap>() is not null);
    }

    [Fact]
    public void Music_comes_back_with_the_screen_that_has_brought_it()
    {
        var (windows, sound) = (TestGame.Windows, SoundManager.Instance);
        game.EnterCity();
        windows.OpenUIWindow(UITYPE.UI_PveFarmMain);
        windows.OpenUIWindow(UITYPE.UI_TowerPanel);
        game.Step(3);
        Assert.True(sound.IsPlayingBGM("battleLineup"));
        windows.OpenUIWindow(UITYPE.UI_PveMainMap);
        game.Step(3);
        Assert.True(sound.IsPlayingBGM("newpvemusic"));
        windows.CloseUI(UITYPE.UI_PveMainMap);
        game.Step(3);
        Assert.True(sound.IsPlayingBGM("battleLineup"));

        // From the farm to the tower, from there to the farm once more, and back.
        windows.Push(UITYPE.UI_PveFarmMain);
        windows.OpenUIWindow(UITYPE.UI_PveFarmMain);
        game.Step(3);
        windows.CloseUI(UITYPE.UI_PveFarmMain);
        game.Step(3);
        Assert.True(sound.IsPlayingBGM("battleLineup"));
        windows.CloseFunctionAllUI();
        game.Step(3);
        Assert.True(sound.HasMusic && !sound.IsPlayingBGM("battleLineup"));

        // A duel of guilds ends with a fanfare, over which nothing else is heard.
        windows.OpenUIWindow(UITYPE.UI_BattleVictory);
        game.Step();
        ClosePrompt();
        Assert.False(sound.HasMusic);
        windows.CloseUI(UITYPE.UI_BattleVictory);
        Assert.True(sound.HasMusic);

        // The answer that leads into a fight closes the prompt behind the loading screen.
        Scenes.StartBattle(new StagedBattle(static () => new() { Bouts = [static () => new Quarrel()] }));
        ClosePrompt();
        Assert.True(Scenes.isChangeScene);
        Assert.False(sound.HasMusic);

        void ClosePrompt()
        {
            windows.OpenUIWindow(UITYPE.UI_Connect);
            game.Step();
            windows.CloseUI(UITYPE.UI_Connect);
            game.Step();
        }
    }

    [Fact]
    public void A_message_is_silent_where_the_gain_itself_is_heard()
    {
        game.EnterCity();
        SoundManager.Instance.PlaySE("Game/Sound/SE/goumaichenggong");
        Assert.Equal(0, Tell("CommonBuySunccess"));
        Assert.Equal(1, Tell("Common_ReceiveSuccess"));

        int Tell(string key)
        {
            GameCommon.Tell(key, TipsType.Reward);
            game.Step(30);
            return TestGame.Heard("toast");
        }
    }

    [Fact]
    public void A_new_tier_is_heard_when_it_is_seen_and_not_behind_the_loading_screen()
    {
        game.EnterCity();
        Scenes.StartBattle(new StagedBattle(static () => new() { Bouts = [static () => new Quarrel()], Return = static () => TestGame.Windows.OpenUIWindow(UITYPE.UI_PVPAdvanced) }));
        Settle();
        game.Step(3);
        Scenes.EnterCityMain();
        game.Until(static () => TestGame.Windows.IsOpen(UITYPE.UI_PVPAdvanced));
        game.Step(10);
        Assert.Equal((true, 0), (Scenes.isChangeScene, TestGame.Heard("yingxiongshengji")));
        Settle();
        game.Step(3);
        Assert.Equal(1, TestGame.Heard("yingxiongshengji"));
    }

    [Fact]
    public void Battles_that_cannot_be_held_cost_nobody_the_city()
    {
        game.EnterCity();
        foreach (var impossible in new[] { static () => null, (Func<BattlePlan?>)(static () => throw new InvalidDataException("no such place")) })
        {
            Scenes.StartBattle(new StagedBattle(impossible));
            Assert.Equal((SceneType.CityMain, false), (Scenes.sceneType, Scenes.isChangeScene));
        }

        Scenes.StartBattle(new StagedBattle(static () => new() { Bouts = [static () => throw new InvalidDataException("nobody there")] }));
        game.Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_Loading));
    }

    void Answer(string name, object value)
    {
        UEventListener.Instance.DispatchEvent(name, value);
        game.Step();
    }

    [Fact]
    public void Only_an_answer_that_somebody_waits_for_begins_a_battle()
    {
        bool Begins(GCEnterSoulMineLevelResult.EResult result)
        {
            Answer(UEvents.CmdEnterSoulMineLevel, new object[] { result, 1, new List<int>() });
            return Scenes.isChangeScene;
        }

        game.EnterCity();
        var mine = new MineBattle(GameTables.Current.SoulMine.First().ID, new([], [], false, 0));
        Scenes.Expect(mine);
        Assert.False(Begins(GCEnterSoulMineLevelResult.EResult.InvalidHero));

        // Whoever has signed in anew has asked for nothing yet.
        GameMain.Instance.LoginOut();
        game.Until(() => GameMain.Instance.moduleList is not null && !Scenes.isChangeScene);
        game.EnterCity();
        Assert.False(Begins(GCEnterSoulMineLevelResult.EResult.Success));

        Scenes.Expect(mine);
        Assert.True(Begins(GCEnterSoulMineLevelResult.EResult.Success));
    }

    [Fact]
    public void A_result_is_reported_until_the_server_has_answered()
    {
        var (quarrel, reports) = (new Quarrel(), 0);
        game.EnterCity();
        Scenes.StartBattle(new StagedBattle(() => new() { Bouts = [() => quarrel], Report = static _ => new CGEndSoulMineLevelRequest(), Answer = UEvents.CmdEndSoulMineLevel }));
        Settle();

        // Without a link each one fails at once.
        using var counting = UEventListener.Instance.Listen(UEvents.ServerDisconnectedEvent, _ => reports++);

        // An answer that comes too early is not for this battle. Without one the report is repeated, ever more patiently.
        Answer(UEvents.CmdEndSoulMineLevel, true);
        quarrel.IsOver = true;
        game.Until(() => Scenes.mSceneAI!.BattlePhash == BattlePhase.Result);
        game.Step(30 * 11);
        Assert.Equal(3, reports);
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));

        Answer(UEvents.CmdEndSoulMineLevel, true);
        game.Step(3);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));
        game.Step(30 * 60);
        Assert.Equal(3, reports);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_BattleWin));
    }

    [Fact]
    public void A_running_battle_keeps_its_results_when_the_next_ones_arrive()
    {
        game.EnterCity();
        List<GCPVPBattleResult> results = [new(), new()];
        var plan = new ArenaReplay(results, PvpAutoFightType.Normal).Plan();
        results.Clear();
        Assert.Equal(2, plan.Bouts.Count);
    }

    /// <summary>Whoever plays for a whole evening logs out and in many times.</summary>
    [Fact]
    public void Restarts_leave_nothing_behind()
    {
        game.EnterCity();
        GameMain.Instance.LoginOut();
        game.Until(() => GameMain.Instance.moduleList is not null && !Scenes.isChangeScene);
        game.Step(30);
        var before = Census();
        for (var i = 0; i < 20; i++)
        {
            game.EnterCity();
            GameMain.Instance.LoginOut();
            Assert.Null(AClientApis.myAvatar);
            game.Until(() => GameMain.Instance.moduleList is not null && !Scenes.isChangeScene);
            game.Step(30);
        }

        Assert.Equal(before, Census());
        Assert.DoesNotContain(game.Errors, error => error.Contains("Exception", StringComparison.Ordinal));
    }

    /// <summary>Everything but the panels, which come as the server and the player want them and go with their root.</summary>
    string Census()
    {
        TestGame.Windows.CloseAllUI();
        var kept = game.Stage.Root.Children.Where(node => node.Name != "Canvas").ToArray();
        return $"{string.Join(' ', game.Stage.Root.Children.Select(c => c.Name))}; {kept.Sum(node => node.AllBelow<Component>().Count())} components, {Timers.Timer.Count} timers, {ModuleEventManager.Count} and {UEventListener.Instance.Count} handlers";
    }
}
