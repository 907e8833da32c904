using Client.Api;
using Engine.Scene;
using Game.Tests.Startup;
using Shared.Model;
using Shared.Tables;
using Shared.Util;
using Testing;
using Xunit;

namespace Game.Tests.App;

/// <summary>The whole client without a window, on a device of its own and with web services of its own. Errors of the log are kept.</summary>
sealed class TestGame : IDisposable
{
    /// <summary>Guide status of players who need no greeting.</summary>
    const int KnowsTheCity = 100_000;

    readonly string folder;
    readonly bool ownsFolder;
    readonly TestWeb? ownWeb;

    /// <param name="device">Keeps files from one run to the next.</param>
    /// <param name="web">Goes on when the game ends.</param>
    public TestGame(string? device = null, TestWeb? web = null)
    {
        ownWeb = web is null ? web = new() : null;
        ownsFolder = device is null;
        folder = device ?? Directory.CreateTempSubdirectory("device").FullName;
        Singletons.Clear();
        AClientApis.myAvatar = null;
        AOutput.Instance.RegistOutputDel((line, level) =>
        {
            lock (Errors)
                (level == ELogLevel.Error ? Errors : Lines).Add(line);
        });
        Client = new(Stage, BuiltPackage.Folder, folder);

        // Somebody may play on this machine meanwhile, and the usual port is theirs.
        GameMain.Instance.port = "1";
        var platform = RuntimePlugin.Host!;
        RuntimePlugin.Host = (function, args) => args is ["com.zor.game.configurl"] ? $"{web.Address}/config" : platform(function, args);
    }

    public Stage Stage { get; } = new();
    public ClientGame Client { get; }
    public List<string> Errors { get; } = [];
    public List<string> Lines { get; } = [];
    public string Folder => folder;

    public static UIManager Windows => UIManager.Instance;

    /// <summary>
    /// Shows the start scene and waits for the features. What follows, up to the login, belongs to whoever has brought the web services;
    /// otherwise it is over as well, as the wait for their answers lies in front of all screens and keeps the pointer off.
    /// </summary>
    public TestGame Start()
    {
        Client.Start();
        Until(() => GameMain.Instance.moduleList is not null && (ownWeb is null || (GameMain.Instance.serverInfo is not null && !Windows.IsOpen(UITYPE.UI_Connect))));
        return this;
    }

    /// <summary>As the server would let the player in.</summary>
    public void EnterCity()
    {
        LogIn("7");
        GameMain.Instance.EnterScene();
        Until(() => !SceneManager.Instance.isChangeScene);
    }

    public static void LogIn(string avatar)
    {
        AClientApis.myAvatar = new AAvatarClient(new GameRules(new AItemDataManager(GameTables.Current, ApiDateTime.Clock), ApiDateTime.Clock)) { AvatarID = avatar };
        AClientApis.myAvatar.SetParamValue(ParamNameDefs.NewCommerStatus, KnowsTheCity, false);
        (GameMain.Instance.newPlayerInitia, GameMain.Instance.isInitialization) = (true, true);
    }

    /// <summary>How many of such a sound are playing.</summary>
    public static int Heard(string sound) => SoundManager.Instance.Node.Children.Count(node => node.Name == $"SE_Game/Sound/SE/{sound}");

    public void Step(int frames = 1)
    {
        for (; frames > 0; frames--)
            Stage.Step(1 / 30f);
    }

    /// <summary>Frames pass much faster here than in play, but what a new scene needs is loaded beside them and may be waited for only so long.</summary>
    public void Until(Func<bool> condition)
    {
        for (var start = Environment.TickCount64; !condition(); Thread.Sleep(SceneManager.Instance.isChangeScene ? 5 : 0))
        {
            if (Environment.TickCount64 - start > 20_000)
                throw new TimeoutException(string.Join('\n', Errors.Concat(Lines).TakeLast(30)));
            Step();
        }
    }

    public void Dispose()
    {
        Client.Dispose();
        ownWeb?.Dispose();
        if (ownsFolder)
            Directory.Delete(folder, recursive: true);
        Assert.DoesNotContain(Errors, static error => error.StartsWith("Event ", StringComparison.Ordinal));
    }
}
