/*
 * Drives the client's login from the start of the game to a signed-in account, against a real
 * GameServer running in the same process. The constructor builds world, server and web in that
 * order, because the web's server list needs the port the server got. Tests change the web's
 * answers before or during a game, step the game with Until until the screen is ready, and then
 * click or dispatch login events by hand. AwaitLogin is the shared way to a successful login, and
 * it also fails when a second login result follows the first. Windows, listeners and SdkPlugins
 * are reached through statics, so a test looks at the game it started last.
 */
using Client.Api;
using Engine.Ui;
using Game.Tests.App;
using Server;
using Server.Storage;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Startup;

public sealed class LoginTests : IDisposable
{
    readonly string device = Directory.CreateTempSubdirectory("device").FullName;
    readonly AOutput log = new();
    readonly GameWorld world;
    readonly GameServer server;
    readonly TestWeb web;

    public LoginTests()
    {
        var clock = new GameClock(TimeProvider.System);
        log.RegistOutputDel((_, _) => { });
        world = new(new GameRules(new AItemDataManager(TestContent.Tables, clock), clock), new Store(Path.Combine(device, "world.db")), log);
        // Port 0 lets the system pick a free one, which server.Port then tells.
        server = new(world, log, 0);
        web = new($"127.0.0.1:{server.Port}");
    }

    /// <summary>
    /// The store goes before the folder, because world.db lies in it and an open file cannot be
    /// deleted on every system. One test has already disposed the server by then, so a second
    /// Dispose must do no harm.
    /// </summary>
    public void Dispose()
    {
        web.Dispose();
        server.Dispose();
        world.Store.Dispose();
        Directory.Delete(device, recursive: true);
    }

    TestGame NewGame() => new(device, web);

    static UI_SDKLoginProcessors? Login => UIManager.Instance.GetUIScript<UI_SDKLoginProcessors>();

    /// <summary>
    /// The pattern is false while there is no login window, so waiting may begin before it opens.
    /// </summary>
    static void AwaitButtons(TestGame game) => game.Until(() => Login is { touristlogin.Node.Active: true, IsInitialization: true });

    /// <param name="account">The guest's unless given.</param>
    static void AwaitLogin(TestGame game, Action start, string? account = null)
    {
        var results = new List<LCLoginResult.EResult>();
        // Listening begins before the action, or a result that comes at once would be missed.
        using (UEventListener.Instance.Listen(UEvents.LoginEvent, data => results.Add((LCLoginResult.EResult)data.eventValues![0]!)))
        {
            start();
            game.Until(() => results.Count > 0);

            // A second login would throw out the first.
            Thread.Sleep(50);
            // After the pause a second result would be delivered in these steps, and Assert.Single
            // would then fail.
            game.Step(10);
        }

        Assert.Equal(LCLoginResult.EResult.Success, Assert.Single(results));
        // The guest's name is read after the login, since a first start may only just have made
        // it.
        Assert.Equal(account ?? SdkPlugins.openUDID, AClientApis.sUserName);
    }

    [Fact]
    public void A_guest_signs_in_by_hand_once_and_then_by_themselves()
    {
        string guest;
        using (var game = NewGame().Start())
        {
            AwaitButtons(game);
            AwaitLogin(game, Login!.touristlogin.Click);
            guest = SdkPlugins.openUDID;
        }

        using (var game = NewGame())
        {
            // Nothing is clicked here: starting the game is itself the action that must lead to a
            // login.
            AwaitLogin(game, () => game.Start());
            Assert.Equal(guest, SdkPlugins.openUDID);
        }

        // Whoever knows the name can play as the guest.
        Assert.DoesNotContain(guest, File.ReadAllText(Path.Combine(device, "settings.json")));
    }

    [Fact]
    public void A_refused_account_leaves_the_choice_to_the_player()
    {
        using var game = NewGame().Start();
        AwaitButtons(game);
        SdkPlugins.TouristLogin();
        // The array becomes the event's values, with the result first, which is where AwaitLogin
        // reads it as well.
        UEventListener.Instance.DispatchEvent(UEvents.LoginEvent, new object[] { LCLoginResult.EResult.NoGameServer, "", "", "" });
        game.Step(2);
        Assert.Equal((LoginType.None, false), (SdkPlugins.currentLoginType, NetPromptManager.Instance.HasConnectingPrompt("Login")));
        Assert.True(UIManager.Instance.IsOpen(UITYPE.UI_FunctionTip));
    }

    /// <summary>A store's account whose login has run out: the store signs in anew, and its answer is that same account's.</summary>
    [Fact]
    public void A_platform_signs_in_anew_after_a_refusal()
    {
        using var game = NewGame().Start();
        AwaitButtons(game);
        SdkPlugins.currentLoginType = LoginType.AndroidBaseLogin;
        var platform = RuntimePlugin.Host!;
        // The store's login is silenced and other calls pass through. The game's new request thus
        // stays open until the test answers it with PluginNotify.
        RuntimePlugin.Host = (function, args) => function == "Login" ? null : platform(function, args);
        UEventListener.Instance.DispatchEvent(UEvents.LoginEvent, new object[] { LCLoginResult.EResult.AutoLoginTimeOut, "", "", "" });
        game.Step(2);
        AwaitLogin(game, () => PluginNotify.Receive("LoginSuccess", """{"userId":"captain","token":"fresh"}"""), "captain");
        Assert.Equal(LoginType.AndroidBaseLogin, SdkPlugins.currentLoginType);
    }

    [Fact]
    public void Builds_with_accounts_of_their_own_ask_for_name_and_password()
    {
        using var game = NewGame().Start();
        AwaitButtons(game);
        UIManager.Instance.CloseUI(UITYPE.UI_Login);
        // Registering the window anew swaps its layout for the one with name and password. The old
        // window is closed first, so that opening builds the new one.
        UIManager.Instance.RegisterUIWindow(UITYPE.UI_Login, new(UITYPE.UI_Login, UI_PRIORITY.MAIN, "Game/UI/Login/UI_Login"));
        UIManager.Instance.OpenUIWindow(UITYPE.UI_Login);
        var panel = UIManager.Instance.GetUIScript<UI_LoginProcessors>()!;
        game.Until(() => panel.serverName.Text != "");
        panel.loginButton.Click();
        // Nothing has been typed yet, so the click must not begin a login.
        Assert.Equal(LoginType.None, SdkPlugins.currentLoginType);

        UEventListener.Instance.DispatchEvent(UEvents.LoginEvent, new object[] { LCLoginResult.EResult.AutoLoginTimeOut, "", "", "" });
        // The same result that makes a platform sign in anew is shown here as a wrong password,
        // since only the player can put it right.
        game.Until(() => UIManager.Instance.GetUIScript<UI_FunctionTip>()?.Node.AllBelow<Label>().Any(label => label.Text == LanguageManager.GetValue("Login_WrongPassword")) == true);

        (panel.usernameInputField.Text, panel.passwordInputField.Text, panel.saveIdToogle.IsOn) = ("Marlow", "lamp", true);
        AwaitLogin(game, panel.loginButton.Click, "Marlow");
        Assert.Equal("Marlow", PlayerPrefsManager.GetString("UserName", ""));
    }

    /// <summary>There is no notice, the list comes late, then the server is closed, then it cannot be reached: each time the player can go on.</summary>
    [Fact]
    public void A_server_that_is_away_costs_only_patience()
    {
        web.Answers.Remove("/notice", out _);
        // The proper list is kept, to be put back once the wrong ones have been tried.
        web.Answers.Remove("/servers", out var list);
        using var game = NewGame().Start();
        game.Until(() => UIManager.Instance.IsOpen(UITYPE.UI_FunctionTip));
        // In turn: text that is no JSON, a list without servers, and a list whose one entry is
        // null.
        foreach (var wrong in new[] { "no list at all", """{"err":"0","list":[]}""", """{"err":"0","list":[null]}""" })
        {
            web["/servers"] = wrong;
            var asked = web.Asked.Count;
            // Two new requests are needed: the second shows that the game got over the wrong
            // answer and asked again.
            game.Until(() => web.Asked.Skip(asked).Count(path => path == "/servers") > 1);
        }

        web.Answers["/servers"] = list!;
        AwaitButtons(game);

        server.Dispose();
        Login!.touristlogin.Click();
        game.Until(() => NetPromptManager.Instance.HasConnectingPrompt("Login"));
        // The prompt has to be seen before its end is awaited, or the wait would be over before
        // the attempt began.
        game.Until(() => !NetPromptManager.Instance.HasConnectingPrompt("Login"));
        Assert.True(Login.touristlogin.Node.Active);
    }

    [Fact]
    public void Closed_servers_and_refused_terms_let_nobody_in()
    {
        // The replacement works on the list's text, and the one further down relies on it having
        // left a status of 3.
        web["/servers"] = web["/servers"].Replace("\"status\":\"2\"", "\"status\":\"3\"");
        using var game = NewGame().Start();
        AwaitButtons(game);
        Login!.touristlogin.Click();
        Assert.Equal(LoginType.None, SdkPlugins.currentLoginType);

        // Clearing the list lets the wait below tell a newly fetched one from the old.
        GameMain.Instance.serverList = null;
        web["/servers"] = web["/servers"].Replace("\"status\":\"3\"", "\"status\":\"1\"");
        Login.changeServerButton.Click();
        game.Until(() => GameMain.Instance.serverList is not null);
        game.Step(2);
        UIManager.Instance.GetUIScript<UI_SelectServerProcessors>()!.Node.AllBelow<UI_ServerItem>().Last().Node.Get<Button>()!.Click();
        Assert.False(UIManager.Instance.IsOpen(UITYPE.UI_SelectServer));

        Login.proToggle.IsOn = false;
        Login.touristlogin.Click();
        Assert.Equal(LoginType.None, SdkPlugins.currentLoginType);
        // The same click now succeeds, so the toggle alone had held the login back.
        Login.proToggle.IsOn = true;
        AwaitLogin(game, Login.touristlogin.Click);
    }

    /// <summary>
    /// Both answers must give the same text: the second differs in having its last + escaped as
    /// %2B, as it would be in an address.
    /// </summary>
    [Theory]
    [InlineData("5aSn54Gv5Lqu5LqGPj4+")]
    [InlineData("5aSn54Gv5Lqu5LqGPj4%2B")]
    public void A_notice_is_read_before_the_login(string answer)
    {
        web["/notice"] = answer;
        using var game = NewGame().Start();
        game.Until(() => UIManager.Instance.GetUIScript<UI_NoticeProcessors>() is { backgameobject.Active: true, IsInitialization: true });
        var notice = UIManager.Instance.GetUIScript<UI_NoticeProcessors>()!;
        Assert.Equal("大灯亮了>>>", notice.noticeContent.Text);
        // The login window must not exist behind the notice; closing the notice is what brings it.
        Assert.Null(Login);

        notice.closeButton.Click();
        AwaitButtons(game);
    }

    /// <summary>Of two servers that nobody recommends, the one that answers, or else the last.</summary>
    [Theory]
    [InlineData(true, "1")]
    [InlineData(false, "2")]
    public void The_nearest_server_is_chosen(bool isThere, string chosen)
    {
        // With the word gone from the list neither entry is recommended, which leaves the choice
        // to whether a server answers.
        var only = web["/servers"].Replace("recommand", "");
        // Cuts out what stands between the first [ and the first ], which is the single entry
        // without its brackets.
        var entry = only[(only.IndexOf('[') + 1)..only.IndexOf(']')];
        // The second entry is a copy with id 2 and port 1, where no server of the test listens.
        // When isThere is false the first gets port 1 as well, so neither answers and the last, id
        // 2, is expected.
        web["/servers"] = only.Replace(entry, $"{entry},{entry.Replace("\"id\":\"1\"", "\"id\":\"2\"").Replace($":{server.Port}\"", ":1\"")}");
        if (!isThere)
            web["/servers"] = web["/servers"].Replace($":{server.Port}\"", ":1\"");
        using var game = NewGame().Start();
        AwaitButtons(game);
        Assert.Equal((chosen, 2), (GameMain.Instance.curSelectServerId, GameMain.Instance.serverList!.list.Count));
    }

    /// <summary>
    /// A name has room for ten, and a Chinese character takes two: five of them fit, and nine
    /// letters leave no room for one. Marlowethegreat is cut to its first ten letters, while spaces
    /// and emoji are dropped. Normalise leaves the wide exclamation mark and the diamonds in place,
    /// and FilterValue then refuses the name.
    /// </summary>
    [Theory]
    [InlineData("Old Salt", "OldSalt", true)]
    [InlineData("Marlowethegreat", "Marlowethe", true)]
    [InlineData("灯塔看守人们", "灯塔看守人", true)]
    [InlineData("ninechars港", "ninechars", true)]
    [InlineData("captain😀😀", "captain", true)]
    [InlineData("Ahoy！", "Ahoy！", false)]
    [InlineData("◇Marlow◇", "◇Marlow◇", false)]
    public void Names_are_short_and_plain(string typed, string sent, bool allowed)
    {
        Assert.Equal(sent, UI_LoginCreateAvatar.Normalise(typed));
        Assert.Equal(allowed, UI_LoginCreateAvatar.FilterValue(sent));
    }

    /// <summary>
    /// A full https address passes. Other schemes and a bare path are refused, even where the
    /// system could open them.
    /// </summary>
    [Theory]
    [InlineData("https://example.org/new", true)]
    [InlineData("file:///bin/sh", false)]
    [InlineData("/usr/bin/game", false)]
    [InlineData("mailto:someone", false)]
    public void Only_web_pages_are_opened(string address, bool allowed) => Assert.Equal(allowed, WebPage.IsPage(address));
}
