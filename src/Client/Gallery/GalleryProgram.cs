using Client.Ui;
using Engine.Assets;
using Engine.Drawing;
using Engine.Host;
using Engine.Scene;

namespace Client.Gallery;

/// <summary>Shows every widget, figure and effect of the engine in the game's look, or draws the sheets to a folder.</summary>
public static class GalleryProgram
{
    static readonly string[] Sheets = ["Controls", "Figures", "Texts"];

    public static void Run(string package, string? pictures)
    {
        var stage = new Stage();
        if (pictures is not null)
            stage.Failed = (error, where) => throw new InvalidOperationException(where, error);
        using var host = new DesktopHost(stage, "Halyard: gallery", host => Start(host, package, pictures));
        host.Run();
    }

    static void Start(DesktopHost host, string package, string? pictures)
    {
        var stage = host.Stage;
        var kit = new InterfaceKit(stage, new AssetStore(stage, FileSource.Package(package)));
        var canvas = new Node("Canvas");
        canvas.AddRect().SizeDelta = new(Screen.Width, Screen.Height);
        canvas.Add<Canvas>();
        canvas.Parent = stage.Root;
        foreach (var sheet in Sheets)
        {
            var page = kit.Layouts.Build($"Game/UI/Gallery/{sheet}", canvas);
            if (pictures is null)
                continue;
            for (var i = 0; i < 30; i++)
                stage.Step(1 / 30f);
            Directory.CreateDirectory(pictures);
            File.WriteAllBytes(Path.Combine(pictures, $"{sheet}.png"), host.TakePicture((int)Screen.Width, (int)Screen.Height));
            page.DestroyNow();
        }

        if (pictures is not null)
            host.Exit();
    }
}
