/*
 * Turns a Drawing into pixels with Skia. Draw works out the size in pixels, Paint renders the
 * markup that Document wraps into a full SVG, and Trim cuts off empty borders where the drawing
 * asks for it. The origin is carried along through scaling and trimming, so that a picture can
 * still be placed by it.
 */
using SkiaSharp;
using Svg.Skia;
using static System.FormattableString;

namespace Tools.Art;

/// <summary>Pixels of a drawing, four bytes each with premultiplied alpha, and where the drawing's origin lies on them.</summary>
public sealed record Picture(int Width, int Height, byte[] Pixels, double OriginX, double OriginY)
{
    public const int PixelSize = 4;

    /// <summary>The same picture without its empty borders, except for what smooth edges need.</summary>
    /// <param name="cut">Whether the drawing may end at the picture's own border.</param>
    public Picture Trim(bool cut)
    {
        // The bounds start inside out so that the first visible pixel sets them. Right and bottom
        // are exclusive, and rows come in rising order, so bottom needs no Max.
        int left = Width, top = Height, right = 0, bottom = 0;
        for (var y = 0; y < Height; y++)
            for (var x = 0; x < Width; x++)
                if (Pixels[(y * Width + x) * PixelSize + 3] != 0)
                    (left, right, top, bottom) = (Math.Min(left, x), Math.Max(right, x + 1), Math.Min(top, y), y + 1);
        // Right is still 0 when no pixel has any alpha; one transparent pixel then stands for the
        // empty picture.
        if (right == 0)
            return new Picture(1, 1, new byte[PixelSize], OriginX, OriginY);
        // Pixels at the border suggest that the box cut the drawing off, so this is an error
        // unless the caller allows it.
        if (!cut && (left == 0 || top == 0 || right == Width || bottom == Height))
            throw new InvalidDataException("the drawing reaches beyond its picture");

        const int Edge = 2;
        (left, top) = (Math.Max(0, left - Edge), Math.Max(0, top - Edge));
        (right, bottom) = (Math.Min(Width, right + Edge), Math.Min(Height, bottom + Edge));
        var pixels = new byte[(right - left) * (bottom - top) * PixelSize];
        for (var y = top; y < bottom; y++)
            Pixels.AsSpan((y * Width + left) * PixelSize, (right - left) * PixelSize)
                .CopyTo(pixels.AsSpan((y - top) * (right - left) * PixelSize));
        // The origin now counts from the new corner: with 150 columns cut off, an origin at 200
        // moves to 50.
        return new Picture(right - left, bottom - top, pixels, OriginX - left, OriginY - top);
    }
}

public static class Raster
{
    public static Picture Draw(Drawing drawing)
    {
        var (x, y, width, height) = drawing.Box;
        // Rounded up so that a partial pixel is kept: 33 units at scale 1.5 make 50 pixels.
        var info = new SKImageInfo(
            (int)Math.Ceiling(width * drawing.Scale), (int)Math.Ceiling(height * drawing.Scale),
            SKColorType.Rgba8888, SKAlphaType.Premul);
        // A box that starts at -200 has its origin at pixel 400 when the scale is 2.
        var result = new Picture(info.Width, info.Height, Paint(drawing, info), -x * drawing.Scale, -y * drawing.Scale);
        // A backdrop is trimmed too, but may touch the border; without either setting the picture
        // keeps the size of its box.
        return drawing.Trim || drawing.Backdrop ? result.Trim(cut: drawing.Backdrop) : result;
    }

    static byte[] Paint(Drawing drawing, SKImageInfo info)
    {
        using var svg = new SKSvg();
        using var picture = svg.FromSvg(Document(drawing))
            ?? throw new InvalidDataException("the markup cannot be drawn");
        using var bitmap = new SKBitmap(info);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        // Scaling the canvas before drawing enlarges the shapes themselves, so edges stay sharp.
        canvas.Scale(drawing.Scale);
        canvas.DrawPicture(picture);
        return bitmap.Bytes;
    }

    static string Document(Drawing drawing)
    {
        var (x, y, width, height) = drawing.Box;
        // The view box puts the box's corner at the top left pixel. Invariant keeps decimal commas
        // out of the attributes.
        return Invariant($"<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{width}\" height=\"{height}\" viewBox=\"{x} {y} {width} {height}\">{drawing.Markup}</svg>");
    }
}
