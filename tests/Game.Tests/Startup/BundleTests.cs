/*
 * Checks that assets built after the package reach a game that is already installed. OfferChanges
 * writes a small asset folder through Put, has Bundles.Write turn it into update files and offers
 * those on the test web, so it has to run before the first Start. Start then opens a game on one
 * device folder again and again, and what an earlier game downloaded is what a later one finds.
 * That is how the test can damage a downloaded page between two games and watch the game do
 * without it and then recover.
 */
using System.Text;
using System.Text.Json;
using Engine.Assets;
using Engine.Sound;
using Game.Tests.App;
using Testing;
using Tools.Build;
using Xunit;

namespace Game.Tests.Startup;

/// <summary>Newer assets on their way from the tools to the screen.</summary>
public sealed class BundleTests : IDisposable
{
    const string Heads = "Game/UIAtlas/UserHead";
    const string Title = "Game/Sound/BGS/StartGame";
    const string Notice = "Game/UI/Notice/UI_NoticePanel";

    readonly TestWeb web = new();
    readonly string folder = Directory.CreateTempSubdirectory("bundles").FullName;

    public void Dispose()
    {
        web.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Players_see_what_a_bundle_changes()
    {
        OfferChanges();
        using (var game = Start())
        {
            Assert.Equal(8, HeadWidth);
            // The title's sound was offered with the punch's content, so equal lengths show that
            // the update won over the packaged music.
            Assert.Equal(Length("Game/Sound/BattleSE/punch"), Length(Title));
            Assert.Contains("Late news", TestGame.Windows.GetUIScript<Client.Startup.Login.UI_NoticeProcessors>()!.Node.AllBelow<Label>().Select(label => label.Text));
            Assert.Equal("ahoy", RuntimeCommon.GetStringByBuffer(RuntimeCommon.GetLuaBuffer("greeting")));
            Assert.Empty(game.Errors);
        }

        // Without its page an atlas would show anything but its pictures, so both stay away until the next update.
        var page = Directory.GetFiles(Path.Combine(folder, "device/downloads/pages")).Single();
        // One byte less leaves the page in its place but incomplete, so a mere check that the file
        // exists would not notice.
        File.WriteAllBytes(page, File.ReadAllBytes(page)[..^1]);
        using (Start())
            Assert.NotEqual(8, HeadWidth);
        using (Start())
            Assert.Equal(8, HeadWidth);
    }

    static float HeadWidth => ResourcesManager.Instance.GetUIAtlasResources(Heads, "bram")!.Size.X;

    static float Length(string sound) => ((Clip)ResourcesManager.Instance.GetResources(sound)!).Length;

    TestGame Start() => new TestGame(Path.Combine(folder, "device"), web).Start();

    void OfferChanges()
    {
        using var page = new MemoryStream();
        // 256 bytes are 8 × 8 pixels at four bytes each.
        PageFile.Write(page, new Page(8, 8, new byte[256]));
        Put("pages/interface-0.page", page.ToArray());
        Put($"{Heads}.atlas.json", JsonSerializer.SerializeToUtf8Bytes(new AtlasFile { Pages = ["pages/interface-0.page"], Sprites = [new() { Name = "bram", Width = 8, Height = 8, Scale = 1 }] }));
        Put($"{Title}.wav", Packaged("Game/Sound/BattleSE/punch.wav"));
        Put($"{Notice}.xml", Encoding.UTF8.GetBytes(Encoding.UTF8.GetString(Packaged($"{Notice}.xml")).Replace("@Notice_Title", "Late news", StringComparison.Ordinal)));
        Put("lua/greeting.txt", "ahoy"u8.ToArray());

        var updates = Path.Combine(folder, "updates");
        // Heads and Title name single assets, while "Game/UI" and "lua" are folders that take in
        // the notice and the greeting.
        Assert.Equal(0, Bundles.Write(Path.Combine(folder, "package"), updates, [Heads, Title, "Game/UI", "lua"]));
        // Names are made relative with forward slashes, so the web serves the same paths on
        // Windows too.
        foreach (var file in Directory.GetFiles(updates, "*", SearchOption.AllDirectories))
            web.Offer(Path.GetRelativePath(updates, file).Replace('\\', '/'), File.ReadAllBytes(file));
    }

    static byte[] Packaged(string name) => File.ReadAllBytes(Path.Combine(BuiltPackage.Folder, "assets", name));

    void Put(string name, byte[] content)
    {
        var path = Path.Combine(folder, "package/assets", name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, content);
    }
}
