using Engine.Assets;
using Engine.Scene;
using Tools.Art;
using Tools.Build;
using Xunit;

namespace Game.Tests.Content;

public sealed class PackedPageTests
{
    // Sides that end within a block.
    const int Width = 22, Height = 13;

    static readonly Dictionary<string, Func<int, int, (int Red, int Green, int Blue, int Alpha)>> Pictures = new()
    {
        ["flat"] = static (_, _) => (127, 168, 227, 255),
        ["sky"] = static (x, y) => (90 + x, 140 + y, 230 - y, 255),
        ["shadow"] = static (x, y) => (0, 0, 0, 30 + x * 4 + y * 3),
        ["outline"] = static (x, y) => x + y < 17 ? (35, 25, 66, 255) : (255, 200, 64, 255),
        ["edge"] = static (x, y) => (x * 5 - y * 2) switch { < 20 => (0, 0, 0, 0), > 50 => (248, 252, 248, 255), var alpha => (alpha * 3, alpha * 3, alpha * 3, alpha * 3) },
    };

    [Theory]
    [InlineData("flat", 2)]
    [InlineData("sky", 4)]
    [InlineData("shadow", 2)]
    [InlineData("outline", 8)]
    [InlineData("edge", 40)]
    public void Packing_a_page_hardly_changes_it(string picture, int most)
    {
        var pixels = new byte[Width * Height * 4];
        for (var i = 0; i < Width * Height; i++)
        {
            var (red, green, blue, alpha) = Pictures[picture](i % Width, i / Width);
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) = ((byte)red, (byte)green, (byte)blue, (byte)alpha);
        }

        using var file = new MemoryStream();
        PageFile.Write(file, new Page(Width, Height, pixels), BlockEncoder.Encode);
        file.Position = 0;
        var read = PageFile.Read(file);
        Assert.Equal((Width, Height), (read.Width, read.Height));
        Assert.InRange(pixels.Zip(read.Pixels, static (before, after) => Math.Abs(before - after)).Max(), 0, most);
    }

    /// <summary>Cards go by the same bytes, so the two sides must not merely agree with each other.</summary>
    [Fact]
    public void Blocks_are_read_as_graphics_cards_read_them()
    {
        // Alpha from 10 to 60 and the first eight codes in turn; red to blue, each row with its four codes in turn.
        byte[] block = [10, 60, 0x88, 0xc6, 0xfa, 0x88, 0xc6, 0xfa, 0x00, 0xf8, 0x1f, 0x00, 0xe4, 0xe4, 0xe4, 0xe4];
        var pixels = new byte[64];
        Blocks.Unpack(block, 4, 4, pixels);
        Assert.Equal(
            [255, 0, 0, 10, 0, 0, 255, 60, 170, 0, 85, 20, 85, 0, 170, 30, 255, 0, 0, 40, 0, 0, 255, 50, 170, 0, 85, 0, 85, 0, 170, 255],
            pixels[..32]);
    }

    /// <summary>They take fewer pixels, and must not take another place in the scene for it.</summary>
    [Theory]
    [InlineData("<linearGradient id='g' x2='0' y2='1'><stop stop-color='#3070d0'/><stop offset='1' stop-color='#80c0f0'/></linearGradient><rect width='900' height='602' fill='url(#g)'/>", 0.75f)]
    [InlineData("<rect width='900' height='602' fill='#3070d0'/><path d='M100 100H300V300Z' fill='#ffffff'/>", 1.5f)]
    public void Plain_skies_are_kept_small_and_stay_where_they_are(string markup, float scale)
    {
        var folder = Directory.CreateTempSubdirectory("halyard-").FullName;
        try
        {
            var sky = new Drawing(new(0, 0, 900, 602), markup) { Backdrop = true, Apart = true, Scale = 1.5f };
            AtlasWriter.Write(new PackageWriter(Path.Combine(folder, "assets")), "test", new Dictionary<string, Drawing> { ["sky"] = sky }, [("test", [("sky", "sky")])]);
            using var source = FileSource.Package(folder);
            var sprite = new AssetStore(new Stage(), source).GetSprite("test/sky");
            Assert.Equal(scale, sprite.Scale);
            Assert.Equal((900, 602), (sprite.Size.X, sprite.Size.Y));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
