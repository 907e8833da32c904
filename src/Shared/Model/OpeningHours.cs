using System.Globalization;

namespace Shared.Model;

/// <summary>When a mode is open: windows that return every week. One that runs past midnight goes on the next day.</summary>
public sealed class OpeningHours
{
    const int Week = 7;

    readonly List<(int Day, TimeSpan Start, TimeSpan Length)> windows = [];

    /// <param name="start">Hours and minutes, with a colon between.</param>
    /// <param name="length">The same.</param>
    /// <param name="days">Monday is 1, Sunday is 7.</param>
    public void Add(string start, string length, IEnumerable<int> days)
    {
        foreach (var day in days)
            windows.Add((day, Read(start), Read(length)));
    }

    public bool IsOpen(DateTime now) => SecondsToClose(now) is not null;

    /// <summary>Rounded up; null while it is closed.</summary>
    public int? SecondsToClose(DateTime now)
    {
        int? left = null;
        foreach (var window in windows)
            for (var weeks = -1; weeks <= 1; weeks++)
                if (Opens(window, now, weeks) is var opens && opens <= now && now <= opens + window.Length)
                    left = Math.Max(left ?? 0, (int)Math.Ceiling((opens + window.Length - now).TotalSeconds));
        return left;
    }

    /// <summary>0 while it is open, and when it never opens.</summary>
    public int SecondsToOpen(DateTime now)
    {
        if (IsOpen(now))
            return 0;
        int? left = null;
        foreach (var window in windows)
            for (var weeks = 0; weeks <= 1; weeks++)
                if (Opens(window, now, weeks) is var opens && opens > now)
                    left = Math.Min(left ?? int.MaxValue, (int)Math.Ceiling((opens - now).TotalSeconds));
        return left ?? 0;
    }

    static DateTime Opens((int Day, TimeSpan Start, TimeSpan Length) window, DateTime now, int weeks)
    {
        var today = ((int)now.DayOfWeek + Week - 1) % Week + 1;
        return now.Date.AddDays(window.Day - today + weeks * Week) + window.Start;
    }

    // Lengths may be longer than a day.
    static TimeSpan Read(string text) => text.Split(':') is [var hours, var minutes]
        ? new(int.Parse(hours, CultureInfo.InvariantCulture), int.Parse(minutes, CultureInfo.InvariantCulture), 0)
        : throw new FormatException($"\"{text}\" is not hours and minutes");
}
