using Client.Api;
using Client.App;
using Xunit;

namespace Game.Tests.Road;

/// <summary>What every player walks through, against a real server. Each stop leaves a picture in out/road.</summary>
public sealed class RoadTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("road").FullName;
    readonly ServerProcess server;

    public RoadTests()
    {
        server = new(Directory.CreateDirectory(Path.Combine(folder, "server")).FullName);
        Environment.SetEnvironmentVariable("HALYARD_CONFIG", server.Config);
    }

    public void Dispose()
    {
        Environment.SetEnvironmentVariable("HALYARD_CONFIG", null);
        server.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void A_new_player_comes_into_the_city_and_the_next_time_by_themselves()
    {
        using var game = new GameWindow(Path.Combine(folder, "device"));
        EnterCity(game);
        game.Restart();
        game.Reach("second-start", "adventureButton");
        game.Reach("leader", "anCrown");
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_lost_link_comes_back_to_the_same_city()
    {
        using var game = new GameWindow(Path.Combine(folder, "device"));
        EnterCity(game);
        var player = AClientApis.myAvatar!;
        var (id, name, gold) = (player.AvatarID, player.AvatarName, player.GetGold());

        foreach (var (seconds, sees) in new[] { (3, "adventureButton"), (15, "tipText"), (60, "grid") })
        {
            server.Silence();
            game.Pass(seconds);
            game.Reach($"{seconds}-seconds-lost", sees);
            Assert.True(game.Shows(sees));
            server.Resume();
            if (game.Shows("grid"))
                game.Click("grid");
            game.Until(() => !NetPromptManager.Instance.HasConnectingPrompt("Reconnect") && GameMain.Instance.isInitialization, "the link did not come back");
            game.Reach($"{seconds}-seconds-later", "adventureButton");
            Assert.Equal((id, name, gold), (AClientApis.myAvatar!.AvatarID, AClientApis.myAvatar.AvatarName, AClientApis.myAvatar.GetGold()));
        }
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
