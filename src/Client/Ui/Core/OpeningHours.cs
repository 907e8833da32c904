using System.Globalization;

namespace Client.Ui.Core;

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

    /// <summary>Null while it is closed.</summary>
    public int? SecondsToClose(DateTime now) => At(now).Where(w => w.Open <= now && now <= w.Close).Select(w => (int?)(w.Close - now).TotalSeconds).Max();

    /// <summary>0 while it is open, and when it never opens.</summary>
    public int SecondsToOpen(DateTime now) =>
        IsOpen(now) ? 0 : At(now).Where(w => w.Open > now).Select(w => (int)(w.Open - now).TotalSeconds).DefaultIfEmpty().Min();

    /// <summary>Every window on its last, present and next day.</summary>
    IEnumerable<(DateTime Open, DateTime Close)> At(DateTime now)
    {
        var today = ((int)now.DayOfWeek + Week - 1) % Week + 1;
        return from window in windows
               from weeks in new[] { -1, 0, 1 }
               let open = now.Date.AddDays(window.Day - today + weeks * Week) + window.Start
               select (open, open + window.Length);
    }

    // Lengths may be longer than a day.
    static TimeSpan Read(string text) => text.Split(':') is [var hours, var minutes]
        ? new(int.Parse(hours, CultureInfo.InvariantCulture), int.Parse(minutes, CultureInfo.InvariantCulture), 0)
        : throw new FormatException($"\"{text}\" is not hours and minutes");
}
