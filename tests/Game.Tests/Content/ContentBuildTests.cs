using Tools.Art;
using Tools.Build;
using Tools.Sounds;
using Xunit;

namespace Game.Tests.Content;

public sealed class ContentBuildTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("content").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    static string Project
    {
        get
        {
            var path = AppContext.BaseDirectory;
            while (!File.Exists(Path.Combine(path, "Halyard.slnx")))
                path = Path.GetDirectoryName(path)!;
            return path;
        }
    }

    /// <summary>Players download what changed: the same sources must not look like a change.</summary>
    [Fact]
    public void Building_twice_gives_the_same_bytes()
    {
        var content = new ContentFolder(Project);
        var studio = new Studio(content);
        Product[] products =
        [
            new Atlases(content, new Gallery(content, studio)).Products().First(),
            new Figures(content, studio).Products().First(),
            new SoundProducts(content).Products().Last(),
        ];

        string[] packages = [Path.Combine(folder, "one"), Path.Combine(folder, "two")];
        foreach (var package in packages)
            Assert.Empty(new Package(package).Update(products));

        var files = Directory.GetFiles(packages[0], "*", SearchOption.AllDirectories);
        Assert.NotEmpty(files);
        Assert.All(files, file => Assert.Equal(File.ReadAllBytes(file), File.ReadAllBytes(file.Replace(packages[0], packages[1]))));
    }

    [Fact]
    public void Damaged_sources_are_all_named_and_leave_no_package_behind()
    {
        CopyArt();
        Write("atlases.xml", """
            <Atlases>
              <Sheet name="test">
                <Atlas path="ui" all="ui">
                  <Sprite name="lost" drawing="ui/not-there" />
                  <Sprite name="undressed" drawing="figures/bram" />
                </Atlas>
              </Sheet>
            </Atlases>
            """);
        Write("sprites/ui/torn.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 8 8\">\n  <path d=\"M0 0");
        Write("sprites/ui/boxless.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\" />");

        var content = new ContentFolder(folder);
        var package = Path.Combine(folder, "package");
        var faults = new Package(package).Update([.. new Atlases(content, new Gallery(content, new Studio(content))).Products()]);

        Assert.Equal(
            ["content/art/atlases.xml(4)", "content/art/parts/puppet/knight.svg(0)", "content/art/sprites/ui/boxless.svg(1)", "content/art/sprites/ui/torn.svg(2)"],
            faults.Select(fault => $"{fault.File}({fault.Line})").Order());
        Assert.False(File.Exists(Path.Combine(package, "assets", "files.txt")));
    }

    [Fact]
    public void What_a_broken_build_has_begun_is_made_anew()
    {
        Write("source", "");
        var (package, isBroken) = (Path.Combine(folder, "package"), false);
        var product = new Product("halves", [Path.Combine(folder, "content", "art", "source")], writer =>
        {
            using var file = writer.Create("halves");
            file.WriteByte(1);
            if (isBroken)
                throw new IOException("The power has failed");
            file.WriteByte(2);
        });
        Assert.Empty(new Package(package).Update([product]));
        Directory.Delete(package, recursive: true);
        isBroken = true;
        Assert.ThrowsAny<Exception>(() => new Package(package).Update([product]));
        isBroken = false;
        Assert.Empty(new Package(package).Update([product]));
        Assert.Equal([1, 2], File.ReadAllBytes(Path.Combine(package, "assets", "halves")));
    }

    void CopyArt()
    {
        foreach (var file in Directory.GetFiles(Path.Combine(Project, "content", "art", "data")))
            Write($"data/{Path.GetFileName(file)}", File.ReadAllText(file));
    }

    void Write(string path, string text)
    {
        var target = Path.Combine(folder, "content", "art", path);
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        File.WriteAllText(target, text);
    }
}
