using Engine.Assets;
using SkiaSharp;

namespace Tools.Art;

/// <summary>Pictures for people who want to see what the build made.</summary>
public static class ContactSheets
{
    static readonly SKColor Backdrop = new(0x8f, 0xb4, 0xdc);

    public static void Write(string assets, string folder)
    {
        Directory.CreateDirectory(folder);
        foreach (var file in Directory.GetFiles(assets, "*" + PageFile.Extension, SearchOption.AllDirectories))
        {
            using var stream = File.OpenRead(file);
            var page = PageFile.Read(stream);
            Save(page, Path.Combine(folder, Path.GetFileNameWithoutExtension(file) + ".png"));
        }
    }

    static void Save(Page page, string file)
    {
        var info = new SKImageInfo(page.Width, page.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info);
        surface.Canvas.Clear(Backdrop);
        using var pixels = SKImage.FromPixelCopy(info, page.Pixels);
        surface.Canvas.DrawImage(pixels, 0, 0, SKSamplingOptions.Default);
        using var picture = surface.Snapshot();
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        using var target = File.Create(file);
        png.SaveTo(target);
    }
}
