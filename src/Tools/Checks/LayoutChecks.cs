/*
 * Checks the interface layouts in two passes that share one set of faults. Run reads the themes
 * into parts, then parses the remaining layouts and compares the names in their attributes with
 * the known texts and assets. If there is a package and the themes gave no fault, Build parses the
 * layouts again and builds them in a trial kit. Try turns a LayoutException from either pass into
 * a fault, while Check adds its faults without throwing and so can find several in one layout.
 */
using Client.Ui;
using Client.Ui.Cells;
using Client.Ui.Common;
using Client.Ui.Pve.Map;
using Engine.Assets;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Tables;
using Tools.Build;
using Tools.Tables;

namespace Tools.Checks;

/// <summary>Finds layouts that cannot be read and names in them that lead nowhere.</summary>
public sealed class LayoutChecks(ContentFolder content, AssetIndex? assets, IReadOnlySet<string> texts)
{
    /// <summary>
    /// A set, because both passes parse the same layouts and would otherwise report the same fault
    /// twice.
    /// </summary>
    readonly HashSet<ContentFault> faults = [];
    readonly LayoutParts parts = new();

    public IReadOnlyCollection<ContentFault> Run()
    {
        var themes = content.Files("ui/theme", "*.xml");
        foreach (var theme in themes)
            Try(theme, parts.AddTheme);
        // Taken before the layouts are read, so only a fault in a theme stops the building; one in
        // a layout does not keep the others from being built.
        var canBuild = assets is not null && faults.Count == 0;
        var layouts = content.Files("ui", "*.xml").Except(themes).ToList();
        foreach (var layout in layouts)
            Try(layout, (file, text) => Check(parts.Parse(file, text)));
        if (canBuild)
            Build(layouts, assets!.Package);
        return faults;
    }

    /// <summary>Builds each one as the game does, outside any scene.</summary>
    void Build(IReadOnlyList<string> layouts, string package)
    {
        var stage = new Stage();
        var store = new AssetStore(stage, FileSource.Package(package));
        // The tables come before the first layout because CheckSeas reads GameTables.Current. A
        // missing table throws outside Try and ends the run instead of becoming a fault.
        new TableManager(file => store.Open(file) ?? throw new FileNotFoundException(file), LanguageManager.Initialize).Initialize(LanguageManager.English);
        using var kit = new InterfaceKit(stage, store, content.Full("ui"));
        kit.Layouts.Builder.IsTrial = true;
        foreach (var layout in layouts)
            Try(layout, (file, text) =>
            {
                var root = parts.Parse(file, text);
                kit.Layouts.Builder.Build(root, null);
                CheckSeas(root);
            });
    }

    /// <summary>Tables know the places of stages by their numbers. With too few of them a chapter would lie in the last sea, which is the guild's.</summary>
    static void CheckSeas(LayoutElement root)
    {
        // Seas with 5, 5 and 3 lanterns give 10 places, as the last sea is left out, so the
        // highest StagePosition has to be 10. A layout without seas passes.
        var seas = All(root).Where(static element => element.Type == nameof(Sea)).ToList();
        var places = seas.SkipLast(1).Sum(static sea => All(sea).Count(static element => element["class"] == nameof(StageLantern)));
        if (seas.Count > 0 && GameTables.Current.PVEStage.Max(static stage => stage.StagePosition) is var last && last != places)
            throw seas[^1].Error($"the last StagePosition of PVEStage is {last}, but the seas before the guild's have {places} places");

        // Parents come before their children, so the seas keep the order of the layout and the
        // last in the list is the last in the file.
        static IEnumerable<LayoutElement> All(LayoutElement element) => element.Children.SelectMany(All).Prepend(element);
    }

    void Try(string path, Action<string, string> read)
    {
        try
        {
            read(content.Named(path), File.ReadAllText(path));
        }
        catch (LayoutException error)
        {
            Add(error);
        }
    }

    void Add(LayoutException error) => faults.Add(new(error.File, error.Line, error.Fault));

    void Check(LayoutElement element)
    {
        foreach (var (name, value) in element.Attributes)
        {
            if (value.StartsWith('@') && value.Length > 1 && !texts.Contains(value[1..]))
                Add(element.Error(name, $"{name}: there is no text {value[1..]}"));
            if (assets is not null && assets.IsPath(value) && !assets.Has(value))
                Add(element.Error(name, $"{name}: there is no {value}"));
            // Without assets the comparison yields null, which is not false, so nothing is
            // reported.
            if (name == "sound" && value is not ("" or "click") && assets?.Has($"Game/Sound/SE/{value}") == false)
                Add(element.Error(name, $"{name}: there is no Game/Sound/SE/{value}"));
            // Only the first unknown key of the list is reported.
            if (name == "keys" && element.Type == nameof(UIRedTipsItem) && Array.Find(value.Split(','), static key => !IsDot(key)) is { } unknown)
                Add(element.Error(name, $"{name}: there is no {nameof(RedTipsType)} {unknown}, so the dot would never show"));
        }

        foreach (var child in element.Children)
            Check(child);
    }

    /// <summary>Some are known by a number, and those of activities by theirs.</summary>
    static bool IsDot(string key) => Enum.TryParse<RedTipsType>(key, out _) || key.StartsWith("Activity", StringComparison.Ordinal);
}
