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
        game.Reach("sign-in", "touristlogin");
        game.Click("touristlogin");
        game.Reach("opening", "skipButton");
        game.Click("skipButton");
        game.Reach("city", "adventureButton");

        game.Restart();
        game.Reach("second-start", "adventureButton");
        Assert.Empty(game.Errors);
    }
}
