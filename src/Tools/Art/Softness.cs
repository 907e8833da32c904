using Engine.Assets;

namespace Tools.Art;

/// <summary>
/// Glows, shadows and plain skies have no edges. They are often drawn much larger than they are, which would show the
/// blocks of a packed page, and need fewer pixels than everything else.
/// </summary>
static class Softness
{
    /// <summary>Glows bend a little in their middle; edges differ by far more.</summary>
    const int Bend = 8;

    /// <summary>Differences that nobody sees.</summary>
    const int Unseen = 2;

    /// <summary>Glows become no smaller than this: they are drawn several times as large.</summary>
    const int SmallestSide = 256;

    /// <summary>What is larger is never enlarged, and its blocks are too small to be seen.</summary>
    const int LargestArea = 512 * 512;

    /// <summary>Better not packed.</summary>
    public static bool IsSoft(Picture picture) => picture.Width * picture.Height <= LargestArea && IsLikeItsHalf(picture, Bend);

    /// <summary>As small as it may be without looking different.</summary>
    public static (Drawing Drawing, Picture Picture) Shrink(Drawing drawing, Picture picture)
    {
        while (Math.Min(picture.Width, picture.Height) >= SmallestSide * 2 && IsLikeItsHalf(picture, Unseen))
        {
            // Only a layer of a scene knows its place, so that it may grow by a row.
            if (drawing.Backdrop)
                picture = Even(picture);
            if (picture.Width % 2 + picture.Height % 2 > 0)
                break;
            picture = new Picture(picture.Width / 2, picture.Height / 2, Shrinking.Halve(picture.Pixels, picture.Width, picture.Height), picture.OriginX / 2, picture.OriginY / 2);
            drawing = drawing with { Scale = drawing.Scale / 2 };
        }

        return (drawing, picture);
    }

    static Picture Even(Picture picture)
    {
        int width = picture.Width + picture.Width % 2, height = picture.Height + picture.Height % 2;
        var pixels = new byte[width * height * Picture.PixelSize];
        for (var y = 0; y < height; y++)
        {
            var row = picture.Pixels.AsSpan(Math.Min(y, picture.Height - 1) * picture.Width * Picture.PixelSize, picture.Width * Picture.PixelSize);
            var target = pixels.AsSpan(y * width * Picture.PixelSize, width * Picture.PixelSize);
            row[^Picture.PixelSize..].CopyTo(target[^Picture.PixelSize..]);
            row.CopyTo(target);
        }

        return picture with { Width = width, Height = height, Pixels = pixels };
    }

    static bool IsLikeItsHalf(Picture picture, int most)
    {
        int width = picture.Width / 2, height = picture.Height / 2;
        if (width < 2 || height < 2)
            return false;
        var half = Shrinking.Halve(picture.Pixels, picture.Width, picture.Height);
        for (var y = 0; y < height * 2; y++)
            for (var x = 0; x < width * 2; x++)
            {
                // Each pixel lies a quarter of the way from one pixel of the half to the next.
                int left = x / 2, top = y / 2;
                int nextX = Math.Clamp(left + (x % 2 == 0 ? -1 : 1), 0, width - 1), nextY = Math.Clamp(top + (y % 2 == 0 ? -1 : 1), 0, height - 1);
                for (var channel = 0; channel < Picture.PixelSize; channel++)
                {
                    var between = (At(left, top) * 9 + At(nextX, top) * 3 + At(left, nextY) * 3 + At(nextX, nextY) + 8) / 16;
                    if (Math.Abs(between - picture.Pixels[(y * picture.Width + x) * Picture.PixelSize + channel]) > most)
                        return false;

                    int At(int column, int row) => half[(row * width + column) * Picture.PixelSize + channel];
                }
            }

        return true;
    }
}
