using Client.Api;
using Engine.Motion;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using ServerInfo = Client.Startup.Login.ServerInfo;

namespace Client.App;

/// <summary>Everything about the present sign-in. Outlives a restart of the game.</summary>
public sealed partial class GameMain : Singleton<GameMain>
{
    const int AuditRow = 17;

    /// <summary>Key of what the player is told once the game has started.</summary>
    internal string? restartReason { get; set; }

    /// <summary>The running features; null until the game has started.</summary>
    public ModuleList? moduleList { get; private set; }

    /// <summary>Loads the tables while the player waits; set before the first scene.</summary>
    public TableManager? tableManager { get; set; }

    public Channel channel { get; set; } = Channel.AppleUSA;

    public string serverListUrl { get; set; } = "http://127.0.0.1:7802/servers";
    public string serverChannel { get; set; } = "";

    /// <summary>Shows servers and texts that are not for players.</summary>
    public bool testVersion { get; set; }

    /// <summary>The chosen server's front end.</summary>
    public string ip { get; set; } = "127.0.0.1";
    public string port { get; set; } = "7801";

    public ServerList? serverList { get; set; }
    public ServerInfo? serverInfo { get; set; }
    public string serverName { get; set; } = "";
    public string curSelectServerId { get; set; } = "";

    /// <summary>What the platform's login handed over.</summary>
    public string id { get; set; } = "";
    public string token { get; set; } = "";
    public string parameter { get; set; } = "";
    public string parameter2 { get; set; } = "";

    /// <summary>The account's name for plain and guest logins.</summary>
    public string userName { get; set; } = "";

    /// <summary>The avatar's name.</summary>
    public string username { get; set; } = "";
    public string avatarID { get; set; } = "";
    public List<AvatarInfo> mAvatarsList { get; set; } = [];

    /// <summary>The opening story is due.</summary>
    public bool isNewAccount { get; set; }

    /// <summary>The player's level rose in a battle; shown with its result.</summary>
    public bool isShowPlayerPanel { get; set; }

    /// <summary>The level that the player had when a new one was celebrated last. All that came since is celebrated together.</summary>
    public int? LevelBefore { get; set; }

    /// <summary>What the city needs has arrived since the login.</summary>
    public bool newPlayerInitia { get; set; }
    public bool loginAwardInitia { get; set; }
    public bool isInitialization { get; set; }

    /// <summary>Half the time that the last heartbeat took, in milliseconds.</summary>
    public long heartbeatDelay { get; set; }

    /// <summary>Hides what has not been approved yet.</summary>
    public bool mAuditMode { get; private set; }

    /// <summary>Starts the features as soon as the tables are loaded. If that fails the player may try again or leave.</summary>
    public IEnumerator<Wait> StartGame() => CoroutineManagerMonoBehaviour.Catch(StartFeatures(), error =>
    {
        AOutput.LogError($"Start: {error}");
        GameDialogs.Ask("App_StartFailed", ("App_Retry", () => GameCancellation()), ("App_Quit", CApplicationQuit.Quit));
    });

    IEnumerator<Wait> StartFeatures()
    {
        ANetInit.Init();
        ResourcesManager.Instance.Init();
        while (!tableManager!.TableIsInitialization)
            yield return Wait.EndOfFrame;

        moduleList?.RemoveAll();
        moduleList = new();
        if (GameTables.Current.GameConfig.GetElement(AuditRow) is { } row)
            mAuditMode = typeParser.intParse(row.Value) == 1;

        AOutput.Log("Loading scripts");
        LuaManager.Instance.Init();
        UIManager.Instance.Open<UI_NoticeProcessors>(static notice => notice.Await());
        SoundManager.Instance.PlayBGM("Game/Sound/BGS/StartGame");
        if (restartReason is { } reason)
            GameDialogs.Ask(reason, ("CommonConfirm", null));
        restartReason = null;

        // Nobody shall spend an evening on a captain who cannot come back.
        if (Store.IsNew)
            GameDialogs.Ask("App_AccountUnsaved", ("CommonConfirm", null));
    }

    /// <summary>Back to the login screen.</summary>
    public void LoginOut()
    {
        MyLocalNotification.ReSendNotification();
        if (channel == Channel.HuaWei)
            RuntimePlugin.CallFunctionNoReturn("hideSmallWindow");
        // Also from the opening story: the next login must not find this one's avatar.
        if (AClientApis.myAvatar is not null || SceneManager.Instance is { sceneType: not (SceneType.None or SceneType.GameMain) } or { isChangeScene: true })
        {
            GameCancellation();
            return;
        }

        Disconnect();
        UIManager.Instance.CloseAllUI();
        UIManager.Instance.OpenUIWindow(UITYPE.UI_Login);
    }

    /// <summary>
    /// Takes the game down and starts it afresh. Everything is gone before the new start scene begins; the frame loop goes
    /// on until that scene brings its own.
    /// </summary>
    /// <param name="reason">Key of what the player is told afterwards.</param>
    public void GameCancellation(string? reason = null)
    {
        restartReason = reason;
        moduleList?.RemoveAll();
        moduleList = null;
        Disconnect();

        // What panels were showing ends with them, and may still look at the player.
        UIManager.Instance.CleraAllData();
        AClientApis.myAvatar = null;
        (isInitialization, newPlayerInitia, loginAwardInitia) = (false, false, false);
        (isShowPlayerPanel, LevelBefore) = (false, null);
        Modules.DataManager.Instance.CleraAllData();
        RedTipsManager.Instance.ClearAll();
        NewPlayerGuideManager.Instance.Stop();
        CachePoolManager.Instance.ClearAll();

        SceneManager.Instance.initCiyMain = false;
        SceneManager.Instance.StartGameMain();
    }

    /// <summary>Shows the opening story, whose end leads into the city.</summary>
    public void StartCartoon()
    {
        if (!UIManager.Instance.OpenUIWindow(UITYPE.UI_StartCartoon))
            EnterScene();
        isNewAccount = false;
    }

    static void Disconnect()
    {
        AConnections.Instance.Gateway.OnDisconnect(true);
        Timers.Timer.ClearAll();
        NetPromptManager.Instance.Initialize();
    }
}
