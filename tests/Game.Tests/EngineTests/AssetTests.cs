using System.Text;
using Engine.Assets;
using Engine.Scene;
using Testing;
using Xunit;

namespace Game.Tests.EngineTests;

public sealed class AssetTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("halyard-").FullName;
    readonly List<string> reports = [];

    public void Dispose() => Directory.Delete(folder, recursive: true);

    void Write(string path, byte[] content)
    {
        var file = Path.Combine(folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, content);
    }

    static byte[] AtlasOf(string page, int width) =>
        Encoding.UTF8.GetBytes($$"""{"Pages":["{{page}}"],"Sprites":[{"Name":"Gem","Width":{{width}},"Height":8}]}""");

    [Fact]
    public void Every_place_of_a_fight_finds_its_pictures()
    {
        var stage = new Stage { Failed = (error, where) => reports.Add($"{where}: {error.Message}") };
        using var package = FileSource.Package(BuiltPackage.Folder);
        var assets = new AssetStore(stage, package);
        foreach (var place in TestContent.Tables.SceneList)
            if (assets.GetScenery(place.LevelName) is { } scene)
                new Node(place.LevelName, stage.Root).Add(new Scenery()).Show(scene, assets);
        stage.Step(0);
        Assert.Empty(reports);
    }

    [Fact]
    public void Damaged_files_name_themselves_and_show_something()
    {
        using var page = new MemoryStream();
        PageFile.Write(page, new Page(8, 8, new byte[256]));
        Write("package/assets/good.page", page.ToArray());
        Write("package/assets/cut.page", page.ToArray()[..14]);
        Write("package/assets/UI/Good.atlas.json", AtlasOf("good.page", 8));
        Write("package/assets/wide.atlas.json", AtlasOf("good.page", 9));
        Write("package/assets/torn.atlas.json", "{\"Pages\":["u8.ToArray());
        Write("package/assets/cut.atlas.json", AtlasOf("cut.page", 8));
        Write("package/assets/noise.wav", "RIFF\0\0\0\0WAVEfmt \xff\xff\xff\x7f"u8.ToArray());

        var stage = new Stage { Failed = (error, where) => reports.Add($"{where}: {error.Message}") };
        using var source = FileSource.Package(Path.Combine(folder, "package"));
        var assets = new AssetStore(stage, source);
        Assert.Equal("Gem", assets.GetSprite("ui/good/gem").Name);
        stage.Step(0);
        Assert.Empty(reports);

        string[] faulty = ["ui/good/ruby", "wide/gem", "torn/gem", "none/gem"];
        foreach (var sprite in faulty.Concat(faulty))
            Assert.Same(Sprite.Missing, assets.GetSprite(sprite));
        Assert.Null(assets.GetClip("noise"));
        assets.GetSprite("cut/gem").Picture.Read();

        // Another program holds a file for a moment.
        Write("package/assets/held.wav", "RIFF"u8.ToArray());
        using (File.Open(Path.Combine(folder, "package/assets/held.wav"), FileMode.Open, FileAccess.Read, FileShare.None))
            Assert.Equal((true, null), (assets.Has("held.wav"), assets.GetClip("held")));

        stage.Step(0);
        foreach (var name in new[] { "ui/good/ruby", "wide", "torn", "none", "noise", "held", "cut.page" })
            Assert.Single(reports, r => r.StartsWith($"asset {name}: ", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("Texts/A.txt", "new")]
    [InlineData("texts/b.TXT", "old")]
    [InlineData("texts/../secret.txt", null)]
    [InlineData("/etc/hostname", null)]
    [InlineData("texts/c.txt", null)]
    public void Updates_come_before_the_package_and_no_path_leaves_them(string path, string? expected)
    {
        Write("package/assets/Texts/a.txt", "old"u8.ToArray());
        Write("package/assets/Texts/b.txt", "old"u8.ToArray());
        Write("package/assets/secret.txt", "secret"u8.ToArray());
        Write("data/texts/a.txt", "new"u8.ToArray());
        System.IO.Compression.ZipFile.CreateFromDirectory(Path.Combine(folder, "package"), Path.Combine(folder, "package.zip"));
        foreach (var package in new[] { "package", "package.zip" })
        {
            using var source = FileSource.Package(Path.Combine(folder, package));
            var found = new AssetStore(new Stage(), new FolderSource(Path.Combine(folder, "data")), source).Read(path);
            Assert.Equal(expected, found is null ? null : Encoding.UTF8.GetString(found));
        }
    }

    [Fact]
    public void Settings_survive_a_restart_and_damage()
    {
        var settings = new Settings(folder, reports.Add);
        settings.Set("Sound", 0.25f);
        settings.Set("Count", 3);
        settings.Set("Name", "Marlow\n船");
        settings.SetSecret("Password", "lantern");
        settings.Set("Gone", 1);
        settings.Delete("Gone");
        settings.Save();

        var file = Path.Combine(folder, "settings.json");
        Assert.DoesNotContain("lantern", File.ReadAllText(file));
        settings = new(folder, reports.Add);
        Assert.Equal((0.25f, 3, "Marlow\n船", "lantern", false), (settings.GetFloat("Sound"), settings.GetInt("Count"), settings.GetText("Name"), settings.GetSecret("Password"), settings.Has("Gone")));

        // One damaged key is replaced by its copy; without both the secrets are gone.
        File.WriteAllBytes(Path.Combine(folder, "settings.key"), new byte[32]);
        settings = new(folder, reports.Add);
        Assert.Equal(("lantern", false), (settings.GetSecret("Password", "none"), settings.IsLost));
        settings.Set("Count", 2);
        settings.Save();
        File.WriteAllText(Path.Combine(folder, "settings.key.copy"), "");
        Assert.Equal("lantern", new Settings(folder, reports.Add).GetSecret("Password", "none"));
        File.WriteAllBytes(Path.Combine(folder, "settings.key"), new byte[32]);
        var lost = new Settings(folder, reports.Add);
        Assert.Equal(("none", true), (lost.GetSecret("Password", "none"), lost.IsLost));
        Assert.Empty(reports);

        settings.Set("Count", 3);
        settings.Save();
        settings.Set("Count", 4);
        settings.Save();
        var damaged = File.ReadAllText(file)[..40];
        File.WriteAllText(file, damaged);
        settings = new(folder, reports.Add);
        Assert.Equal((0.25f, 3, false), (settings.GetFloat("Sound"), settings.GetInt("Count"), settings.IsLost));
        Assert.Contains(file, Assert.Single(reports));
        settings.Set("Count", 5);
        settings.Save();
        Assert.Equal(damaged, File.ReadAllText(file + ".damaged"));

        File.WriteAllText(file, damaged);
        File.WriteAllText(file + ".before", """{"Ints":{},"Floats":null,"Texts":{},"Secrets":{}}""");
        settings = new(folder, reports.Add);
        Assert.Equal((0.5f, true), (settings.GetFloat("Sound", 0.5f), settings.IsLost));
    }

    /// <summary>The one that writes last would cost the other its account.</summary>
    [Fact]
    public void Two_games_that_begin_together_have_one_account()
    {
        Settings first = new(folder, Assert.Fail), second = new(folder, Assert.Fail);
        Parallel.Invoke(() => Found(first, "Marlow"), () => Found(second, "Odile"));
        var account = first.GetSecret("Account");
        foreach (var settings in new[] { first, second })
        {
            settings.Set("Volume", settings.GetInt("Volume") + 1);
            settings.Save();
            Assert.Equal((account, false), (new Settings(folder, Assert.Fail).GetSecret("Account"), settings.IsNew));
        }

        static void Found(Settings settings, string account) => settings.Found(() =>
        {
            if (settings.GetSecret("Account") == "")
                settings.SetSecret("Account", account);
        });
    }

    /// <summary>A folder in the place of a file cannot be read by anybody, as a file without the right to read it.</summary>
    [Theory]
    [InlineData("settings.json", "settings.json.before")]
    [InlineData("settings.key", "settings.key.copy")]
    public void Settings_that_cannot_be_read_are_kept(params string[] names)
    {
        var settings = new Settings(folder, reports.Add);
        settings.SetSecret("Account", "old");
        settings.Save();
        var old = File.ReadAllText(Path.Combine(folder, "settings.json"));
        foreach (var path in names.Select(name => Path.Combine(folder, name)))
        {
            File.Delete(path);
            Directory.CreateDirectory(path);
            File.WriteAllText(Path.Combine(path, "inside"), "kept");
        }

        settings = new(folder, reports.Add);
        Assert.Equal(("", true, names.Length), (settings.GetSecret("Account"), settings.IsLost, reports.Count));
        for (var change = 0; change < 3; change++)
        {
            settings.SetSecret("Account", $"new {change}");
            settings.Save();
        }

        settings = new(folder, reports.Add);
        Assert.Equal(("new 2", false), (settings.GetSecret("Account"), settings.IsLost));
        Assert.All(names, name => Assert.Equal("kept", File.ReadAllText(Path.Combine(folder, $"{name}.damaged", "inside"))));
        if (!names.Contains("settings.json"))
            Assert.Equal(old, File.ReadAllText(Path.Combine(folder, "settings.json.damaged")));
    }
}
