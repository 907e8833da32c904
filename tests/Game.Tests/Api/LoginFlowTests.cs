using System.Net;
using System.Net.Sockets;
using System.Runtime.CompilerServices;
using Client.Api;
using Client.Battle.Flow;
using Client.Battle.Hud;
using Client.Battle.Modes;
using Client.Modules;
using Client.Modules.Pvp;
using Client.Ui.Hero;
using Client.Ui.Pvp;
using Client.Ui.Shop;
using Client.Ui.Social;
using Engine.Scene;
using Engine.Ui;
using Game.Tests.App;
using Game.Tests.Server;
using Game.Tests.Startup;
using global::Server.Commands;
using global::Server.Net;
using global::Server.World;
using Microsoft.Xna.Framework.Input;
using Shared.Model;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Api;

/// <summary>The whole client without a window against a server that misbehaves.</summary>
public sealed class LoginFlowTests : IDisposable
{
    const string Account = """{"userId":"captain"}""";

    readonly LocalServer server = new();
    readonly TestWeb web;
    readonly string device = Directory.CreateTempSubdirectory("device").FullName;
    TestGame game;

    public LoginFlowTests()
    {
        web = new($"127.0.0.1:{server.Port}");
        game = new TestGame(device, web).Start();
    }

    static GameMain Main => GameMain.Instance;

    static UI_SDKLoginProcessors? Login => TestGame.Windows.GetUIScript<UI_SDKLoginProcessors>();

    static AGatewayClient Gateway => AConnections.Instance.Gateway;

    public void Dispose()
    {
        SdkPlugins.currentLoginType = LoginType.None;
        game.Dispose();
        web.Dispose();
        server.Dispose();
        Directory.Delete(device, recursive: true);
    }

    [Fact]
    public void A_lost_link_is_found_again_without_the_player()
    {
        SignIn();
        var avatar = AClientApis.myAvatar!.AvatarID;

        Lose(server.CutLinks);
        UntilBack(avatar);

        // A silent server is given up, and one that answers is found again.
        Lose(() => NetSession.Delay = 60_000);
        NetSession.Delay = 0;
        UntilBack(avatar);

        Lose(server.Kill);
        server.Start();
        UntilBack(avatar);
    }

    /// <summary>The new link stands before the server knows who asks over it.</summary>
    [Fact]
    public void What_is_asked_right_behind_a_loss_is_answered_as_ever()
    {
        SignIn();
        List<ParamUpdate>? answer = null;
        using var hearing = UEventListener.Instance.Listen<QueryParamEvent>(news => answer = news.lParams);
        Lose(server.CutLinks);
        Until(() => Gateway.connected);
        AClientApis.OnQueryParam([ParamNameDefs.AvatarNickName]);
        Until(() => answer is not null);
        Assert.Equal(AClientApis.myAvatar!.AvatarName, Assert.Single(answer!).paramValue);
    }

    /// <summary>Its screen has closed as ever, so nobody would set it again.</summary>
    [Fact]
    public void A_team_that_was_sent_into_a_dead_link_is_set_afterwards()
    {
        SignIn();
        var avatar = AClientApis.myAvatar!;
        var hero = avatar.OnGetHeroQueue(InitValueDefs.PveHeroQueueType)[0];
        Lose(() =>
        {
            server.CutLinks();
            AClientApis.OnSetHeroQueue([0, hero, 0, 0, 0, 0], InitValueDefs.ArenaHeroQueueType, 0, []);
        });
        UntilBack(avatar.AvatarID);
        Until(() => avatar.OnGetHeroQueue(InitValueDefs.ArenaHeroQueueType)[1] == hero);
    }

    /// <summary>Both sides can read of it, and nobody would fight it again for that.</summary>
    [Fact]
    public void A_friendly_fight_that_ends_without_a_link_is_remembered_once()
    {
        SignIn();
        var avatar = AClientApis.myAvatar!.AvatarID;
        var friend = "";
        server.Do(() =>
        {
            Neighbours.Settle(server.World);
            friend = Neighbours.Ids(server.World).First();
            server.World.Store.Save(() => FriendCommands.Befriend(server.World, avatar, friend));
        });
        var isFighting = false;
        using var hearing = UEventListener.Instance.Listen<FriendChallengeEvent>(_ => isFighting = true);
        AClientApis.OnFriendChallenge(friend);
        Until(() => isFighting);
        Lose(() =>
        {
            server.CutLinks();
            AClientApis.OnFriendChallengeEnd(friend, true);
        });
        UntilBack(avatar);
        Lose(server.CutLinks);
        UntilBack(avatar);
        var isWon = new List<bool>();
        Until(() =>
        {
            server.Do(() => isWon = [.. new[] { avatar, friend }.SelectMany(id => server.World.Find(id).FriendBattles.All).Select(static fight => fight.bWin)]);
            return isWon.Count > 0;
        });
        Assert.Equal([true, false], isWon);
    }

    /// <summary>What it asked for went into the dead link.</summary>
    [Fact]
    public void A_leaderboard_that_was_opened_before_a_loss_was_noticed_fills_afterwards()
    {
        SignIn();
        var avatar = AClientApis.myAvatar!.AvatarID;
        NetSession.Delay = 60_000;
        var board = TestGame.Windows.Open<UI_RankPanel>()!;
        Lose(static () => { });
        NetSession.Delay = 0;
        UntilBack(avatar);
        Until(() => board.podium.Node.Active);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_is_asked_about_a_dead_server_comes_back_with_or_without_an_answer(bool answers)
    {
        SignIn();
        var avatar = AClientApis.myAvatar!.AvatarID;
        server.Kill();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        if (answers)
        {
            Press();
            Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
            Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        }

        server.Start();
        if (answers)
            Press();
        UntilBack(avatar);
        Until(() => !TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_full_disk_is_called_so_and_keeps_players_out_until_there_is_room(bool isNew)
    {
        if (!isNew)
            SignIn();
        var player = AClientApis.myAvatar;
        using (server.FillDisk())
        {
            if (isNew)
                SignInAsGuest();
            else
                server.Type($"give {InitValueDefs.ID_GOLD} 5");
            Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
            Assert.Equal(LanguageManager.GetValue("Server_DiskFull"), TestGame.Windows.GetUIScript<UI_SecondConfirm>()!.Content.Text);
            Assert.Equal(player, AClientApis.myAvatar);
        }

        Until(() => AClientApis.myAvatar is not null && Gateway.connected && !TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        List<(string Id, string Name)> stored = [];
        server.Do(() => stored = server.World.Store.FindAvatars(SdkPlugins.openUDID));
        Assert.Equal(AClientApis.myAvatar!.AvatarID, Assert.Single(stored).Id);
    }

    /// <summary>Five attempts within ten seconds have failed, and five more seconds pass before the question.</summary>
    [Fact]
    public void A_server_that_needs_fourteen_seconds_to_start_again_costs_no_question()
    {
        SignIn();
        var avatar = AClientApis.myAvatar!.AvatarID;
        Lose(server.Kill);
        Step(14, LongFrame);
        server.Start();
        Until(() => Gateway.connected || TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        UntilBack(avatar);
    }

    /// <summary>As a proxy does whose server is down.</summary>
    [Fact]
    public void Whoever_takes_each_link_and_drops_it_is_left_in_peace_between_attempts()
    {
        SignIn();
        var avatar = AClientApis.myAvatar!.AvatarID;
        Lose(server.Kill);
        var links = 0;
        using (var door = new TcpListener(IPAddress.Loopback, server.Port))
        {
            door.Start();
            _ = Drop(door);
            Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        }

        Assert.InRange(links, 1, 10);
        server.Start();
        UntilBack(avatar);

        async Task Drop(TcpListener door)
        {
            for (;; links++)
                (await door.AcceptSocketAsync().ConfigureAwait(false)).Close();
        }
    }

    /// <summary>The answer to the login may be damaged on its way, and echoes alone bring nobody back.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_link_over_which_nobody_is_let_in_is_given_up(bool isLetIn)
    {
        SignIn();
        var link = new GatewayLink { Connect = () => Task.FromResult(false), Login = () => { } };
        link.OnDisconnect();
        for (var second = 0; second < 15; second++)
        {
            link.OnUpdate(1);
            link.OnCmdHeartBeatCbEvent();
            if (isLetIn)
                link.OnAnswered();
        }

        Assert.Equal(isLetIn, Gateway.connected);
    }

    [Fact]
    public void A_player_who_goes_on_elsewhere_is_not_thrown_out_there()
    {
        SignIn();
        var other = new TestSession(server.World);
        server.Do(() =>
        {
            other.SignIn(SdkPlugins.openUDID, SdkPlugins.deviceId);
            other.Ask(new CGSelectAvatarRequest { avatarID = AClientApis.myAvatar!.AvatarID });
        });
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        Step(20);
        Assert.False(Gateway.connected);
        Assert.False(other.IsClosed);

        // A fight that ends by itself closes all there is, and the player would be left without a link.
        TestGame.Windows.CloseAllUI();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        Press();
        Until(() => SceneManager.Instance is { sceneType: SceneType.GameMain, isChangeScene: false });
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_duel_outlives_the_link_from_its_search_to_its_results(bool endsMeanwhile)
    {
        SignIn();
        var avatar = AClientApis.myAvatar!.AvatarID;
        server.Do(() =>
        {
            Neighbours.Settle(server.World);
            server.World.Change(avatar, static player =>
            {
                player.SetLevel(18);
                player.Avatar.OnSetHeroContentIDFromSlot(0, player.Heroes.Keys.First(), InitValueDefs.RealtimeBattleHeroQueueType);
            });
        });
        var hall = TestGame.Windows.Open<UI_RealTimeBattle>()!;
        Step(1);
        hall.quickMatchingButton.Click();
        hall.seekButton.Click();
        Until(() => hall.seekPanel.Active);
        Lose(() => server.Do(() =>
        {
            foreach (var session in server.World.Online.ToList())
                session.Close();
            server.World.Hall.Advance(InitValueDefs.RealtimeRobotSeconds * 1000);
        }));
        UntilBack(avatar);
        Until(SceneManager.Instance.IsBattleScene);

        // Its results wait for the player as well.
        if (endsMeanwhile)
        {
            Lose(() => server.Do(() =>
            {
                var match = server.World.Hall.Find(avatar)!;
                foreach (var session in server.World.Online.ToList())
                    session.Close();
                match.Surrender(match.Other(match.Find(avatar)!).Id);
                server.World.Hall.Advance(100);
            }));
            UntilBack(avatar);
            Until(() => TestGame.Windows.IsOpen(UITYPE.UI_BoxRewardPreview));
            TestGame.Windows.CloseUI(UITYPE.UI_BoxRewardPreview);
        }
        else
        {
            server.Do(() => server.World.Hall.Quit(avatar));
        }

        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_RealTimeBattleSettlement));
        Lose(server.CutLinks);
        UntilBack(avatar);
        Step(5);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_RealTimeBattleSettlement));
    }

    [Fact]
    public void A_server_that_lets_in_and_says_nothing_is_not_waited_for_in_silence()
    {
        using (server.Freeze())
        {
            SignInAsGuest();
            Until(() => TestGame.Windows.IsOpen(UITYPE.UI_FunctionTip));
            Assert.False(NetPromptManager.Instance.HasConnectingPrompt("Login"));
        }

        // A late answer is as good.
        Until(() => AClientApis.myAvatar is not null);
    }

    /// <summary>Its heartbeat goes on, but there would be nothing on the screen.</summary>
    [Fact]
    public void A_server_that_names_no_new_captain_is_given_up()
    {
        AConnections.Instance.Handlers.RegistPackets(new CallerClient<GCGetRandomUsernameResult>(static _ => { }));
        SignInAsGuest();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_Connect) && !TestGame.Windows.IsOpen(UITYPE.UI_Login));
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
    }

    [Fact]
    public void Captains_of_nobody_take_no_login_away()
    {
        Until(() => TestGame.Windows.GetUIScript<UI_SDKLoginProcessors>() is { touristlogin.Node.Active: true });
        UEventListener.Instance.DispatchEvent(UEvents.AvatarListEvent, new List<AvatarInfo>());
        Step(1);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_Login));
    }

    /// <summary>Whoever presses what is offered comes into the city.</summary>
    [Theory]
    [InlineData(UEvents.GateEvent)]
    [InlineData(UEvents.LoginEvent)]
    [InlineData(UEvents.AvatarListEvent)]
    [InlineData(UEvents.GetRandomUsernameEvent)]
    [InlineData(UEvents.CreateAvatarEvent)]
    [InlineData(UEvents.SelectAvatarEvent)]
    public void A_server_that_dies_on_the_way_costs_a_click_at_most(string step)
    {
        var isDead = false;
        using var dying = UEventListener.Instance.Listen(step, _ =>
        {
            if (!isDead)
                server.Kill();
            isDead = true;
        });
        SignInAsGuest();
        Until(() => isDead);
        Step(12);
        server.Start();
        Until(() =>
        {
            if (TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm))
                Press();
            else if (TestGame.Windows.GetUIScript<UI_SDKLoginProcessors>() is { touristlogin.Node.Active: true } login && !NetPromptManager.Instance.HasConnectingPrompt("Login"))
                login.touristlogin.Click();
            else if (TestGame.Windows.IsOpen(UITYPE.UI_StartCartoon))
                TestGame.Windows.CloseUI(UITYPE.UI_StartCartoon);
            return SceneManager.Instance is { sceneType: SceneType.CityMain, isChangeScene: false } && Gateway.connected;
        });
    }

    [Fact]
    public void A_refused_creation_is_not_repeated_by_itself()
    {
        var requests = 0;
        UEventListener.Instance.RegistEventListener(UEvents.CreateAvatarEvent, _ => requests++);
        server.Do(() => server.World.Fail(nameof(CGCreateAvatarRequest)));
        SignInAsGuest();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        Step(10);
        Assert.Equal(1, requests);

        server.Do(() => server.World.Fail(nameof(CGCreateAvatarRequest)));
        Press();
        Until(() => AClientApis.myAvatar is not null);
    }

    /// <summary>The second tap comes before the answer, and would ask for the name that the first has just taken.</summary>
    [Fact]
    public void A_captain_who_is_named_in_a_hurry_is_made_once()
    {
        Until(() => Login is { touristlogin.Node.Active: true, IsInitialization: true });
        server.Do(() =>
        {
            var session = new TestSession(server.World);
            session.SignIn(SdkPlugins.openUDID, SdkPlugins.deviceId);
            session.MakeAvatar();
            session.MakeAvatar();
        });
        Login!.touristlogin.Click();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SelectAvatar));
        TestGame.Windows.OpenUIWindow(UITYPE.UI_CreateAvatar);
        Step(0.5f);
        var panel = TestGame.Windows.GetUIScript<UI_LoginCreateAvatar>()!;
        panel.playernameInput.Text = "Tertia";
        NetSession.Delay = 100;
        game.Stage.Pointer.Move(panel.createButton.Node.Middle(game.Stage.Screen));
        for (var start = Environment.TickCount64; AClientApis.myAvatar is null && Environment.TickCount64 - start < 20_000; Step(Frame))
        {
            game.Stage.Pointer.Press();
            Step(Frame);
            game.Stage.Pointer.Release();
        }

        NetSession.Delay = 0;
        Assert.Equal("Tertia", AClientApis.myAvatar?.AvatarName);
        Step(3);
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
    }

    [Fact]
    public void The_opening_story_outlasts_a_lost_link()
    {
        SignInAsGuest();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_StartCartoon) && Main.isInitialization);
        Lose(server.CutLinks);
        UntilBack(AClientApis.myAvatar!.AvatarID);
        Step(1);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_StartCartoon));
        TestGame.Windows.CloseUI(UITYPE.UI_StartCartoon);
        UntilInCity();
    }

    /// <summary>The second press comes before the answer to the first. It would be refused, or paid for as well.</summary>
    [Fact]
    public void What_the_player_asks_for_happens_once_however_often_they_press()
    {
        const int bram = 10106, grown = 40, patron = 5;
        SignIn();
        server.Do(() => server.World.Change(server.World.Online.Single(), static player =>
        {
            player.SetLevel(grown);
            player.Avatar.VipLevel = patron;
            player.Grant(player.Tables.HeroBase.GetElement(bram)!.HeroFragmentId, 1000);
            var hero = player.Heroes[bram];
            player.Train(hero, grown, quality: 2, hero.Star);
        }));
        Until(static () => TestGame.Windows.IsOpen(UITYPE.UI_HeroUpgrade));
        TestGame.Windows.CloseFunctionAllUI();

        Ask<UI_ExchangeBagCode>(UEvents.UseGiftCodeEvent, panel =>
        {
            panel.bagCodeInputField.Text = "LANTERN";
            return () => Tap(panel.exchangeButton);
        });
        Ask<UI_ExchangeBagCode>(UEvents.UseGiftCodeEvent, panel =>
        {
            panel.bagCodeInputField.Text = "REGATTA";
            return () =>
            {
                game.Stage.Keyboard.Press(Keys.Enter);
                game.Stage.Keyboard.Release(Keys.Enter);
            };
        });
        Ask<UI_TradeUnionProcessors>(UEvents.CreatGuildEvent, hall =>
        {
            hall.guildCreaterObejct.guildCreaterinput.Text = "Night Owls";
            return () => Tap(hall.guildCreaterObejct.createrButton);
        });
        Ask<UI_HeroInfo>(UEvents.HeroStarUpEvent, panel => () => Tap(panel.starUpPanel.herostarUpButton), static panel => (panel.preSelectionId, panel.page) = (bram, HeroPage.StarUp));

        // Until the answer the page shows the gear that has become part of the hero.
        Ask<UI_HeroInfo>(UEvents.HeroUpgradeEvent, panel => () =>
        {
            Tap(panel.EquipContent.levelUpButton);
            Step(0.3f);
            if (game.Stage.Root.Search("confirmButton", isVisible: true)?.Get<Button>() is { } confirm)
                Tap(confirm);
        }, static panel => (panel.preSelectionId, panel.page) = (bram, HeroPage.Equipment));

        void Ask<T>(string question, Func<T, Action> fill, Action<T>? prepare = null) where T : UIBase
        {
            var answers = new List<object?>();
            using var listening = UEventListener.Instance.Listen(question, answer => answers.Add(answer.eventValue is object?[] values ? values[0] : answer.eventValue));
            var panel = TestGame.Windows.Open(prepare)!;
            TestGame.Windows.CloseUI(UITYPE.UI_NewPlayerGuide);
            Step(0.5f);
            var press = fill(panel);

            // The city and some screens ask for one thing after the other at first, and nothing can be pressed meanwhile.
            var quietFrames = 0;
            Until(() => (quietFrames = TestGame.Windows.IsOpen(UITYPE.UI_Connect) ? 0 : quietFrames + 1) > 300);
            using (server.Freeze())
            {
                for (var time = 0; time < 2; time++)
                {
                    press();
                    Step(0.1f);
                }
            }

            Until(() => answers.Count > 0);
            Step(1);
            Assert.Equal("Success", $"{Assert.Single(answers)}");
            TestGame.Windows.CloseFunctionAllUI();
        }
    }

    void Tap(Button button)
    {
        game.Stage.Pointer.Move(button.Node.Middle(game.Stage.Screen));
        game.Stage.Pointer.Press();
        Step(Frame);
        game.Stage.Pointer.Release();
        Step(Frame);
    }

    /// <summary>When it came it would break into whatever they have begun meanwhile.</summary>
    [Fact]
    public void Nobody_goes_elsewhere_while_an_old_fight_is_on_its_way()
    {
        SignIn();
        TestGame.Windows.CloseUI(UITYPE.UI_NewPlayerGuide);
        var panel = TestGame.Windows.Open<UI_ExchangeBagCode>()!;
        Step(0.5f);
        using var silence = server.Freeze();
        PvpProcessors.Watch(1, PvpAutoFightType.Report);
        foreach (var isWaiting in new[] { true, false })
        {
            Step(0.2f);
            Tap(panel.closeButton);
            Step(0.2f);
            Assert.Equal(isWaiting, TestGame.Windows.IsOpen(UITYPE.UI_ExchangeBagCode));
            silence.Dispose();
            Until(() => !TestGame.Windows.IsOpen(UITYPE.UI_Connect));
        }
    }

    /// <summary>The world may have come back from an older copy, and the right one may still be there.</summary>
    [Fact]
    public void Whoever_misses_their_captain_is_asked_before_another_one_begins()
    {
        SignIn();
        var missed = AClientApis.myAvatar!.AvatarID;
        game.Dispose();
        using var older = new LocalServer();
        using var services = new TestWeb($"127.0.0.1:{older.Port}");
        game = new TestGame(device, services).Start();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        Step(2);
        Assert.Null(AClientApis.myAvatar);

        Press();
        Until(() => AClientApis.myAvatar is { AvatarID: not "" } avatar && avatar.AvatarID != missed);
    }

    /// <summary>An answer would make another captain, and lead there.</summary>
    [Fact]
    public void Nobody_is_asked_any_more_about_a_captain_who_is_back()
    {
        SignIn();
        var captain = AClientApis.myAvatar!.AvatarID;
        UEventListener.Instance.DispatchEvent(UEvents.AvatarListEvent, new List<AvatarInfo>());
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        Lose(server.CutLinks);
        UntilBack(captain);
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
    }

    /// <summary>Neither a new link, nor the next login, nor a store that signs players in by itself may lead into the same refusal again.</summary>
    [Theory]
    [InlineData(Channel.Google)]
    [InlineData(Channel.AndroidTest)]
    public void A_refused_captain_leads_back_to_the_login(Channel channel)
    {
        Until(() => Login is { touristlogin.Node.Active: true, IsInitialization: true });
        var avatars = new List<string>();
        server.Do(() =>
        {
            var session = new TestSession(server.World);
            session.SignIn(channel == Channel.Google ? SdkPlugins.openUDID : "captain", SdkPlugins.deviceId);
            avatars = [session.MakeAvatar(), session.MakeAvatar()];
            server.World.Fail(nameof(CGSelectAvatarRequest));
        });
        var platform = RuntimePlugin.Host!;
        RuntimePlugin.Host = (function, args) =>
        {
            if (function != "Login")
                return platform(function, args);
            game.Stage.Post(() => PluginNotify.Receive("LoginSuccess", Account));
            return null;
        };
        var answers = 0;
        using var counting = UEventListener.Instance.Listen(UEvents.SelectAvatarEvent, _ => answers++);
        (Main.channel, Main.LastLoginAvatarId, Main.IsAutoLoginAvatar) = (channel, avatars[1], "AutoLogin");
        Button().Click();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        server.Kill();
        server.Start();
        Step(10);
        Assert.Equal((1, false), (answers, Gateway.connected));

        Press();
        Until(() => Login is { IsInitialization: true } && Button().Node.Active);
        Step(2);
        Assert.True(Button().Node.Active);
        Button().Click();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_SelectAvatar));
        Step(Frame);
        TestGame.Windows.GetUIScript<UI_SelectAvatar>()!.Node.AllBelow<AvatarItem>(inactiveToo: false).First().enterGameButton.Click();
        UntilInCity();

        Button Button() => channel == Channel.Google ? Login!.touristlogin : Login!.sdkLogin;
    }

    /// <summary>A late or mistaken answer would leave the player with an account that is not theirs.</summary>
    [Fact]
    public void Only_a_link_that_the_player_asked_for_changes_the_login()
    {
        SignIn();
        server.Do(() => server.World.Fail(nameof(CGBindRequest), (int)GCBindResult.EResult.Success));
        var platform = RuntimePlugin.Host!;
        RuntimePlugin.Host = (function, args) => function == "Login" ? null : platform(function, args);
        var before = Stored();
        TellAll();

        // What was asked over a lost link is answered no more.
        Lose(() =>
        {
            SdkPlugins.Unbind();
            Gateway.OnDisconnect(false);
        });
        TellAll();
        Until(IsBack);

        SdkPlugins.Login(LoginType.Google, isBind: true);
        TellAll();
        PluginNotify.Receive("LoginFailed", "");
        PluginNotify.Receive("LoginSuccess", Account);
        Step(2);
        Assert.Equal((before, before.Guest), (Stored(), AClientApis.sUserName));

        SdkPlugins.Login(LoginType.Google, isBind: true);
        PluginNotify.Receive("LoginSuccess", Account);
        Until(SdkPlugins.IsAccountBinding);
        var bound = Stored();
        Assert.Equal(((int)LoginType.Google, (int)LoginType.Google, before.Guest), bound);
        SdkPlugins.currentBindType = LoginType.FaceBook;
        UEventListener.Instance.DispatchEvent(UEvents.LoginEvent, new object[] { LCLoginResult.EResult.Success, "", "captain", "" });
        TellAll();
        Step(2);
        Assert.Equal(bound, Stored());

        using (server.Freeze())
        {
            SdkPlugins.Unbind();
            TellAll();
        }

        Assert.Equal((-1, (int)LoginType.Tourist, "stranger"), Stored());

        void TellAll()
        {
            UEventListener.Instance.DispatchEvent(UEvents.AccountUnbindEvent, new object[] { GCUnbindResult.EResult.Success, "stranger" });
            UEventListener.Instance.DispatchEvent(UEvents.AccountBindEvent, GCBindResult.EResult.Success);
            UEventListener.Instance.DispatchEvent(UEvents.AccountBindEvent, GCBindResult.EResult.AccountBound);
            Step(Frame);
            Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
        }

        static (int Binding, int Login, string Guest) Stored() =>
            (SdkPlugins.GetAccountBinding(), PlayerPrefsManager.GetInt("LastLoginType", 0), PlayerPrefsManager.Store.GetSecret("ApplicationOpenIDKey"));
    }

    [Fact]
    public void A_first_login_that_found_no_server_is_repeated_by_the_player_alone()
    {
        var logins = 0;
        using var counting = UEventListener.Instance.Listen(UEvents.LoginEvent, _ => logins++);
        server.Kill();
        SignInAsGuest();
        Step(5);
        server.Start();
        Step(10);
        Assert.Equal(0, logins);

        SignIn();
        Assert.Equal(1, logins);
    }

    /// <summary>A damaged server may name any number, and each new level has something to say.</summary>
    [Fact]
    public void A_level_beyond_all_tables_holds_nothing_up()
    {
        SignIn();
        server.Push(new GCParamUpdateList { lParamList = [new() { paramHash = ParamNameDefs.GetIndex(ParamNameDefs.Level), paramValue = "2147483647" }] });
        Until(() => AClientApis.myAvatar!.Level == int.MaxValue);
        Step(1);
    }

    [Fact]
    public void Whoever_leaves_is_reminded_until_they_come_back()
    {
        SignIn();
        var calls = new List<string>();
        RuntimePlugin.Host = (function, _) =>
        {
            calls.Add(function);
            return null;
        };
        game.Client.Pause();
        Assert.Contains("SendNotification", calls);

        calls.Clear();
        game.Client.Resume();
        Assert.Contains("CancelNotifications", calls);
        Assert.DoesNotContain("SendNotification", calls);
    }

    public enum Exit { Pause, PauseForMinutes, PauseWithoutAnswer, Logout, EndOfGame, EndOfGameWithResult }

    /// <summary>The server pays for the rounds that were won, however long it cannot be reached, and never again.</summary>
    [Theory]
    [InlineData(Exit.Pause)]
    [InlineData(Exit.PauseForMinutes)]
    [InlineData(Exit.PauseWithoutAnswer)]
    [InlineData(Exit.Logout)]
    [InlineData(Exit.EndOfGame)]
    [InlineData(Exit.EndOfGameWithResult)]
    public void A_training_that_is_left_without_a_link_is_paid_once(Exit exit)
    {
        SignIn();
        server.Type("level 20");
        server.Type("train 10 3 3");
        Until(() => AClientApis.myAvatar!.Level == 20);
        var ground = GameTables.Current.PVEStageFarmEndless.First();
        var team = AClientApis.myAvatar!.OnGetHeroQueue(InitValueDefs.PveHeroQueueType);
        SceneManager.Instance.Expect(new TrainingGroundBattle(ground.ID, [new(team, [], false, 0)]));
        AClientApis.OnEnterFarm(ground.ID, team);
        Until(() => Battle is { BattlePhash: BattlePhase.Battle });
        Battle!.Clock.Speed = 4;
        Until(() => Battle.Fight.Wave == 2);
        if (exit == Exit.PauseWithoutAnswer)
            NetSession.Delay = 60_000;
        else
            Lose(server.Kill);
        if (exit == Exit.EndOfGameWithResult)
        {
            Battle.SkipBattle();
            Until(() => Battle.BattlePhash == BattlePhase.Result);
        }

        var owed = AClientApis.myAvatar.Gold + TrainingGrounds.Coins(ground, Battle.Fight.Wave, Battle.Outcome?.Beaten ?? 0, isBoosted: true);
        switch (exit)
        {
            case Exit.Pause or Exit.PauseForMinutes or Exit.PauseWithoutAnswer:
                var pause = TestGame.Windows.Open<UI_BattleSettings>()!;
                Step(Frame);
                if (exit == Exit.PauseForMinutes)
                {
                    // The fight needs no server, and a question would cover it.
                    Step(60, LongFrame);
                    Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
                }

                pause.exitButton.Click();
                if (exit == Exit.PauseForMinutes)
                    Step(120, LongFrame);
                break;
            case Exit.Logout:
                SdkPlugins.LoginOut();
                break;
            default:
                Restart();
                break;
        }

        if (exit == Exit.PauseWithoutAnswer)
            Lose(() => { });
        else
            server.Start();
        NetSession.Delay = 0;
        if (exit == Exit.Logout)
            SignIn();
        UntilInCity();
        Until(() => AClientApis.myAvatar!.Gold == owed, () => $"{AClientApis.myAvatar!.Gold} of {owed}");
        Restart();
        UntilInCity();
        Step(5);
        Assert.Equal(owed, AClientApis.myAvatar!.Gold);
    }

    static SceneAI_BattleAuto? Battle => SceneManager.Instance.mSceneAI;

    void Restart()
    {
        game.Dispose();
        game = new TestGame(device, web).Start();
    }

    /// <summary>However often, and whatever happened in between, the login screen ends up with no more than it had the first time.</summary>
    [Fact]
    public void Twenty_troubled_visits_leave_nothing_behind()
    {
        Action[] troubles = [server.CutLinks, Restart, Pause, SlowDown];
        List<WeakReference<object>> visits = [Visit(Restart)];
        Step(2);
        var held = Held();
        for (var i = 1; i < 20; i++)
            visits.Add(Visit(troubles[i % troubles.Length]));
        Until(() => Held() is var now && now.Handlers <= held.Handlers && now.Timers <= held.Timers && now.Components <= held.Components, () => $"{held} became {Held()}");

        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        Assert.InRange(visits.Count(visit => visit.TryGetTarget(out var _)), 0, 1);
        Assert.DoesNotContain(game.Errors, error => error.Contains("Exception", StringComparison.Ordinal));

        void Restart()
        {
            server.Kill();
            server.Start();
        }

        void Pause()
        {
            using (server.Freeze())
                Until(() => !Main.isInitialization);
        }

        void SlowDown()
        {
            NetSession.Delay = 200;
            Step(4);
            NetSession.Delay = 0;
        }
    }

    (int Handlers, int Timers, int Components) Held() =>
        (UEventListener.Instance.Count + ModuleEventManager.Count, Timers.Timer.Count, game.Stage.Root.AllBelow<Component>().Count());

    [MethodImpl(MethodImplOptions.NoInlining)]
    WeakReference<object> Visit(Action trouble)
    {
        SignIn();
        var visit = new WeakReference<object>(Main.moduleList!);
        var avatar = AClientApis.myAvatar!.AvatarID;
        trouble();
        Step(1);
        UntilBack(avatar);
        SdkPlugins.LoginOut();
        Until(() => Main.moduleList is { } modules && !(visit.TryGetTarget(out var old) && old == modules) && !SceneManager.Instance.isChangeScene);
        return visit;
    }

    void SignIn()
    {
        SignInAsGuest();
        Until(() => AClientApis.myAvatar is not null && Main.isInitialization);
        // The opening story leads there at the first time.
        if (SceneManager.Instance.sceneType != SceneType.CityMain)
            Main.EnterScene();
        UntilInCity();
    }

    void UntilInCity() => Until(() => SceneManager.Instance is { sceneType: SceneType.CityMain, isChangeScene: false });

    void SignInAsGuest()
    {
        UI_SDKLoginProcessors? login = null;
        Until(() => (login = TestGame.Windows.GetUIScript<UI_SDKLoginProcessors>()) is { touristlogin.Node.Active: true, IsInitialization: true });
        login!.touristlogin.Click();
    }

    void Lose(Action action)
    {
        action();
        Until(() => !Main.isInitialization);
    }

    /// <summary>News that came before the link was lost may still be on their way, and tell nothing of the new one.</summary>
    static bool IsBack() => Gateway.connected && Main.isInitialization && !NetPromptManager.Instance.HasConnectingPrompt("Reconnect");

    void UntilBack(string avatar)
    {
        Until(IsBack);
        Assert.Equal(avatar, AClientApis.myAvatar!.AvatarID);
    }

    static void Press() =>
        TestGame.Windows.GetUIScript<UI_SecondConfirm>()!.Node.AllBelow<Button>(inactiveToo: false).First().Clicked!();

    void Step(float seconds, float frame = Frame)
    {
        for (; seconds > 0; seconds -= frame)
        {
            game.Stage.Step(frame);
            Thread.Sleep(1);
        }
    }

    // Ten times as fast as the server's clock, which still leaves it a second to echo.
    const float Frame = 0.01f;
    const float LongFrame = 0.3f;

    void Until(Func<bool> condition, Func<string>? because = null)
    {
        for (var start = Environment.TickCount64; !condition(); Step(Frame))
            if (Environment.TickCount64 - start > 20_000)
                throw new TimeoutException(because?.Invoke() ?? string.Join('\n', game.Errors));
    }
}
