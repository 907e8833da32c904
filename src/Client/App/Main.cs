using Engine.Scene;
using Shared.Tables;
using Shared.Util;

namespace Client.App;

/// <summary>The root of the running game: what has to be done once at its start, and in every frame.</summary>
public sealed class Main : Component
{
    static Main? current;

    /// <summary>A build for testers: set in the package.</summary>
    public static bool TestVersion { get; set; }

    /// <summary>Off, the game shows its package as it was installed.</summary>
    public static bool isAssetBundle { get; set; } = true;

    /// <summary>Replaces the root of an earlier start, whose frames went on until now.</summary>
    internal static void Restart()
    {
        if (current.Exists())
            current.Node.DestroyNow();
        current = new Node(nameof(Main), CoroutineManagerMonoBehaviour.Stage.Root).Add<Main>();
    }

    protected override void Created()
    {
        var channel = RuntimePlugin.CallFunctionReturnString("readMetaData", "com.zor.game.channel");
        AOutput.Log($"com.zor.game.channel ::{channel}");
        GameMain.Instance.channel = ReadChannel(channel);
        SdkPlugins.InitSdk();
        GameCommon.SetUrlPath();

        // Each on its own: one that fails holds up none of the others.
        foreach (var step in new Action<Time>[]
        {
            Timers.Timer.Update,
            static _ => GameMain.Instance.moduleList?.OnUpdate(),
            TellOfPresses,
            static time => NetPromptManager.Instance.Update(time.Unscaled),
            static time => BackgroundDownloaManager.Instance.OnUpdate(time.Unscaled),
            static _ => RedTipsManager.Instance.OnUpdate(),
            static time => PreventionIndulgeManager.Instance.Update(time.Unscaled),
        })
            Own(Stage.On(FramePhase.Root, step));

        var keyboard = Stage.Keyboard;
        keyboard.Back += GoBack;
        Own(new Subscription(() => keyboard.Back -= GoBack));
    }

    /// <summary>By name or number; builds without one are for testers.</summary>
    internal static Channel ReadChannel(string text) => Enum.TryParse<Channel>(text, out var channel) ? channel : Channel.AndroidTest;

    void TellOfPresses(Time time)
    {
        if (Stage.Pointer.IsDown)
            ModuleEventManager.DispatchEvent(new ClickScreenEvent());
    }

    static void GoBack()
    {
        if (UIManager.Instance.UIController is not null && !UIManager.Instance.GoBack())
            PluginNotify.QuitGameEvent();
    }
}
