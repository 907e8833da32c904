using Client.App;
using Client.Ui.Core;
using Engine.Scene;

namespace Client.Startup;

/// <summary>Prepares the files of this device and starts the game, then removes itself.</summary>
public sealed class UpdateManager : Component
{
    protected override void Started()
    {
        var game = GameMain.Instance;
        if (game.SystemLanguage < 0)
            game.SystemLanguage = LanguageManager.systemLanguage;
        LanguageManager.systemLanguage = game.SystemLanguage;
        ResourcesManager.Instance.finalFileMd5.Load();
        game.tableManager!.Start(game.SystemLanguage);
        CoroutineManagerMonoBehaviour.DoCoroutine(game.StartGame());
        Node.Destroy();
    }
}
