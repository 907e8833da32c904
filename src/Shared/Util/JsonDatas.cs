using System.Collections.Frozen;
using System.Globalization;

namespace Shared.Util;

/// <summary>The holiday calendar: by year and "MMdd", 0 for a working day, 1 for a day off, 2 for a main holiday.</summary>
public static class JsonDatas
{
    public static IReadOnlyDictionary<int, IReadOnlyDictionary<string, int>> Holidays { get; } =
        new Dictionary<int, IReadOnlyDictionary<string, int>>
        {
            [2020] = Days(
                main: "0101 0125 0126 0127 0404 0501 0625 1001 1002 1003",
                off: "0124 0128 0129 0130 0405 0406 0502 0503 0504 0505 0626 0627 1004 1005 1006 1007 1008",
                worked: "0119 0201 0426 0509 0628 0927 1010"),
        };

    public static int IsTodayHoliday() => ApiDateTime.IsTodayHoliday();

    /// <summary>Years that the calendar lacks have working days only, weekends included.</summary>
    internal static int DayKind(DateTime day)
    {
        if (!Holidays.TryGetValue(day.Year, out var listed))
            return 0;
        if (listed.TryGetValue(day.ToString("MMdd", CultureInfo.InvariantCulture), out var kind))
            return kind;
        return day.DayOfWeek is DayOfWeek.Saturday or DayOfWeek.Sunday ? 1 : 0;
    }

    static FrozenDictionary<string, int> Days(string main, string off, string worked) =>
        new[] { worked, off, main }
            .SelectMany((days, kind) => days.Split(' ').Select(day => KeyValuePair.Create(day, kind)))
            .ToFrozenDictionary();
}
