using Client.Api;
using Client.Modules;
using Client.Ui.Pve;
using Engine.Scene;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Gallery;

/// <summary>The city with its main screen as a player in the middle of the game sees it, without a server.</summary>
public sealed class CityGallery(string package, string? editedLayouts)
{
    static readonly (string Name, int Hour, float From)[] Views = [("day", 12, 0.5f), ("evening", 19, 0.5f), ("night", 23, 0.5f), ("left", 12, 0), ("right", 12, 1)];

    /// <summary>Pictures at different hours and from different places.</summary>
    public void Draw(string folder, int width = (int)Screen.Width, int height = (int)Screen.Height) => TrialGame.Run("Halyard: city", package, editedLayouts, host =>
    {
        var stage = host.Stage;
        stage.Failed = (error, where) => throw new InvalidOperationException(where, error);
        Enter(stage);
        Directory.CreateDirectory(folder);
        foreach (var (language, ending) in new[] { (LanguageManager.English, "en"), (LanguageManager.Chinese, "zh") })
            foreach (var (name, hour, from) in Views)
            {
                LanguageManager.ChangeLanguage(language);
                ApiDateTime.Clock = new(new FixedHour(hour));
                Open(stage);
                CityCamera.Instance.SetPathPercentHorizontal(from);
                CityCamera.Instance.UpdateMainItem();
                for (var i = 0; i < 180; i++)
                    stage.Step(1 / 30f);
                File.WriteAllBytes(Path.Combine(folder, $"City-{name}.{ending}.png"), host.TakePicture(width, height));
            }

        host.Exit();
    });

    /// <summary>Opens the city with its main screen for a sample player.</summary>
    public static void Enter(Stage stage)
    {
        Prepare();
        Open(stage);
    }

    /// <summary>Brings the tables and a player.</summary>
    public static void Prepare()
    {
        GameMain.Instance.tableManager!.Initialize(LanguageManager.systemLanguage);
        UIManager.Instance.Initialize();
        AClientApis.myAvatar = SampleAvatar();
        DataManager.Instance.pveStageData.pktArenaInfo = new() { avatarName = "Thora Windlass", headImage = "hask", headImageBorder = "HeadFrame_8", bracket = (int)EBracket.SaWW10000 };
    }

    static void Open(Stage stage)
    {
        UIManager.Instance.CloseAllUI();
        stage.Root.Find(GameScenes.City)?.DestroyNow();
        CityScene.Build(new Node(GameScenes.City, stage.Root) { SiblingIndex = 0 });
        UIManager.Instance.OpenUIWindow(UITYPE.UI_CityMain);

        // Panels are shown a frame after they were built.
        stage.Step(0);
        stage.Step(0);
    }

    static AAvatarClient SampleAvatar()
    {
        var avatar = new AAvatarClient(new GameRules(new AItemDataManager(GameTables.Current, ApiDateTime.Clock), ApiDateTime.Clock))
        {
            AvatarID = "1", AvatarName = "Captain Marlow", HeadImage = "wren", HeadImageBorder = "HeadFrame_8",
        };
        foreach (var (parameter, value) in new[] { (ParamNameDefs.Level, 16), (ParamNameDefs.VipLevel, 2), (ParamNameDefs.Energy, 118), (ParamNameDefs.Exp, 700), (ParamNameDefs.Gold, 1_280_000), (ParamNameDefs.Money, 4650) })
            avatar.SetParamValue(parameter, value, false);
        return avatar;
    }

    sealed class FixedHour(int hour) : TimeProvider
    {
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
        public override DateTimeOffset GetUtcNow() => new(2026, 6, 10, hour, 0, 0, TimeSpan.Zero);
    }
}
