using System.Security.Cryptography;
using System.Text;
using Game.Tests.Startup;
using Testing;
using Xunit;
using ServerInfo = Client.Startup.Login.ServerInfo;

namespace Game.Tests.App;

/// <summary>What stays on the player's device from one run to the next.</summary>
public sealed class DeviceTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("device").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    string Put(string name, string content)
    {
        var path = Path.Combine(folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, content);
        return Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(content)));
    }

    [Fact]
    public void Settings_belong_to_avatar_mode_and_team()
    {
        using (new TestGame(folder))
        {
            PlayerPrefsManager.SetAvatarInt("PveTrain", 1);
            Assert.False(PlayerPrefsManager.HasAvatarKey("PveTrain"));
            Assert.Equal([0, 0, 0, 0, 0, 0], PlayerPrefsManager.OnGetHeroQueue("Pvp", 2));

            TestGame.LogIn("1001");
            PlayerPrefsManager.OnSetHeroQueue("Pvp", 2, [5, 0, 7, 0, 0, 9]);
            PlayerPrefsManager.OnSetHeroesSkillQueue([new() { heroID = 3, skillID = 30, bCombo = 1 }, new() { heroID = 4, skillID = 40, type = 2 }], "Pvp", 2);
            PlayerPrefsManager.SetHeroesSkillsQueueEnabled("Pvp", 2, true);
            PlayerPrefsManager.OnSetCodition("Pvp", []);
            Assert.Equal("5|0|7|0|0|9", PlayerPrefsManager.GetString("PvpHeroQueue:1001:2", ""));
            Assert.Equal("3:30:1:0,4:40:0:2", PlayerPrefsManager.GetString("PvpSkillsQueue:1001:2", ""));
            Assert.Equal(12, PlayerPrefsManager.OnGetSuperSkillID("Pvp", 12));
        }

        using (new TestGame(folder))
        {
            TestGame.LogIn("1002");
            Assert.False(PlayerPrefsManager.IsHeroesSkillsQueueEnabled("Pvp", 2));
            TestGame.LogIn("1001");
            Assert.True(PlayerPrefsManager.IsHeroesSkillsQueueEnabled("Pvp", 2));
            Assert.Equal([5, 0, 7, 0, 0, 9], PlayerPrefsManager.OnGetHeroQueue("Pvp", 2));
            Assert.Equal([3, 4], PlayerPrefsManager.OnGetHeroesSkillsQueue("Pvp", 2).Select(entry => entry.heroID));
            Assert.Empty(PlayerPrefsManager.OnGetCodition("Pvp"));
        }
    }

    [Fact]
    public void Logins_are_remembered_for_each_server()
    {
        using var game = new TestGame(folder);
        var main = GameMain.Instance;
        main.LastLoginAvatarId = "lost";
        main.serverInfo = new ServerInfo("Server_1", "1", "127.0.0.1:7801");
        main.LastLoginAvatarId = "7";
        main.SystemLanguage = 10;
        main.SystemLanguage = -1;
        main.serverInfo = main.serverInfo with { id = "2" };
        Assert.Equal(("", "English", true), (main.LastLoginAvatarId, main.SystemLanguageName, main.GetUserProtocolState));
        main.serverInfo = main.serverInfo with { id = "1" };
        Assert.Equal("7", main.LastLoginAvatarId);
    }

    /// <summary>Names come from a server and become paths.</summary>
    [Fact]
    public void File_lists_are_read_with_care()
    {
        var list = Path.Combine(folder, "list.txt");
        File.WriteAllText(list, "a=1=2\n\nb=3\nc\\d= 4 =5\r\n../out=6=7\n/etc/x=8=9\n..\\up=1=1");
        var table = new OrderedDictionary<string, DownloadFileInfo>();
        RuntimeCommon.LoadFileMd5(list, table);
        Assert.Equal([new("a", "1", "2", "a"), new("c/d", "4", "5", "c\\d")], table.Values);
    }

    [Fact]
    public void An_interrupted_write_keeps_the_old_list()
    {
        using (new TestGame(folder))
        {
            var files = ResourcesManager.Instance.finalFileMd5;
            files.Add(new("x", "m1", "s1", "x"));
            files.Add(new("y", "m2", "s2", "y"));
            RuntimeCommon.SaveFileList();
        }

        Assert.Equal("x=m1=s1\ny=m2=s2", File.ReadAllText(Path.Combine(folder, "downloads/files.txt")));
        File.WriteAllText(Path.Combine(folder, "downloads/files.txt.new"), "x=m1");
        using (new TestGame(folder))
        {
            ResourcesManager.Instance.finalFileMd5.Load();
            Assert.Equal(["x", "y"], ResourcesManager.Instance.finalFileMd5.All.Select(file => file.name));
        }
    }

    /// <summary>Several threads read assets, and no update fetches again what the record still names.</summary>
    [Fact]
    public void Downloads_that_are_gone_are_all_forgotten_at_once()
    {
        using var game = new TestGame(folder);
        var files = ResourcesManager.Instance.finalFileMd5;
        for (var round = 0; round < 20; round++)
        {
            string[] names = ["a", "b", "c", "d"];
            foreach (var name in names)
                files.Add(new(name, "m", "s", name));
            files.Save();
            Parallel.ForEach(names, name => Assert.Null(files.Open(name)));
            Assert.Equal("", File.ReadAllText(Path.Combine(folder, "downloads/files.txt")));
        }
    }

    /// <summary>The game goes on, and keeps what it could not write for when there is room.</summary>
    [Fact]
    public void Players_hear_of_settings_that_are_lost_or_cannot_be_saved()
    {
        Put("settings.json", "{");
        using var game = new TestGame(folder).Start();
        Assert.True(UIManager.Instance.IsOpen(UITYPE.UI_SecondConfirm));

        var obstacle = Directory.CreateDirectory(Path.Combine(folder, "settings.json.new", "full")).Parent!;
        PlayerPrefsManager.SetInt("Volume", 3);
        game.Client.Pause();
        Assert.True(UIManager.Instance.IsOpen(UITYPE.UI_FunctionTip));
        obstacle.Delete(recursive: true);
        game.Client.Pause();
        Assert.Contains("Volume", File.ReadAllText(Path.Combine(folder, "settings.json")));
    }

    /// <summary>Nobody could play their captain again.</summary>
    [Fact]
    public void Players_hear_at_once_that_their_new_account_cannot_be_saved()
    {
        var obstacle = Directory.CreateDirectory(Path.Combine(folder, "settings.json.new", "full")).Parent!;
        using (var game = new TestGame(folder).Start())
        {
            Assert.Equal(LanguageManager.GetValue("App_AccountUnsaved"), UIManager.Instance.GetUIScript<UI_SecondConfirm>()?.Content.Text);
            obstacle.Delete(recursive: true);
            game.Client.Pause();
            Assert.True(UIManager.Instance.IsOpen(UITYPE.UI_FunctionTip));
        }

        var account = SdkPlugins.openUDID;
        using (new TestGame(folder).Start())
            Assert.Equal((account, false), (SdkPlugins.openUDID, UIManager.Instance.IsOpen(UITYPE.UI_SecondConfirm)));
    }

    /// <summary>Someone may have cleaned up the folder; the game must still start, and the next update bring the file again.</summary>
    [Fact]
    public void A_listed_file_that_is_gone_is_taken_from_the_package()
    {
        using var web = new TestWeb();
        web.Offer("tables/GameConfig.txt", File.ReadAllBytes(Path.Combine(BuiltPackage.Folder, "assets/tables/GameConfig.txt")));
        using (new TestGame(folder, web).Start())
            File.Delete(Path.Combine(folder, "downloads/tables/GameConfig.txt"));
        using var game = new TestGame(folder, web).Start();
        Assert.Contains(game.Errors, error => error.Contains("tables/GameConfig.txt", StringComparison.Ordinal));
        Assert.Equal("", File.ReadAllText(Path.Combine(folder, "downloads/files.txt")));
    }

    /// <summary>Two heroes and a scene share a file, which comes damaged at first.</summary>
    [Fact]
    public void Files_fetched_later_count_once_they_are_all_there()
    {
        static string Entry(string name) => $"{name}={RuntimeCommon.GetMD5FromString(name)}=2";
        using var web = new TestWeb();
        web.Offer("assetsrelation.json", $$"""{"heroInfoTable":[{"heroid":90001,"modelInfo":"{{Entry("a.txt")}}","skillInfo":"{{Entry("b.txt")}}"},{"heroid":90002,"modelInfo":"{{Entry("b.txt")}}","skillInfo":"../c.txt=0=1"}],"sceneTexInfoTable":[{"sceneId":3,"sceneTexInfo":"{{Entry("b.txt")}}"}]}""");
        using var game = new TestGame(folder, web).Start();
        var (assets, downloads) = (ResourcesManager.Instance, BackgroundDownloaManager.Instance);
        Assert.Equal((false, true, 4), (assets.HeroIsExistence(90001), assets.HeroIsExistence(10003), downloads.needDownLoadSize));
        Assert.Equal((false, true), (assets.SceneIsExistence(3), assets.SceneIsExistence(4)));

        web["/files/ReserveRes/a.txt"] = "a.txt";
        web["/files/ReserveRes/b.txt"] = "damaged on the way";
        game.EnterCity();
        Assert.True(downloads.isDownLoading);
        UI_BackGroundDownLoad.Begin();
        game.Until(() => web.Asked.Count(path => path.EndsWith("b.txt", StringComparison.Ordinal)) == 2);
        Assert.False(File.Exists(Path.Combine(folder, "downloads/b.txt")));

        web["/files/ReserveRes/b.txt"] = "b.txt";
        game.Until(() => UIManager.Instance.GetUIScript<UI_BackGroundDownLoad>() is { confirmButton.Node.Active: true });
        Assert.Equal("b.txt", File.ReadAllText(Path.Combine(folder, "downloads/b.txt")));
        Assert.Equal([90001, 90002], assets.downloadAssetsTable.existHeroList);
        Assert.True(assets.SceneIsExistence(3) && downloads.isAllComplete);
        Assert.Equal(3, File.ReadAllLines(Path.Combine(folder, "downloads/files.txt")).Length);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Downloaded_scripts_run_only_as_announced(bool isGenuine)
    {
        using var web = new TestWeb();
        web.Offer("lua/main.txt", "print('from outside')");
        using (new TestGame(folder, web).Start())
        {
        }

        if (!isGenuine)
            Put("downloads/lua/main.txt", "print('from outside')  ");
        using var game = new TestGame(folder, web).Start();
        Assert.Equal(isGenuine, game.Lines.Contains("from outside"));
    }

    [Fact]
    public void Volumes_are_kept_within_their_range()
    {
        using (var game = new TestGame(folder))
        {
            var sound = SoundManager.Instance;
            sound.seVolume = 0.6f;
            Assert.Equal((0.5f, 0.5f, 1f), (sound.bgmVolume, sound.seVolume, sound.bgsVolume));
            (sound.isSoundOn, sound.isSoundOn) = (false, true);
            Assert.Equal((0.5f, 0.5f), (sound.bgmVolume, sound.seVolume));
            (sound.bgmVolume, sound.seVolume) = (1.5f, 0);
            sound.PlayBGM("Game/Sound/BGS/CityMain");
            Assert.True(sound.IsPlayingBGM("CityMain"));
            Assert.Null(sound.PlaySE("Game/Sound/nothing"));
            Assert.NotNull(sound.PlaySE("Game/Sound/BattleSE/punch"));
            Assert.Same(sound.PlaySE("Game/Sound/BattleSE/punch"), sound.PlaySE("Game/Sound/BattleSE/punch"));
            sound.StopBGS();
            Assert.False(sound.IsPlayingBGM("CityMain"));
        }

        using (new TestGame(folder))
            Assert.Equal((1f, 0f), (SoundManager.Instance.bgmVolume, SoundManager.Instance.seVolume));
    }
}
