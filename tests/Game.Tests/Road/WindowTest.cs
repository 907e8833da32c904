using Game.Tests.App;
using Game.Tests.Server;
using Testing;

namespace Game.Tests.Road;

/// <summary>What tests of the game in its window start from: a fresh device, and a server of its own that the game finds.</summary>
public abstract class WindowTest : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("road").FullName;

    protected WindowTest()
    {
        Server = new(Directory.CreateDirectory(Path.Combine(folder, "server")).FullName, BuiltPackage.Folder);
        Environment.SetEnvironmentVariable("HALYARD_CONFIG", Server.Config);
    }

    private protected ServerProcess Server { get; }

    private protected GameWindow OpenGame() => new(Path.Combine(folder, "device"));

    public void Dispose()
    {
        Environment.SetEnvironmentVariable("HALYARD_CONFIG", null);
        Server.Dispose();
        Directory.Delete(folder, recursive: true);
        GC.SuppressFinalize(this);
    }
}
