using Client.App;
using Client.Ui.Core;

namespace Client.Startup;

/// <summary>What the platform asks of the game.</summary>
public static partial class PluginNotify
{
    /// <summary>The player pressed the back key.</summary>
    public static void QuitGameEvent() => GameCommon.OpenSecondUI(
        LanguageManager.GetValue("QuitGame_Tips01"), LanguageManager.GetValue("CommonPrompt"),
        [new("CommonConfirm", CApplicationQuit.Quit), new("CommonCancel")], onTop: true);
}
