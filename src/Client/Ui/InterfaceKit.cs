using System.Text;
using Engine.Assets;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;

namespace Client.Ui;

/// <summary>What every layout needs: the game's fonts, pictures, texts and themed parts.</summary>
public sealed class InterfaceKit : IDisposable
{
    const string Root = "Game/UI";

    /// <param name="editedLayouts">Where people edit layouts; set, they are read from there.</param>
    /// <param name="areWatched">Whether edited layouts appear as soon as they are saved.</param>
    public InterfaceKit(Stage stage, AssetStore assets, string? editedLayouts = null, bool areWatched = true)
    {
        Assets = assets;
        var heavy = assets.GetFont("NotoSansSC-Black");
        var fonts = new Dictionary<string, Font?>
        {
            ["Plain"] = assets.GetFont("NotoSansSC-Medium", bold: assets.GetFont("NotoSansSC-Bold")),
            ["Strong"] = assets.GetFont("NotoSansSC-Bold", bold: heavy),
            ["Heavy"] = heavy,
            // Chinese titles are set a little smaller, so that both scripts look equally tall.
            ["Display"] = assets.GetFont("LilitaOne", heavy, 0.92f),
        };
        stage.Screen.Font = fonts["Strong"];
        LanguageManager.Changed += ShowTexts;
        Texts.Lookup = LanguageManager.GetValue;
        textChanges = new(() => LanguageManager.Changed -= ShowTexts);

        var types = new LayoutTypes();
        types.AddAssembly(typeof(InterfaceKit).Assembly);
        types.Add(assets.GetSprite);
        types.Add(path => assets.GetFigure(path) ?? throw new FormatException($"there is no figure {path}"));
        types.Add(path => assets.GetEffect(path) ?? throw new FormatException($"there is no effect {path}"));
        types.Add(path => new SceneryData(assets.GetScenery(path) ?? throw new FormatException($"there is no scenery {path}"), assets));
        types.Add(name => fonts.TryGetValue(name, out var font) ? font : throw new FormatException($"\"{name}\" is none of {string.Join(", ", fonts.Keys)}"));
        Layouts = new(types, Texts, Read, Themes);
        if (editedLayouts is not null && areWatched)
            watcher = new(stage, Layouts, editedLayouts);

        // Texts are built by the thread that loads the tables.
        void ShowTexts() => stage.Post(() => Texts.Lookup = LanguageManager.GetValue);

        // People who edit may add, rename or remove a file; everyone else has what came with the package.
        IEnumerable<string> Themes() => editedLayouts is not null && Path.Combine(editedLayouts, "theme") is var folder && Directory.Exists(folder)
            ? Directory.GetFiles(folder, "*.xml", SearchOption.AllDirectories).Select(file => $"{Root}/{Path.GetRelativePath(editedLayouts, file)[..^".xml".Length].Replace('\\', '/')}")
            : LayoutsIn(assets).Where(IsTheme);

        string? Read(string path)
        {
            if (editedLayouts is not null && Path.Combine(editedLayouts, Path.GetRelativePath(Root, path) + ".xml") is var edited && File.Exists(edited))
                return File.ReadAllText(edited);
            return assets.Read(path + ".xml") is { } file ? Encoding.UTF8.GetString(file) : null;
        }
    }

    readonly LayoutWatcher? watcher;
    readonly Subscription textChanges;

    public AssetStore Assets { get; }
    public Texts Texts { get; } = new();
    public LayoutLibrary Layouts { get; }

    /// <summary>Every layout file of the package by its path without ending, those with themed parts included.</summary>
    public static IEnumerable<string> LayoutsIn(AssetStore assets)
    {
        using var list = new StreamReader(assets.Open("files.txt") ?? throw new FileNotFoundException("The package has no file list"));
        while (list.ReadLine() is { } line)
        {
            var path = line.Split('=')[0];
            if (path.StartsWith($"{Root}/", StringComparison.OrdinalIgnoreCase) && path.EndsWith(".xml"))
                yield return path[..^".xml".Length];
        }
    }

    public static bool IsTheme(string path) => path.StartsWith($"{Root}/theme/", StringComparison.OrdinalIgnoreCase);

    public void Dispose()
    {
        watcher?.Dispose();
        textChanges.Dispose();
    }
}
