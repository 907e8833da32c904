using Engine.Host;
using Engine.Scene;

namespace Client.Gallery;

/// <summary>The real client with a window, on a device of its own of which nothing stays behind.</summary>
static class TrialGame
{
    /// <summary>Returns when the window is closed.</summary>
    public static void Run(string title, string package, string? editedLayouts, Action<DesktopHost> play)
    {
        var device = Directory.CreateTempSubdirectory("gallery").FullName;
        ClientGame? game = null;
        using (var host = new DesktopHost(new Stage(), title, host =>
        {
            game = new(host.Stage, package, device, editedLayouts);
            play(host);
        }))
            host.Run();
        game?.Dispose();
        Directory.Delete(device, recursive: true);
    }
}
