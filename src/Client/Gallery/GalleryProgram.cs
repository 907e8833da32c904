using Client.Ui;
using Engine.Assets;
using Engine.Host;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Gallery;

/// <summary>Shows layouts without a running game: the sheets of the gallery, or any others by their path.</summary>
public sealed class GalleryProgram(string package, string? editedLayouts)
{
    static readonly string[] Sheets = ["Gallery/Controls", "Gallery/Figures", "Gallery/Texts"];

    /// <summary>One layout in a window; it follows the file while people edit it.</summary>
    public void Show(string? layout) => Run((host, kit, canvas) =>
    {
        kit.Layouts.Builder.ShowsSamples = layout is not null;
        Node? page = null;
        Build();
        kit.Layouts.Changed += Build;

        void Build()
        {
            page?.DestroyNow();
            try
            {
                page = kit.Layouts.Build($"Game/UI/{layout ?? Sheets[0]}", canvas);
            }
            catch (LayoutException fault)
            {
                Console.Error.WriteLine(fault.Message);
            }
        }
    });

    /// <summary>Draws layouts with their sample content to pictures in each language; all of the package when none are named. Faults are thrown.</summary>
    public void Draw(string folder, IReadOnlyList<string> layouts, int width = (int)Screen.Width, int height = (int)Screen.Height) => Run((host, kit, canvas) =>
    {
        host.Stage.Failed = (error, where) => throw new InvalidOperationException(where, error);
        var backdrop = new Node("Backdrop", canvas);
        backdrop.AddRect().Stretch();
        backdrop.Add(new Image { Sprite = kit.Assets.GetSprite("scenes/hall") });
        Directory.CreateDirectory(folder);
        foreach (var layout in layouts.Count > 0 ? layouts : AllLayouts(kit.Assets))
        {
            kit.Layouts.Builder.ShowsSamples = !Sheets.Contains(layout);
            foreach (var (language, ending) in new[] { (LanguageManager.English, "en"), (LanguageManager.Chinese, "zh") })
            {
                LanguageManager.ChangeLanguage(language);
                host.Stage.Step(0);
                var page = kit.Layouts.Build($"Game/UI/{layout}", canvas);
                for (var i = 0; i < 30; i++)
                    host.Stage.Step(1 / 30f);
                File.WriteAllBytes(Path.Combine(folder, $"{layout.Replace('/', '-')}.{ending}.png"), host.TakePicture(width, height));
                page.DestroyNow();
            }
        }

        host.Exit();
    });

    static IEnumerable<string> AllLayouts(AssetStore assets) =>
        InterfaceKit.LayoutsIn(assets).Where(static path => !InterfaceKit.IsTheme(path)).Select(static path => path["Game/UI/".Length..]);

    void Run(Action<DesktopHost, InterfaceKit, Node> start)
    {
        using var host = new DesktopHost(new Stage(), "Halyard: gallery", host =>
        {
            var stage = host.Stage;
            var assets = new AssetStore(stage, FileSource.Package(package));
            new TableManager(file => assets.Open(file) ?? throw new FileNotFoundException(file), LanguageManager.Initialize).Initialize(LanguageManager.systemLanguage);
            var kit = new InterfaceKit(stage, assets, editedLayouts);
            var canvas = new Node("Canvas");
            canvas.AddRect().SizeDelta = new(Screen.Width, Screen.Height);
            canvas.Add<Canvas>();
            canvas.Parent = stage.Root;
            try
            {
                start(host, kit, canvas);
            }
            catch (Exception fault) when (fault is LayoutException or FileNotFoundException)
            {
                Console.Error.WriteLine(fault.Message);
                Environment.ExitCode = 1;
                host.Exit();
            }
        });
        host.Run();
    }
}
