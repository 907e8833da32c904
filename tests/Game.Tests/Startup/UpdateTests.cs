/*
 * Runs the game's start against a local web server and a temporary device folder, and checks what
 * ends up downloaded, recorded and shown. A test first shapes the server's answers through web,
 * then starts a TestGame on the folder; a second game on the same folder plays the next start with
 * what the first one left. Where a start is to halt, the test calls Client.Start itself, steps the
 * game until the update view asks its question, and may mend the cause and click to go on. A few
 * tests need no game and call the helpers for versions, languages and addresses directly.
 */
using System.Globalization;
using System.Net;
using System.Text;
using Game.Tests.App;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Startup;

public sealed class UpdateTests : IDisposable
{
    /// <summary>
    /// Offered with folder and extension, but loaded by Greeting as plain "greeting".
    /// </summary>
    const string Script = "lua/greeting.txt";

    /// <summary>
    /// xUnit builds a new instance for each test case, so the server and the device folder start
    /// out fresh every time.
    /// </summary>
    readonly TestWeb web = new();
    readonly string device = Directory.CreateTempSubdirectory("device").FullName;

    string Downloads => Path.Combine(device, "downloads");

    public void Dispose()
    {
        web.Dispose();
        Directory.Delete(device, recursive: true);
    }

    TestGame NewGame() => new(device, web);

    /// <summary>
    /// Single throws if there is no update view or more than one, so call this only once
    /// AwaitQuestion has returned.
    /// </summary>
    static ResourcesUpdateUI View => SceneManager.Instance.SceneRoot!.AllBelow<ResourcesUpdateUI>().Single();

    /// <summary>
    /// The scene root and the view may not exist yet while the game starts, so both may be null
    /// here and simply count as "not asked yet".
    /// </summary>
    static void AwaitQuestion(TestGame game) => game.Until(() => SceneManager.Instance.SceneRoot?.AllBelow<ResourcesUpdateUI>().SingleOrDefault() is { confirmationObject.Active: true });

    static string? Greeting => RuntimeCommon.GetLuaBuffer("greeting") is { } script ? Encoding.UTF8.GetString(script) : null;

    [Fact]
    public void Changed_files_are_fetched_once_and_used()
    {
        web.Offer(Script, "ahoy");
        using (var game = NewGame().Start())
            Assert.Equal("ahoy", Greeting);

        // Forgets the requests of the first start, so that the check below sees only those of the
        // second.
        web.Asked.Clear();
        using (var game = NewGame().Start())
            Assert.Equal("ahoy", Greeting);
        // The list still names the same MD5, so the copy on the device has to do.
        Assert.DoesNotContain($"/files/{Script}", web.Asked);

        // Offer appends to the list. Without emptying it first, the script would stand there
        // twice, with the old and the new MD5.
        web["/files/files.txt"] = "";
        web.Offer(Script, "ahoy again");
        using (var game = NewGame().Start())
            Assert.Equal("ahoy again", Greeting);
    }

    [Fact]
    public void No_proxy_stands_between_the_game_and_a_server_on_the_same_machine()
    {
        var system = HttpClient.DefaultProxy;
        // The default proxy belongs to the whole process, so the finally block must put it back
        // for other tests. A start that went through this address would not reach the server.
        HttpClient.DefaultProxy = new WebProxy("http://127.0.0.1:1");
        try
        {
            using var game = NewGame().Start();
        }
        finally
        {
            HttpClient.DefaultProxy = system;
        }
    }

    [Fact]
    public void A_damaged_download_is_never_used_and_can_be_tried_again()
    {
        web.Offer(Script, "old");
        using (NewGame().Start())
        {
        }

        web["/files/files.txt"] = "";
        // The list carries the MD5 of "new" while the server sends other bytes, so the check of
        // the download must fail.
        web.Offer(Script, "broken on the way", announced: "new");
        using var game = NewGame();
        game.Client.Start();
        AwaitQuestion(game);
        Assert.Equal("old", File.ReadAllText(Path.Combine(Downloads, Script)));
        // Only the old script is left in the folder, and no rest of the failed download beside it.
        Assert.Single(Directory.GetFiles(Path.Combine(Downloads, "lua")));

        // Now the bytes fit the MD5 that was announced all along, so the list can stay as it is.
        web[$"/files/{Script}"] = "new";
        View.confirmButton.Click();
        // A module list is taken as the sign that the start got past the update.
        game.Until(() => GameMain.Instance.moduleList is not null);
        Assert.Equal("new", Greeting);
    }

    [Theory]
    [InlineData("/config")]
    [InlineData("/files/files.txt")]
    [InlineData($"/files/{Script}")]
    public void A_server_that_is_away_can_be_asked_again(string path)
    {
        // Offer has to come before the removal: it reads the list, which would throw if that
        // answer were gone, and it creates the script's answer in the first place.
        web.Offer(Script, "ahoy");
        web.Answers.Remove(path, out var answer);
        using var game = NewGame();
        game.Client.Start();
        AwaitQuestion(game);
        Assert.NotEmpty(View.confirmationTontent.Text);

        web.Answers[path] = answer!;
        View.confirmButton.Click();
        game.Until(() => GameMain.Instance.moduleList is not null);
        Assert.Equal("ahoy", Greeting);
    }

    /// <summary>A folder in its place keeps a file from being written, as a full device does.</summary>
    [Theory]
    [InlineData("version.txt.new")]
    [InlineData(Script)]
    [InlineData("files.txt.new")]
    public void A_full_device_can_be_cleaned_up(string file)
    {
        var obstacle = Directory.CreateDirectory(Path.Combine(Downloads, file));
        // With something inside, the folder cannot be cleared away by a delete that is not
        // recursive.
        File.WriteAllText(Path.Combine(obstacle.FullName, "full"), "");
        web.Offer(Script, "ahoy");
        using var game = NewGame();
        // The question is matched by English words, so the language is set before the start that
        // words it.
        GameMain.Instance.SystemLanguage = LanguageManager.English;
        game.Client.Start();
        AwaitQuestion(game);
        Assert.Contains("make room", View.confirmationTontent.Text);

        obstacle.Delete(recursive: true);
        View.confirmButton.Click();
        game.Until(() => GameMain.Instance.moduleList is not null);
        Assert.Equal("ahoy", Greeting);
    }

    /// <summary>
    /// The first three answers hold no usable configuration: no JSON, no content, and an empty
    /// entry. The client is 1.0.0, so a list with only 0.9 does not know it. A common version of
    /// 1.1 asks for a new client whether or not the list has an entry for 1.0.0, as the last two
    /// cases show.
    /// </summary>
    [Theory]
    [InlineData("<html>Please sign in to this network</html>", "does not answer")]
    [InlineData("{}", "does not answer")]
    [InlineData("""{"commonCinfig":{},"configs":[null]}""", "does not answer")]
    [InlineData("""{"commonCinfig":{"VersionCode":"1.0.0"},"configs":[{"VersionCode":"0.9"}]}""", "not known")]
    [InlineData("""{"commonCinfig":{"VersionCode":"1.1"},"configs":[{"VersionCode":"1.0.0"}]}""", "new version")]
    [InlineData("""{"commonCinfig":{"VersionCode":"1.1"},"configs":[{"VersionCode":"1.1"}]}""", "new version")]
    public void Clients_that_may_not_play_are_told_why(string config, string reason)
    {
        web["/config"] = config;
        using var game = NewGame();
        GameMain.Instance.SystemLanguage = LanguageManager.English;
        game.Client.Start();
        AwaitQuestion(game);
        Assert.Contains(reason, View.confirmationTontent.Text);
    }

    [Fact]
    public void Files_stay_inside_their_folder_and_off_the_records()
    {
        // These names climb out of the folder, start at the root, climb out by way of a subfolder,
        // reach for a neighbouring file, or name the list itself. Each line is otherwise well
        // formed, with an MD5 field of 0 and a size of 1.
        foreach (var name in new[] { "../outside.txt", "/tmp/outside.txt", "lua/../../outside.txt", "../settings.key", "files.txt" })
            web["/files/files.txt"] += $"{name}=0=1\n";
        web.Offer(Script, "ahoy");
        using var game = NewGame().Start();
        Assert.Equal("ahoy", Greeting);
        // The refused names do not stop the update, and they are not recorded either.
        Assert.Equal([Script], ResourcesManager.Instance.finalFileMd5.All.Select(file => file.name));
    }

    /// <summary>The one file is for another client, the other no table at all.</summary>
    [Fact]
    public void Tables_that_do_not_suit_this_client_give_way_to_its_own()
    {
        // A well-formed table without rows, but with the schema of another one, put in the place
        // of GameConfig.
        web.Offer("tables/GameConfig.txt", TableFile.Pack(ZOR_Data_SkillBuff.Schema, []));
        web.Offer("tables/Language.txt", "no table");
        using var game = NewGame().Start();
        Assert.NotNull(GameTables.Current.GameConfig.GetElement(17));
        Assert.True(LanguageManager.isHasKey("CommonConfirm"));
        // One error for each of the two refused tables.
        Assert.Equal(2, game.Errors.Count(error => error.Contains("does not suit", StringComparison.Ordinal)));
    }

    [Fact]
    public void What_is_no_longer_offered_leaves_the_device()
    {
        web.Offer(Script, "ahoy");
        web.Offer("lua/gone.txt", "farewell");
        using (NewGame().Start())
            Assert.True(File.Exists(Path.Combine(Downloads, "lua/gone.txt")));

        // Stands for a download that was cut short in an earlier run; it is in no list and must go
        // as well.
        File.WriteAllText(Path.Combine(Downloads, $"{Script}.0.new"), "broken off");
        web["/files/files.txt"] = "";
        web.Offer(Script, "ahoy");
        using var game = NewGame().Start();
        Assert.Equal([Script], ResourcesManager.Instance.finalFileMd5.All.Select(file => file.name));
        // Both the file that left the list and the unfinished download are gone.
        Assert.Equal([Path.Combine(Downloads, Script)], Directory.GetFiles(Path.Combine(Downloads, "lua")));
    }

    [Fact]
    public void A_file_may_become_a_folder_and_a_folder_a_file()
    {
        // Each row is the whole list of one start. lua/a and lua/b swap between file and folder,
        // and the empty row takes everything away in between. Keep the names within a row sorted,
        // as the recorded ones are sorted before they are compared.
        string[][] updates = [["lua/a", "lua/b/c.txt"], ["lua/a/d/e.txt", "lua/b"], ["lua/a", "lua/b/c.txt"], [], ["lua/b"]];
        foreach (var names in updates)
        {
            web["/files/files.txt"] = "";
            // The content is the file's own name, so a mix-up between two files would show below.
            foreach (var name in names)
                web.Offer(name, name);
            using var game = NewGame().Start();
            Assert.Equal(names, ResourcesManager.Instance.finalFileMd5.All.Select(static file => file.name).Order());
            Assert.All(names, name => Assert.Equal(name, File.ReadAllText(Path.Combine(Downloads, name))));
        }
    }

    [Theory]
    [InlineData($"/files/{Script}", 1 << 20)]
    [InlineData("/config", 17 << 20)]
    public void Answers_end_at_the_size_that_they_may_have(string path, int size)
    {
        web.Offer(Script, "ahoy");
        // Set directly, so the list still announces "ahoy": 4 bytes, rounded up to 1 KiB, against
        // the 1,048,576 that are sent. The configuration is in no list and meets a limit of its
        // own, which 17 MiB exceed.
        web.Answers[path] = new byte[size];
        using var game = NewGame();
        game.Client.Start();
        AwaitQuestion(game);
        Assert.Contains(game.Lines, line => line.Contains("larger than", StringComparison.Ordinal));
    }

    [Fact]
    public void A_newer_package_forgets_what_was_downloaded_for_the_old_one()
    {
        web.Offer(Script, "ahoy");
        using (NewGame().Start())
        {
        }

        // Makes the folder look as if version 0.9.12 had filled it.
        File.WriteAllText(Path.Combine(Downloads, "version.txt"), "0.9.12");
        web["/files/files.txt"] = "";
        using var game = NewGame().Start();
        Assert.Empty(ResourcesManager.Instance.finalFileMd5.All);
        // The folder now carries the running version, so the next start does not take it for an
        // old one.
        Assert.Equal("1.0.0", File.ReadAllText(Path.Combine(Downloads, "version.txt")));
    }

    /// <summary>
    /// Compared as text, 1.10.0 would come before 1.9.9; as numbers, 10 is more than 9. A missing
    /// part counts as zero. Only the sign of the result matters.
    /// </summary>
    [Theory]
    [InlineData("1.4.9", "1.5.0", -1)]
    [InlineData("1.10.0", "1.9.9", 1)]
    [InlineData("1.0", "1.0.0", 0)]
    public void Versions_are_ordered_by_their_numbers(string first, string second, int order) => Assert.Equal(order, Math.Sign(UpdateManager.CompareVersions(first, second)));

    /// <summary>
    /// A language that the game does not have falls back to English, and Chinese is told apart by
    /// its script.
    /// </summary>
    [Theory]
    [InlineData("en-GB", LanguageManager.English)]
    [InlineData("de-DE", LanguageManager.English)]
    [InlineData("zh-CN", LanguageManager.Chinese)]
    [InlineData("zh-Hant-TW", LanguageManager.TraditionalChinese)]
    public void The_first_language_is_that_of_the_device(string device, int language) => Assert.Equal(language, UpdateManager.LanguageOf(new CultureInfo(device)));

    [Fact]
    public void Questions_reach_services_as_they_were_asked()
    {
        // The plus sign must stay as it is, while an ampersand, an equals sign, a space and
        // letters beyond ASCII are escaped in the values.
        KeyValuePair<string, string>[] questions = [new("zone", "utc+8"), new("name", "a&b=c 港")];
        // The version comes last. A question mark is added only where the address has none, and an
        // address that already asks something is continued with an ampersand.
        Assert.Equal("http://host/list?zone=utc+8&name=a%26b%3Dc%20%E6%B8%AF&version=7", Download.Address("http://host/list", questions, 7));
        Assert.Equal("http://host/list?zone=utc+8&name=a%26b%3Dc%20%E6%B8%AF&version=7", Download.Address("http://host/list?", questions, 7));
        Assert.Equal("http://host/list?a=1&version=7", Download.Address("http://host/list?a=1", null, 7));
    }

    [Fact]
    public void Web_services_take_texts_and_hold_settings()
    {
        using var game = NewGame();
        var answers = new List<string>();
        // The test server keeps a posted text as the answer for its path, so this upload is what
        // the settings are read from next. The path must match the one that StartToDownload adds
        // to the bare address.
        RuntimeHttpRequestWithBody.StartRequest(RuntimeHttpRequestWithBody.HTTPREQUEST_TYPE.POST, $"{web.Address}/Orvanthe/Config.txt", (_, answer, _) => answers.Add(answer), "#a=1\n//b=2\r\nc=3=4\nd=7");
        game.Until(() => answers.Count > 0);

        var settings = ConfigDownloader.Instance;
        settings.StartToDownload(web.Address, () => answers.Add("settings"));
        game.Until(() => answers.Count > 1);
        // Lines that begin with # or // are skipped, a value reaches from the first equals sign to
        // the end of its line, and either line ending will do. A missing key gives an empty text
        // or -1.
        Assert.Equal(("3=4", 7, "", -1), (settings.OnGetValue("c"), settings.OnGetIntValue("d"), settings.OnGetValue("#a"), settings.OnGetIntValue("b")));

        HttpUtilityPD.CreatePostHttpResponse($"{web.Address}/form", new Dictionary<string, string> { ["name"] = "a&b", ["port"] = "港" }, System.Text.Encoding.UTF8).Dispose();
        // Reads back the form as it was sent; here the escapes are in lower case.
        Assert.Equal("name=a%26b&port=%e6%b8%af", HttpUtilityPD.OnGetWebResponse($"{web.Address}/form"));
    }
}
