using SkiaSharp;
using Tools.Build;

namespace Tools.Art;

/// <summary>Words that are part of a picture, as outlines of the display face. All other text is written by the game.</summary>
public sealed class Lettering(ContentFolder content)
{
    const float Size = 36;
    const float Edge = Size * 0.2f;

    readonly Lazy<SKTypeface> face = new(() =>
        SKTypeface.FromFile(content.Full("node_modules/@expo-google-fonts/lilita-one/400Regular/LilitaOne_400Regular.ttf")));

    /// <summary>A word with an ink edge, running through the colours from top to bottom.</summary>
    public Drawing Draw(string word, string[] colors)
    {
        using var font = new SKFont(face.Value, Size);
        using var outline = font.GetTextPath(word);
        var bounds = outline.TightBounds;
        outline.Transform(SKMatrix.CreateTranslation(-bounds.MidX, -bounds.MidY));
        var path = outline.ToSvgPathData();
        var (paint, definition) = Svg.Gradient(across: false, [.. colors.Select((color, i) => ((double)i / Math.Max(1, colors.Length - 1), color))]);
        return new Drawing(Box.Around(bounds.Width / 2 + Edge, bounds.Height / 2 + Edge), definition
            + Svg.Place(0, Size * 0.07, Svg.Swollen(path, Colors.Ink, Size * 0.24))
            + Svg.Swollen(path, Colors.Ink, Size * 0.24)
            + Svg.Fill(path, paint));
    }
}
