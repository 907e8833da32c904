using Client.Api;
using Client.Battle.Flow;
using Client.Battle.View;
using Client.Modules.Login;
using Engine.Motion;
using Engine.Scene;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.App.SceneFlow;

/// <summary>
/// Switches between the start scene, the city and the battles, one switch at a time, behind the loading screen. Whatever
/// goes wrong on the way, the player ends up in a scene that works: after a battle that cannot be held in the city, after
/// anything else in the start scene.
/// </summary>
public sealed class SceneManager : Singleton<SceneManager>
{
    /// <summary>How long a scene may wait for the server or its own preparations.</summary>
    const float Patience = 60;

    /// <summary>How much of a switch is over once the scene is built.</summary>
    const float SceneShare = 0.5f;

    Scenes? scenes;
    int lastSwitch;
    BattleRequest? asked;

    /// <summary>The present scene; None until the first switch.</summary>
    public SceneType sceneType { get; private set; }

    /// <summary>A switch is under way.</summary>
    public bool isChangeScene
    {
        get;
        private set
        {
            field = value;
            UIManager.Instance.RestScreens(value);
        }
    }

    /// <summary>What has to happen once after a login has happened.</summary>
    public bool initCiyMain { get; set; }

    /// <summary>Runs once, after the next switch, and hears where it has led.</summary>
    public Action<SceneType>? sceneChangeAfter { get; set; }

    /// <summary>The screens that waited for the player when they left the city for a battle.</summary>
    public IReadOnlyList<UIManager.Waiting> WayBack { get; private set; } = [];

    /// <summary>Carries the controller of the present battle.</summary>
    public Node? sceneObject { get; private set; }

    public SceneAI_BattleAuto? mSceneAI { get; private set; }

    /// <summary>The present scene's own node.</summary>
    public Node? SceneRoot => scenes?.Current;

    public Node? CitySceneObject => SceneRoot?.Find("CityCanvas");
    public Node? City2DSceneObject => SceneRoot?.Find("Canvas2D");
    public Node? BattleObjet => SceneRoot?.Find("BattleComponent");

    static Stage Stage => CoroutineManagerMonoBehaviour.Stage;

    internal void Attach(Scenes known) => scenes = known;

    public void EnterCityMain()
    {
        if (sceneType != SceneType.CityMain)
            Change(SceneType.CityMain);
    }

    /// <summary>Leaves a battle for another screen. The one from which the player came to fight waits behind it.</summary>
    public void LeaveBattleFor(Action open)
    {
        if (isChangeScene)
            return;
        var goBack = sceneChangeAfter;
        sceneChangeAfter = scene =>
        {
            goBack?.Invoke(scene);
            if (scene != SceneType.CityMain)
                return;
            UIManager.Instance.PushFront();
            open();

            // Where that is still closed, nobody is left behind in the empty city.
            UIManager.Instance.ComeBack();
        };
        EnterCityMain();
    }

    public void StartGameMain()
    {
        asked = null;
        Change(SceneType.GameMain);
    }

    /// <summary>Planned before anything is left, so that a battle that cannot be held costs the player nothing.</summary>
    public void StartBattle(BattleRequest battle)
    {
        if (isChangeScene)
            return;
        BattlePlan? plan = null;
        Stage.Guard(() => plan = battle.Plan(), $"plan of {battle.GetType().Name}");
        if (plan is null)
            GameCommon.Refuse("App_BattleSoon");
        else
            Change(SceneType.Battle, plan);
    }

    /// <summary>Keeps a battle until the server lets the player in, where its answer does not tell which one it means.</summary>
    public void Expect(BattleRequest battle) => asked = battle;

    /// <summary>The server lets the player in. An answer that nobody waits for any more begins nothing.</summary>
    /// <param name="complete">Adds what the answer has brought.</param>
    public void Admit<T>(Func<T, T> complete) where T : BattleRequest
    {
        if (asked is not T battle)
            return;
        asked = null;
        StartBattle(complete(battle));
    }

    public bool IsBattleScene() => sceneType == SceneType.Battle;

    /// <summary>Nothing is at stake in the present battle, and the server does not know of it.</summary>
    public bool IsTrainBattle() => mSceneAI is { Plan.Hud.IsTraining: true };

    /// <summary>
    /// While another switch runs a request is dropped, except that for the start scene: the player has logged out, and whatever
    /// the other switch waits for may never come.
    /// </summary>
    void Change(SceneType type, BattlePlan? plan = null)
    {
        if (!isChangeScene || type == SceneType.GameMain)
            CoroutineManagerMonoBehaviour.DoCoroutine(ChanageScene(type, plan));
    }

    IEnumerator<Wait> ChanageScene(SceneType type, BattlePlan? plan)
    {
        isChangeScene = true;
        var own = ++lastSwitch;
        using var steps = CoroutineManagerMonoBehaviour.Catch(Switch(type, plan), error => Recover(type, error));
        while (own == lastSwitch && steps.MoveNext())
            yield return steps.Current;
    }

    IEnumerator<Wait> Switch(SceneType type, BattlePlan? plan)
    {
        Stage.TimeScale = 1;
        var windows = UIManager.Instance;

        // One battle may lead into the next.
        if (!IsBattleScene())
            WayBack = windows.WayBack;
        windows.CloseAllUI();
        windows.Open<UI_LoadingProcessors>(loading => loading.LeadTo(plan));
        SoundManager.Instance.StopBGM();
        LeaveBattle();

        // The next battle needs no new scene; a restart of the game always does.
        if (type != sceneType || type == SceneType.GameMain)
        {
            var change = scenes!.Change(type switch { SceneType.GameMain => GameScenes.Start, SceneType.CityMain => GameScenes.City, _ => GameScenes.Battle });
            while (!change.IsDone)
            {
                if (change.HasFailed)
                    throw new InvalidOperationException($"The scene of {type} could not be built");
                ShowProgress(change.Progress * SceneShare);
                yield return Wait.EndOfFrame;
            }
        }

        sceneType = type;
        yield return Wait.EndOfFrame;
        ShowProgress(SceneShare);

        if (plan is not null)
        {
            foreach (var wait in SetUp(plan))
                yield return wait;
            ShowProgress(1);
            yield return Wait.NextFrame; // so that the full bar is seen
        }
        else
        {
            CachePoolManager.Instance.Clear();
            yield return Wait.EndOfFrame; // clearing up and building the screens would hold up one frame too long
            if (type == SceneType.CityMain)
                foreach (var wait in EnterCity())
                    yield return wait;
        }

        Arrived();

        // What was made for the new scene stays; sorting that out later would cost a frame in play.
        GC.Collect();
        windows.CloseUI(UITYPE.UI_Loading);
        isChangeScene = false;
        if (type != SceneType.CityMain)
            yield break;
        if (!initCiyMain)
            FirstCityEntry();
        CoroutineManagerMonoBehaviour.DoCoroutine(windows.ReadAhead());
    }

    IEnumerable<Wait> EnterCity()
    {
        // The server pushes the player's state after the avatar was selected; the city shows it from its first frame.
        var game = GameMain.Instance;
        foreach (var wait in Await(() => AClientApis.myAvatar is not null && game is { newPlayerInitia: true, isInitialization: true }, "the player's state"))
            yield return wait;

        OpenBattle.Report();
        Arrived();
        UIManager.Instance.OpenUIWindow(UITYPE.UI_CityMain);
        ShowProgress(1);
        yield return Wait.Seconds(1);
    }

    IEnumerable<Wait> SetUp(BattlePlan plan)
    {
        sceneObject = new Node("SceneAI", SceneRoot);
        var battle = mSceneAI = sceneObject.Add<SceneAI_BattleAuto>();
        battle.Begin(plan, BattleObjet!.Get<BattleComponent>() ?? BattleObjet.Add<BattleComponent>());
        return Await(() => battle.Fault is { } fault ? throw new InvalidOperationException("The battle could not be set up", fault) : battle.preLoadOver, "the battle's characters");
    }

    /// <summary>A battle that has begun cannot go on.</summary>
    internal void GiveUpBattle(Exception error) => Recover(sceneType, error);

    static IEnumerable<Wait> Await(Func<bool> condition, string what)
    {
        for (var end = Timers.Timer.RealTime + Patience; !condition();)
        {
            // Whoever has lost the link comes in when it is back, however late that is, and hears meanwhile why it takes so long.
            if (NetPromptManager.Instance.HasConnectingPrompt(LoginStartProcessor.Reconnect))
                end = Timers.Timer.RealTime + Patience;
            if (Timers.Timer.RealTime > end)
                throw new TimeoutException($"Waited too long for {what}");
            yield return Wait.EndOfFrame;
        }
    }

    void LeaveBattle()
    {
        if (mSceneAI.Exists())
            mSceneAI.CacheAllCharacter();
        sceneObject?.DestroyNow();
        (sceneObject, mSceneAI) = (null, null);
    }

    void Arrived()
    {
        var after = sceneChangeAfter;
        sceneChangeAfter = null;
        Stage.Guard(() => after?.Invoke(sceneType), $"arrival in {sceneType}");
    }

    void Recover(SceneType type, Exception error)
    {
        AOutput.LogError($"Switch to {type}: {error}");
        isChangeScene = false;
        sceneChangeAfter = null;
        Stage.Guard(LeaveBattle, $"end of {sceneType}");
        UIManager.Instance.CloseUI(UITYPE.UI_Loading);

        if (type == SceneType.GameMain)
        {
            // There is nowhere else to go.
            GameDialogs.Ask("App_SceneFailed", ("App_Retry", StartGameMain), ("App_Quit", CApplicationQuit.Quit));
            return;
        }

        if (type != SceneType.Battle || AClientApis.myAvatar is null)
        {
            GameMain.Instance.GameCancellation("App_SceneFailed");
            return;
        }

        sceneChangeAfter = static _ => GameDialogs.Ask("App_SceneFailed", ("CommonConfirm", null));
        Change(SceneType.CityMain);
    }

    /// <summary>Once after each login. One that fails neither holds up the others nor costs the player the city.</summary>
    void FirstCityEntry()
    {
        initCiyMain = true;
        foreach (var step in new Action[]
        {
            static () => AClientApis.OnChangeLanguage(GameMain.Instance.SystemLanguageName),
            static () => AClientApis.OnSetTrigger(ETriggers.FirstOpenIAPStore),
            static () => AClientApis.OnRequestYuanZhengInfo(),
            static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_NewPlayerGuide),
            static () => NewPlayerGuideManager.Instance.SetGuideInfo(),
            OpenBattle.TellEnd,
            static () => SdkPlugins.SetRoleData(),
            static () => CachePoolManager.Instance.Init(),
            CodeAhead.Compile,
            static () => PreventionIndulgeManager.Instance.Init(),
            static () => RedTipsManager.Instance.Init(),
            static () => SdkPlugins.SupplementOrder(),
            static () => LuaManager.Instance.CallFunction("OnInitSystem"),
            static () => GameMain.Instance.LastLoginAvatarId = AClientApis.myAvatar?.AvatarID ?? "",
            static () => AClientApis.OnChatHistory(PktChat.EChannel.ERealtime),
            static () => BackgroundDownloaManager.Instance.DownLoadAllAssets(),
        })
            Stage.Guard(step, "first entry into the city");
    }

    static void ShowProgress(float progress) => UIManager.Instance.GetUIScript<UI_LoadingProcessors>()?.SetSliderVlaue(progress);
}
