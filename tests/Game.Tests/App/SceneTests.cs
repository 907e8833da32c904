using Client.Api;
using Client.Battle.Flow;
using Engine.Scene;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.App;

public sealed class SceneTests : IDisposable
{
    readonly TestGame game = new TestGame().Start();
    readonly Dictionary<SceneType, BattleScene> modes = new(BattleScenes.All);

    static SceneManager Scenes => SceneManager.Instance;

    public void Dispose()
    {
        foreach (var (type, mode) in modes)
            BattleScenes.All[type] = mode;
        game.Dispose();
    }

    sealed class Battle : SceneAI_BattleAuto
    {
        public static bool Refuses { get; set; }
        public static object?[] Arguments { get; private set; } = [];
        public static List<string> Steps { get; } = [];

        public override bool PreInitialize(object?[] args)
        {
            Arguments = args;
            Steps.Add("prepare");
            return !Refuses;
        }

        public override void OnStart() => Steps.Add("start");

        protected override void Update(Time time) => preLoadOver = true;

        public override void CacheAllCharacter() => Steps.Add("leave");

        public override void ShowResultPanel() => Steps.Add("result");

        public void Finish() => BattlePhash = BattlePhase.Result;
    }

    void AllowBattles(SceneType type = SceneType.PVEBattle)
    {
        Battle.Steps.Clear();
        Battle.Refuses = false;
        BattleScenes.All[type] = modes[type] with { Controller = static () => new Battle() };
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
        var arrived = new List<(SceneType, int)>();
        Scenes.sceneChangeAfter = (scene, stage) => arrived.Add((scene, stage));
        Scenes.EnterCityMain();
        WaitForState();
        Assert.Empty(arrived);

        TestGame.LogIn("7");
        Settle();
        Assert.Equal((SceneType.CityMain, -1), Assert.Single(arrived));
        Assert.True(Scenes.initCiyMain);
        Assert.Contains(game.Lines, line => line.StartsWith("in the city as", StringComparison.Ordinal));
    }

    [Fact]
    public void Whoever_waited_for_the_city_cannot_take_it_away()
    {
        Scenes.sceneChangeAfter = (_, _) => throw new InvalidOperationException("nowhere to go");
        game.EnterCity();
        Assert.Equal(SceneType.CityMain, Scenes.sceneType);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_CityMain));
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
    public void Battles_get_what_was_recorded_and_end_with_their_scene()
    {
        AllowBattles();
        game.EnterCity();
        List<ItemInfo> items = [new() { contentID = 5, num = 2 }];
        Scenes.RecordPveStageId(1203);
        Scenes.StartPveBattle(items);
        Settle();
        Assert.Equal([1203, items], Battle.Arguments);

        var before = Scenes.sceneObject;
        var scene = Scenes.SceneRoot;
        Scenes.StartPveBattle(items);
        Settle();
        Assert.Same(scene, Scenes.SceneRoot);
        Assert.False(before.Exists());

        Scenes.EnterCityMain();
        Settle();
        Assert.Null(Scenes.mSceneAI);
        Assert.Equal(["prepare", "start", "leave", "prepare", "start", "leave"], Battle.Steps);
    }

    [Fact]
    public void Battles_that_cannot_be_held_lead_back_to_the_city()
    {
        game.EnterCity();
        Scenes.StartSoulMineBattle();
        Assert.Equal((SceneType.CityMain, false), (Scenes.sceneType, Scenes.isChangeScene));

        AllowBattles();
        Battle.Refuses = true;
        Scenes.StartPveBattle([]);
        game.Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_Loading));
    }

    [Fact]
    public void A_soul_mine_is_fought_for_between_two_answers_of_the_server()
    {
        void Answer(string name, object value)
        {
            UEventListener.Instance.DispatchEvent(name, value);
            game.Step();
        }

        AllowBattles(SceneType.SoulMine);
        game.EnterCity();
        Answer(UEvents.CmdEnterSoulMineLevel, new object[] { GCEnterSoulMineLevelResult.EResult.InvalidHero, 1, new List<int>() });
        Assert.False(Scenes.isChangeScene);
        Answer(UEvents.CmdEnterSoulMineLevel, new object[] { GCEnterSoulMineLevelResult.EResult.Success, 1, new List<int>() });
        Settle();
        Assert.Equal(SceneType.SoulMine, Scenes.sceneType);

        // An answer that comes too early is not for this battle.
        Answer(UEvents.CmdEndSoulMineLevel, true);
        ((Battle)Scenes.mSceneAI!).Finish();
        Answer(UEvents.CmdEndSoulMineLevel, true);
        Assert.Equal(["prepare", "start", "result"], Battle.Steps);
    }

    [Fact]
    public void A_running_battle_keeps_its_results_when_the_next_ones_arrive()
    {
        List<GCPVPBattleResult> results = [new(), new()];
        Scenes.StartPVPBattle(results, PvpAutoFightType.Normal, [], "Bram", 12, "", "");
        var held = Scenes.lastAutoDatas;
        Scenes.StartPVPBattle("no result", PvpAutoFightType.Report, null);
        Assert.Equal(2, held.Count);
        Assert.Null(Assert.Single(Scenes.lastAutoDatas));
        Assert.Equal(2, results.Count);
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
