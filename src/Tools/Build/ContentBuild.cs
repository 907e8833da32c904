using System.Diagnostics;
using Tools.Art;
using Tools.Checks;
using Tools.Sounds;
using Tools.Tables;

namespace Tools.Build;

/// <summary>Everything that makes up the game's package.</summary>
public static class ContentBuild
{
    public static int Run(string project, string folder)
    {
        var clock = Stopwatch.StartNew();
        var faults = Update(new ContentFolder(project), folder);
        return Report(faults, $"Package up to date after {clock.Elapsed.TotalSeconds:0.0} s");
    }

    /// <summary>Builds the package and looks for everything that is wrong with it.</summary>
    public static int Check(string project, string folder)
    {
        var content = new ContentFolder(project);
        var faults = Update(content, folder);
        return Report([.. faults, .. ContentChecks.Run(content, faults.Count == 0 ? new AssetIndex(folder) : null)], "The content is sound");
    }

    static IReadOnlyCollection<ContentFault> Update(ContentFolder content, string folder)
    {
        if (!Directory.Exists(content.Full("node_modules")))
            return [new ContentFault("content/package.json", 0, "its packages are missing: run scripts/setup")];

        try
        {
            return new Package(Path.GetFullPath(folder)).Update([.. Products(content)]);
        }
        catch (ContentException error)
        {
            // Without the lists of heroes or atlases there is no telling what to make.
            return error.Faults;
        }
    }

    static int Report(IReadOnlyCollection<ContentFault> faults, string success)
    {
        var distinct = faults.Distinct().OrderBy(fault => fault.File, StringComparer.Ordinal).ThenBy(fault => fault.Line).ToList();
        foreach (var fault in distinct)
            Console.Error.WriteLine(fault);
        Console.WriteLine(distinct.Count switch { 0 => success, 1 => "1 fault", var count => $"{count} faults" });
        return distinct.Count == 0 ? 0 : 1;
    }

    static IEnumerable<Product> Products(ContentFolder content)
    {
        var studio = new Studio(content);
        return
        [
            .. new Atlases(content, new Gallery(content, studio)).Products(),
            .. new Figures(content, studio).Products(),
            .. new SoundProducts(content).Products(),
            .. new Fonts(content).Products(),
            new TableProducts(content).Product(),
            .. new Records(content, studio.Colors).Products(),
            .. new Copies(content).Products(),
        ];
    }
}
