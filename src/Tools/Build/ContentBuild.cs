using System.Diagnostics;
using Tools.Art;
using Tools.Sounds;

namespace Tools.Build;

/// <summary>Everything that makes up the game's package.</summary>
public static class ContentBuild
{
    public static int Run(string project, string folder)
    {
        var clock = Stopwatch.StartNew();
        var content = new ContentFolder(project);
        if (!Directory.Exists(content.Full("node_modules")))
        {
            Console.Error.WriteLine("The art's data packages are missing: run scripts/setup");
            return 1;
        }

        var faults = new Package(Path.GetFullPath(folder)).Update([.. Products(content)]);
        foreach (var fault in faults)
            Console.Error.WriteLine(fault);
        Console.WriteLine(faults.Count == 0
            ? $"Package up to date after {clock.Elapsed.TotalSeconds:0.0} s"
            : $"{faults.Count} faults, package not complete");
        return faults.Count == 0 ? 0 : 1;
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
