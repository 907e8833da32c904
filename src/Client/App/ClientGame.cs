using Client.Api;
using Client.Ui;
using Engine.Assets;
using Engine.Motion;
using Engine.Scene;
using Shared.Net;
using Shared.Util;

namespace Client.App;

/// <summary>
/// The client as a whole, with a window or without. There is one at a time in a process; when it is disposed of nothing of
/// it stays behind, and the next one begins afresh.
/// </summary>
public sealed class ClientGame : IDisposable
{
    /// <summary>How often changed settings are written while the game runs.</summary>
    const float SaveEvery = 5;
    const string Click = "diananniu";

    readonly FileSource package;
    readonly AssetBundles bundles;
    readonly InterfaceKit kit;
    readonly Settings settings;
    readonly IDisposable saving;
    float untilSave = SaveEvery;
    bool isDeviceFull;

    /// <param name="packagePath">Folder or archive of the game's files.</param>
    /// <param name="folder">Where downloads and settings of this device lie.</param>
    /// <param name="editedLayouts">Where people edit layouts, to see changes at once.</param>
    public ClientGame(Stage stage, string packagePath, string folder, string? editedLayouts = null)
    {
        Stage = stage;
        stage.Failed = static (error, where) => AOutput.LogError($"{where}: {error}");
        CApplicationQuit.bQuited = false;
        CoroutineManagerMonoBehaviour.Init(stage);
        (RuntimeCommon.streamPath, RuntimeCommon.locaPackPath, RuntimeCommon.cachePath) = (packagePath, Path.Combine(folder, "downloads"), Path.Combine(folder, "cache"));
        RuntimePlugin.Host = new DesktopPlatform(stage).Answer;
        MyLocalNotification.ResetNotificationChannel();
        PlayerPrefsManager.Store = settings = new(folder, AOutput.LogError);
        if (settings.IsLost)
            GameMain.Instance.restartReason = "App_SettingsLost";

        var resources = ResourcesManager.Instance;
        package = FileSource.Package(packagePath);
        bundles = new(name => Main.isAssetBundle ? resources.finalFileMd5.OpenChecked(name) ?? package.Open(name) : null, AOutput.LogError);
        var assets = new AssetStore(stage, resources.finalFileMd5, bundles, package);
        kit = new(stage, assets, editedLayouts);
        resources.Attach(assets, bundles, package, kit.Layouts);
        UIManager.Instance.Attach(stage, kit);
        stage.PlaySound = static name => SoundManager.StaticPlaySE($"Game/Sound/SE/{(name == "click" ? Click : name)}");
        GameMain.Instance.tableManager = new(file => assets.Open(file) ?? throw new FileNotFoundException(file), LanguageManager.Initialize, package.Open);

        Scenes = new(stage, assets);
        GameScenes.AddTo(Scenes);
        SceneManager.Instance.Attach(Scenes);
        saving = stage.On(FramePhase.EndOfFrame, Save);

        // Takes a tenth of a second, which is there while the files are brought up to date.
        _ = Task.Run(LuaTypes.Register);
    }

    public Stage Stage { get; }
    public Scenes Scenes { get; }

    /// <summary>Shows the start scene, from which everything else follows.</summary>
    public void Start()
    {
        Node? title = null;
        Stage.Guard(() => title = GameScenes.AddTitle(Stage.Root), "the first picture");
        var change = Scenes.Change(GameScenes.Start);
        Stage.Routines.Start(Watch());
        IEnumerator<Wait> Watch()
        {
            yield return Wait.Until(() => change.IsDone || change.HasFailed);
            title?.Destroy();
            if (change.HasFailed)
                GameDialogs.Ask("App_StartFailed", ("App_Retry", Start), ("App_Quit", CApplicationQuit.Quit));
        }
    }

    public void Dispose()
    {
        GameMain.Instance.moduleList?.RemoveAll();
        UIManager.Instance.CleraAllData();
        foreach (var node in Stage.Root.Children.ToArray())
            node.DestroyNow();
        Timers.Timer.ClearAll();
        LuaManager.Instance.Close();
        saving.Dispose();
        SaveSettings();
        kit.Dispose();
        bundles.Dispose();
        package.Dispose();
        AConnections.Instance.Dispose();

        MonoInstancePool.Clear();
        ModuleEventManager.Clear();
        NetPromptManager.ClearProtTrigger();
        CoroutineManagerMonoBehaviour.Clear();
        AClientApis.myAvatar = null;
        PlayerPrefsManager.Store = new();
        Singletons.Clear();
    }

    /// <summary>The game goes to the background, from which it may never return.</summary>
    public void Pause()
    {
        SaveSettings();
        MyLocalNotification.ReSendNotification();
    }

    public void Resume() => MyLocalNotification.ResetNotificationChannel();

    void Save(Time time)
    {
        if ((untilSave -= time.Unscaled) > 0 && !settings.IsUrgent)
            return;
        (untilSave, settings.IsUrgent) = (SaveEvery, false);
        SaveSettings();
    }

    /// <summary>Tries again with the next change if the device is full; the player hears of it once.</summary>
    void SaveSettings()
    {
        try
        {
            var hadNoAccount = settings.IsNew;
            settings.Save();
            isDeviceFull = false;
            if (!hadNoAccount || settings.IsNew || GameMain.Instance.moduleList is null)
                return;
            GameCommon.Withdraw(LanguageManager.GetValue("App_AccountUnsaved"));
            GameCommon.Tell("App_AccountSaved", TipsType.Reward);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            if (isDeviceFull || GameMain.Instance.moduleList is null)
                return;
            isDeviceFull = true;
            AOutput.LogError(error.Message);
            GameCommon.Refuse("App_DeviceFull");
        }
    }
}
