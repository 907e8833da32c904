/*
 * Drives the client in a real window through sign-in, lost links and changes of language, captain
 * and server. Each test runs whole inside WindowThread.Run, opens a window with OpenGame and goes
 * through EnterCity before it does anything of its own. The steps follow the screens: Reach names
 * a stop and a control expected there, and Click acts on one. Results are read from static client
 * state such as AClientApis.myAvatar, so they have to be read again after a restart or reconnect.
 */
using Client.Api;
using Shared.Net;
using Xunit;

namespace Game.Tests.Road;

/// <summary>What every player walks through, against a real server. Each stop leaves a picture in out/road.</summary>
public sealed class RoadTests : WindowTest
{
    [Fact]
    public void A_new_player_comes_into_the_city_and_the_next_time_by_themselves() => WindowThread.Run(() =>
    {
        using var game = OpenGame();
        EnterCity(game);
        // Only the first start goes through the sign-in; after this one the city has to appear
        // without a click.
        game.Restart();
        game.Reach("second-start", "adventureButton");
        game.Reach("leader", "anCrown");
        Assert.Empty(game.Errors);
    });

    [Fact]
    public void A_lost_link_comes_back_to_the_same_city() => WindowThread.Run(() =>
    {
        using var game = OpenGame();
        EnterCity(game);
        var player = AClientApis.myAvatar!;
        // Kept as plain values, because myAvatar may be another object once the link is back.
        var (id, name, gold) = (player.AvatarID, player.AvatarName, player.GetGold());

        // Each cut lasts longer and has its own sign: after 3 seconds the city still shows, after
        // 15 the tipText, after 60 the grid.
        foreach (var (seconds, sees) in new[] { (3, "adventureButton"), (15, "tipText"), (60, "grid") })
        {
            Server.Silence();
            game.Pass(seconds);
            game.Reach($"{seconds}-seconds-lost", sees);
            Assert.True(game.Shows(sees));
            Server.Resume();
            // The click waits for Resume, since a stopped server could not answer a new attempt.
            if (game.Shows("grid"))
                game.Click("grid");
            game.Until(() => !NetPromptManager.Instance.HasConnectingPrompt("Reconnect") && GameMain.Instance.isInitialization, "the link did not come back");
            game.Reach($"{seconds}-seconds-later", "adventureButton");
            Assert.Equal((id, name, gold), (AClientApis.myAvatar!.AvatarID, AClientApis.myAvatar.AvatarName, AClientApis.myAvatar.GetGold()));
        }
    });

    [Fact]
    public void A_player_changes_language_captain_and_server_and_starts_where_they_left() => WindowThread.Run(() =>
    {
        using var game = OpenGame();
        EnterCity(game);
        var first = AClientApis.myAvatar!.AvatarID;

        OpenSettings(game);
        game.Click("dropdownButton");
        game.Reach("language", "simplifiedChineseBn");
        game.Click("simplifiedChineseBn");
        game.Click("yellowbuttonObj");
        // Without this wait the next Reach could find the button of the old city and the checks
        // would read the old state.
        game.Until(() => AClientApis.myAvatar is null, "the game did not start again");
        game.Reach("other-language", "adventureButton");
        Assert.Equal(first, AClientApis.myAvatar!.AvatarID);
        Assert.Equal("确定", LanguageManager.GetValue("CommonConfirm"));

        OpenSettings(game);
        game.Click("newAvatarButton");
        game.Reach("new-captain", "playernameInput");
        UIManager.Instance.GetUIScript<UI_LoginCreateAvatar>()!.playernameInput.Text = "Second";
        game.Click("createButton");
        game.Until(() => AClientApis.myAvatar?.AvatarName == "Second", "the new captain did not come");
        game.Reach("second-captain", "adventureButton");
        var second = AClientApis.myAvatar!.AvatarID;

        game.Restart();
        game.Reach("start-with-second", "adventureButton");
        Assert.Equal(second, AClientApis.myAvatar!.AvatarID);

        // Looking at the servers and staying leaves the game as it is; another one knows nothing of these captains.
        OpenSettings(game);
        // The answer buttonObj stays, so the gateway must still be connected; yellowbuttonObj
        // moves to the other server.
        ChooseNewServer(game, "buttonObj");
        Assert.True(AConnections.Instance.Gateway.connected);
        ChooseNewServer(game, "yellowbuttonObj");
        game.Reach("another-server", "skipButton");
        game.Click("skipButton");
        game.Reach("another-city", "adventureButton");
        Assert.Equal("2", GameMain.Instance.LastLoginServer);
        Assert.NotEqual(second, AClientApis.myAvatar!.AvatarID);
        Assert.Empty(game.Errors);
    });

    static void OpenSettings(GameWindow game)
    {
        // The guide speaks to every new captain first.
        string[] ways = ["skipButtonL", "skipButtonR", "skipButton", "settingsButton"];
        // One click a second on the first control of the list that shows, so skip buttons go
        // before settings. First throws when none of the four shows.
        for (var attempts = 0; attempts < 12 && !game.Shows("bgmSoundSlider"); attempts++)
        {
            game.Pass(1);
            game.Click(ways.First(game.Shows));
        }

        game.Click("profileToggle");
        game.Reach("settings", "sdkloginOut");
    }

    static void ChooseNewServer(GameWindow game, string answer)
    {
        game.Click("changeServerButton");
        game.Reach("servers", "newServerObejct");
        game.Click("newServerObejct");
        game.Reach("question", answer);
        game.Click(answer);
        game.Pass(1);
    }

    static void EnterCity(GameWindow game)
    {
        game.Reach("sign-in", "touristlogin");
        game.Click("touristlogin");
        game.Reach("opening", "skipButton");
        game.Click("skipButton");
        game.Reach("city", "adventureButton");
    }
}
