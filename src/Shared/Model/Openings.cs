namespace Shared.Model;

/// <summary>On which days modes are open, for the screens that show it and the server that decides.</summary>
public static class Openings
{
    const int LastTowerDay = 14;
    const int Week = 7;

    /// <summary>The tower is open for the first half of each month.</summary>
    public static bool IsTowerOpen(DateTime now) => now.Day <= LastTowerDay;

    /// <summary>The moment at which this month's tower closes.</summary>
    public static DateTime TowerCloses(DateTime now) => new DateTime(now.Year, now.Month, 1).AddDays(LastTowerDay);

    /// <summary>The moment at which the next tower opens.</summary>
    public static DateTime TowerOpens(DateTime now) => new DateTime(now.Year, now.Month, 1).AddMonths(1);

    /// <param name="days">Monday is 1, Sunday is 7.</param>
    public static bool IsFarmOpen(IEnumerable<int> days, DateTime now) => days.Contains(DayOfWeek(now));

    /// <summary>How long an open farm stays open, or until a closed one opens; null where nothing ever changes.</summary>
    public static TimeSpan? UntilFarmChanges(IReadOnlyCollection<int> days, DateTime now)
    {
        var isOpen = IsFarmOpen(days, now);
        for (var later = 1; later <= Week; later++)
            if (IsFarmOpen(days, now.Date.AddDays(later)) != isOpen)
                return now.Date.AddDays(later) - now;
        return null;
    }

    static int DayOfWeek(DateTime day) => ((int)day.DayOfWeek + Week - 1) % Week + 1;
}
