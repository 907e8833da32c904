namespace Shared.Model;

/// <summary>
/// The ways between the islands of an expedition. An island is a number from 0; a road from a to b has b − a resting places,
/// whose numbers tell where they lie.
/// </summary>
public static class ExpeditionRoads
{
    /// <summary>As painted on the chart: each island with its neighbours. The straight way stands first, the islands beside it behind.</summary>
    public const string All = "0:1,2|1:0,3|3:1,2,4,5|4:3,6|6:4,5,7,8|7:6,9|9:7,8,10,11|10:9,12|12:10,11,13|13:12|2:0,3|5:3,6|8:6,9|11:9,12";

    const int Far = 10_000, Near = 100;

    /// <summary>The number of a resting place.</summary>
    /// <param name="a">The island with the lower number.</param>
    /// <param name="index">0 is the place next to it.</param>
    public static int PointOf(int a, int b, int index) => Far * b + Near * a + index;

    public static bool IsIsland(int point) => point < Near;

    /// <summary>Walks along a road, no farther than its end.</summary>
    /// <param name="point">An island or a resting place on the way.</param>
    /// <param name="from">The island that was left last.</param>
    /// <param name="to">The island ahead.</param>
    /// <returns>Where the walk ends and how many steps it took.</returns>
    public static (int Point, int Steps) Walk(int point, int from, int to, int steps)
    {
        var (low, high) = (Math.Min(from, to), Math.Max(from, to));
        var places = high - low;

        // How far it is already, with the islands as 0 and places + 1.
        var done = IsIsland(point) ? 0 : to > from ? point % Near + 1 : places - point % Near;
        var reached = Math.Min(done + steps, places + 1);
        var end = reached > places ? to : reached == 0 ? from : PointOf(low, high, to > from ? reached - 1 : places - reached);
        return (end, reached - done);
    }
}
