/*
 * Places rectangles one at a time on a page of fixed size, without turning them. Place chooses
 * among the free areas, and Take then cuts the chosen spot out of them. Free areas may overlap, so
 * one placement has to cut each area it touches. Nothing is given back, so the order of the Place
 * calls affects how much fits.
 */
using System.Drawing;

namespace Tools.Art;

/// <summary>Finds room for rectangles on a page: keeps all largest free areas and takes the one that fits most closely.</summary>
sealed class PagePacker(int width, int height)
{
    readonly List<Rectangle> free = [new(0, 0, width, height)];

    public Point? Place(Size size)
    {
        Rectangle? best = null;
        var bestFit = (int.MaxValue, int.MaxValue);
        foreach (var area in free)
        {
            int restX = area.Width - size.Width, restY = area.Height - size.Height;
            // Compares the smaller remainder first, then the larger. For 30 x 20, an area of 32 x
            // 90 gives (2, 70) and beats one of 50 x 30 with (10, 20).
            var fit = (Math.Min(restX, restY), Math.Max(restX, restY));
            if (restX >= 0 && restY >= 0 && fit.CompareTo(bestFit) < 0)
                (best, bestFit) = (area, fit);
        }

        if (best is not { } place)
            return null;

        Take(new Rectangle(place.Location, size));
        return place.Location;
    }

    void Take(Rectangle taken)
    {
        // ToList is needed because the next line removes these areas from the list the query
        // reads.
        var cut = free.Where(area => area.IntersectsWith(taken)).ToList();
        free.RemoveAll(area => area.IntersectsWith(taken));
        free.AddRange(cut.SelectMany(area => Around(area, taken)));
        // Goes backwards so that RemoveAt does not move areas still to be checked. Of equal areas
        // the first one stays.
        for (var i = free.Count - 1; i >= 0; i--)
            if (free.Where((other, j) => j != i && other.Contains(free[i]) && (other != free[i] || j < i)).Any())
                free.RemoveAt(i);
    }

    /// <summary>
    /// Yields up to four strips that keep the area's full width or height and so overlap. Taking 30
    /// x 20 from the corner of 100 x 100 leaves 70 x 100 and 100 x 80.
    /// </summary>
    static IEnumerable<Rectangle> Around(Rectangle area, Rectangle taken)
    {
        if (taken.Left > area.Left)
            yield return Rectangle.FromLTRB(area.Left, area.Top, taken.Left, area.Bottom);
        if (taken.Right < area.Right)
            yield return Rectangle.FromLTRB(taken.Right, area.Top, area.Right, area.Bottom);
        if (taken.Top > area.Top)
            yield return Rectangle.FromLTRB(area.Left, area.Top, area.Right, taken.Top);
        if (taken.Bottom < area.Bottom)
            yield return Rectangle.FromLTRB(area.Left, taken.Bottom, area.Right, area.Bottom);
    }
}
