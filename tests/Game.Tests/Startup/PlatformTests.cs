/*
 * Checks how the game deals with the platform around it: statistics, purchases, tied accounts and
 * questions about age. The constructor starts a game and puts a recorder around
 * RuntimePlugin.Host, which notes a call and passes it on, so tests can read what was reported
 * from the list. Events dispatched by hand or through Tell stand in for the server's answers, and
 * PluginNotify for the platform's. Handlers may do their work in a later frame, which is why a
 * Step or Until usually comes between an event and its check.
 */
using System.Text.Json;
using Client.Api;
using Client.Modules;
using Client.Ui.Formation;
using Engine.Ui;
using Game.Tests.App;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Startup;

/// <summary>The game on a platform that sells, counts and asks for ages.</summary>
public sealed class PlatformTests : IDisposable
{
    const string Product = "halyard.gems";

    readonly TestWeb web = new();
    readonly string device = Directory.CreateTempSubdirectory("device").FullName;
    readonly TestGame game;
    readonly List<(string Function, string[] Args)> calls = [];

    public PlatformTests()
    {
        game = new TestGame(device, web).Start();
        var platform = RuntimePlugin.Host!;
        // Put in place after Start, so calls made while the game was starting are not in the list.
        // The arguments are copied, and what is noted stays as it was at the call.
        RuntimePlugin.Host = (function, args) =>
        {
            calls.Add((function, [.. args]));
            return platform(function, args);
        };
        // The initializer of a second GameTables builds the collection in its proper type, and
        // reflection then sets it on the current tables. Item 7 is thereby the product that the
        // purchase tests buy and ask about.
        typeof(GameTables).GetProperty(nameof(GameTables.Payment))!.SetValue(GameTables.Current, new GameTables { Payment = [new() { id = 7, Channel = (int)Channel.Google, ProductID = Product }] }.Payment);
    }

    public void Dispose()
    {
        // The login type is static and would otherwise reach the next test, as one here sets it to
        // WeChatAndroid.
        SdkPlugins.currentLoginType = LoginType.None;
        game.Dispose();
        web.Dispose();
        Directory.Delete(device, recursive: true);
    }

    static UI_SecondConfirm? Question => UIManager.Instance.GetShown<UI_SecondConfirm>();

    /// <summary>
    /// Takes the latest report of that name, so a test may cause several and look at the newest.
    /// Without one, Last throws and the test fails.
    /// </summary>
    Dictionary<string, string> Counted(string name) => JsonSerializer.Deserialize<Dictionary<string, string>>(calls.Last(call => call.Function == "onLogData" && call.Args[0] == name).Args[1])!;

    static void Tell(string name, params object[] values) => UEventListener.Instance.DispatchEvent(name, values);

    [Fact]
    public void What_players_do_is_counted()
    {
        game.EnterCity();
        UIManager.Instance.OpenUIWindow(UITYPE.UI_LinkAccountPanel);
        Assert.Equal("UI_LinkAccountPanel", Counted("Event_View_Page")["Parameter_UIType"]);
        Assert.Contains(calls, call => call is { Function: "onLogLoginSucced", Args: ["7", ..] });

        UIManager.Instance.OpenUIWindow(UITYPE.UI_Friend);
        game.Step(2);
        Tell(UEvents.FriendOperationEvent, GCFriendOperationResult.EResult.Success, CGFriendOperationRequest.EOp.Remove, new List<GCFriendInfo>(), "8");
        game.Step();
        Assert.Equal("True", Counted("Event_Friend_Management")["Parameter_Delete_Friend"]);

        AClientApis.myAvatar!.SetParamValue("scg", 40, false);
        // The second value cannot be read as a number; it must not keep the report from being
        // sent.
        UEventListener.Instance.DispatchEvent(UEvents.QueryParamEvent, new List<ParamUpdate> { new() { paramValue = "12" }, new() { paramValue = "no number" } });
        game.Step();
        var profile = Counted("EventLevelUp");
        Assert.Equal(("40", "12", "0", "0"), (profile["Parameter_Spent_Coins"], profile["Parameter_Days_Logged_In"], profile["Parameter_Time_logged_in"], profile["Parameter_Hero_Avg_Gear"]));
    }

    [Fact]
    public void The_first_team_for_the_arena_counts_as_a_new_one()
    {
        const int Hask = 10003;
        game.EnterCity();
        DataManager.Instance.heroTeamData.AddHero(Hask);
        // The order matters, as slots stay filled between rounds. First only the other queue has a
        // hero, and the arena team still counts as new (创建); then the arena's own slot is filled,
        // and the same click counts as an update.
        foreach (var (queue, expected) in new[] { (InitValueDefs.PveHeroQueueType, "创建"), (InitValueDefs.ArenaHeroQueueType, "Update") })
        {
            AClientApis.myAvatar!.SetParamValue(AAvatarCommon.GetHeroSlotName(queue, 0), Hask, false);
            GameCommon.OpenFormation(new(ForMationType.Pvp));
            game.Step(2);
            UIManager.Instance.GetUIScript<UI_ForMationProcessors>()!.battleButton.Click();
            game.Step(2);
            Assert.Equal(expected, Counted("Event_PVP_Management")["Parameter_PVP_Mngmnt_Type"]);
        }
    }

    /// <summary>
    /// The four digits stand for combos of length 2, 3, 4 and 5. In 2, 2, 3, 3, 3, 0 there is one
    /// of two and one of three, hence 1100. A run that reaches the end of the queue is not counted:
    /// 3, 3, 3 gives 0000, though the same run followed by 0 counts.
    /// </summary>
    [Theory]
    [InlineData(new[] { 2, 2, 3, 3, 3, 0 }, "1100")]
    [InlineData(new[] { 3, 3, 3 }, "0000")]
    [InlineData(new[] { 5, 5, 5, 5, 5, 4, 4, 4, 4, 1 }, "0011")]
    public void Combos_are_counted_by_their_length(int[] queue, string combos)
    {
        FaceBookAnalyticsaManager.OnLogGuild_QueueManagment("Pve", [.. queue.Select((combo, i) => new HeroSkillQueue { heroID = i / 2, skillID = i, bCombo = combo })]);
        var counted = Counted("Event_Qu_Mngmt");
        Assert.Equal(combos, string.Concat(Enumerable.Range(2, 4).Select(length => counted[$"Parameter_{length}Combo"])));
        // Entries share a hero in pairs, so an odd length leaves one hero with a single entry: 6
        // and 10 entries expect 0, and 3 expect 1.
        Assert.Equal((queue.Length % 2).ToString(System.Globalization.CultureInfo.InvariantCulture), counted["Parameter_NmbHeroes"]);
    }

    [Fact]
    public void A_paid_product_is_not_sold_again_before_it_was_handed_over()
    {
        TestGame.LogIn("7");
        SdkPlugins.BuyItem("order", 7, "", "");
        // An order alone does not block the product; the platform's word that it was paid does.
        Assert.False(SdkPlugins.BuyRepetition(Product));
        PluginNotify.Receive("PayReturn", $"1$x#store-order#signature#{Product}");
        Assert.True(SdkPlugins.BuyRepetition(Product));
        game.Client.Pause();
        // What is stored about the open purchase must not show its signature in readable form.
        Assert.DoesNotContain("signature", File.ReadAllText(Path.Combine(device, "settings.json")));

        // The money may take a while.
        Tell(UEvents.CmdCheckOrder, GCCheckOrderResult.EResult.Paying, "order", 7, "");
        game.Step();
        Assert.True(SdkPlugins.BuyRepetition(Product));
        // An open purchase belongs to the account that paid: account 8 may buy the product, and
        // for 7 it is still blocked until the success arrives.
        TestGame.LogIn("8");
        Assert.False(SdkPlugins.BuyRepetition(Product));
        TestGame.LogIn("7");
        Tell(UEvents.CmdCheckOrder, GCCheckOrderResult.EResult.Success, "order", 7, "");
        game.Step();
        Assert.False(SdkPlugins.BuyRepetition(Product));

        // The server may have lost an order.
        SdkPlugins.BuyItem("lost", 7, "", "");
        PluginNotify.Receive("PayReturn", $"1$x#store-order#signature#{Product}");
        // The answer carries 0 in place of item 7, which leaves the order's name to tell which
        // purchase is over.
        Tell(UEvents.CmdCheckOrder, GCCheckOrderResult.EResult.Failed, "lost", 0, "");
        game.Step();
        Assert.False(SdkPlugins.BuyRepetition(Product));
    }

    /// <summary>Each purchase is asked for until it was answered, however often the server answers the one before.</summary>
    [Fact]
    public void Late_answers_cost_no_purchase()
    {
        GameMain.Instance.channel = Channel.TencentYYB;
        var requests = 0;
        // The event is raised when a request finds no server, so counting it counts the requests.
        using var counting = UEventListener.Instance.Listen(UEvents.ServerDisconnectedEvent, _ => requests++);
        PluginNotify.Receive("PayReturn", "1$first:pf:key:zone:open");
        PluginNotify.Receive("PayReturn", "1$second:pf:key:zone:open");
        // Three requests, all for the first purchase, as the second waits until that one is
        // answered.
        game.Until(() => requests == 3);
        // Three answers come for the three requests, yet they settle the first purchase alone.
        // Were they counted one by one, the second would be taken for answered and the fourth
        // request would never come.
        for (var answer = 0; answer < 3; answer++)
            UEventListener.Instance.DispatchEvent(UEvents.CmdYSDKPayEvent, 60);
        game.Until(() => requests == 4);

        UEventListener.Instance.DispatchEvent(UEvents.CmdYSDKPayEvent, 60);
        // Long enough for another request to show, had the last answer not settled the second
        // purchase.
        game.Step(400);
        Assert.Equal(4, requests);
    }

    [Fact]
    public void A_guest_ties_an_account_and_can_only_untie_that_one()
    {
        game.EnterCity();
        Assert.False(UI_LinkAccountProcessors.IsOffered);
        var desktop = RuntimePlugin.Host!;
        // Two platforms now count as installed, which has to be so before the panel opens. Login
        // does nothing, so the test itself gives the answer.
        RuntimePlugin.Host = (function, args) => (function, args) switch
        {
            ("IsInstalled", [nameof(LoginType.FaceBook) or nameof(LoginType.Google)]) => true,
            ("Login", _) => null,
            _ => desktop(function, args),
        };
        UIManager.Instance.OpenUIWindow(UITYPE.UI_LinkAccountPanel);
        game.Step(2);
        var panel = UIManager.Instance.GetUIScript<UI_LinkAccountProcessors>()!;
        Assert.Equal((true, true, false, false), (panel.facebookButton.Node.Active, panel.googleButton.Node.Active, panel.wechatButton.Node.Active, panel.qqButton.Node.Active));

        panel.googleButton.Click();
        Assert.Equal((true, LoginType.Google), (SdkPlugins.isLoginBind, SdkPlugins.currentBindType));
        // Tying takes two answers: the platform account's login first, then the server's word that
        // it was bound.
        Tell(UEvents.LoginEvent, LCLoginResult.EResult.Success, "", "captain", "");
        UEventListener.Instance.DispatchEvent(UEvents.AccountBindEvent, GCBindResult.EResult.Success);
        game.Step(2);
        Assert.Equal((int)LoginType.Google, SdkPlugins.GetAccountBinding());
        // The tied account keeps its normal look and the other turns grey. Clicking the tied one
        // then asks before untying.
        Assert.Equal((Look.Grey, Look.Normal), (panel.facebookButton.Node.AllBelow<Image>().First().Look, panel.googleButton.Node.AllBelow<Image>().First().Look));
        panel.googleButton.Click();
        Assert.NotNull(Question);
    }

    /// <summary>
    /// At 59 minutes nobody is asked. From 60 the player has two buttons to choose from, and at 90
    /// a single one is left, with a form that cannot be closed.
    /// </summary>
    [Theory]
    [InlineData(59, 0)]
    [InlineData(60, 2)]
    [InlineData(90, 1)]
    public void Players_without_a_known_age_are_asked_for_it(int minutes, int answers)
    {
        game.EnterCity();
        (GameMain.Instance.channel, SdkPlugins.currentLoginType) = (Channel.TapTap, LoginType.WeChatAndroid);
        // The parameter holds seconds, so 60 minutes are set as 3600.
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.DailyOnlineTime, minutes * 60, false);
        game.Step(40);
        Assert.Equal(answers, Question?.Node.AllBelow<UI_Button>(inactiveToo: false).Count() ?? 0);
        if (answers == 0)
            return;

        Question!.Node.AllBelow<Button>(inactiveToo: false).First().Click();
        game.Step(2);
        var form = UIManager.Instance.GetUIScript<UI_PreventionIndulge>()!;
        Assert.Equal(answers == 2, form.closeButton.Node.Active);
        // While the form is open the question must not come up again over it.
        game.Step(60);
        Assert.Null(Question);
    }

    [Fact]
    public void Who_a_player_is_goes_to_the_service_alone()
    {
        // Too long to stand in a time or a port by chance.
        const string number = "110101199003074711";
        GameCommon.webService = web.Address;
        // The addresses are built from webService, so it is set first and PreventionIndulgeUrl
        // read afterwards.
        GameCommon.SetUrlPath();
        var path = new Uri(GameCommon.PreventionIndulgeUrl).AbsolutePath;
        web[path] = """{"err":"1"}""";
        UIManager.Instance.OpenUIWindow(UITYPE.UI_PreventionIndulge);
        game.Step(2);
        var form = UIManager.Instance.GetUIScript<UI_PreventionIndulge>()!;
        (form.nameInput.Text, form.numberInput.Text) = ("Ann & Bo", number);
        form.submissionButton.Click();
        // The second click falls into the running submission and must send nothing, which
        // Assert.Single checks below.
        form.submissionButton.Click();
        game.Until(() => !form.isSubmissioning);
        // The name's own & is escaped as %26; left bare, it would end the parameter after "Ann ".
        Assert.Contains($"&id={number}&name=Ann%20%26%20Bo&", Assert.Single(web.Posted));
        Assert.True(UIManager.Instance.IsOpen(UITYPE.UI_PreventionIndulge));

        web[path] = """{"err":"0"}""";
        form.submissionButton.Click();
        game.Until(() => !UIManager.Instance.IsOpen(UITYPE.UI_PreventionIndulge));
        // Looks through normal output and errors alike, after both a refused and an accepted
        // submission.
        Assert.DoesNotContain(game.Lines.Concat(game.Errors), line => line.Contains(number, StringComparison.Ordinal));
    }
}
