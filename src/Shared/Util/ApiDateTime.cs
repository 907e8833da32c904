/*
 * Forwards calls to GameClock and holds hardly any logic itself. Members that depend on the
 * present go to the shared Clock instance, while most of those that work purely on their arguments
 * go to static methods of GameClock. StartMonday030Seconds is the exception: it computes a value
 * on first use and keeps it in a settable property.
 */
namespace Shared.Util;

/// <summary>The client's one clock under the names that scripts use. See <see cref="GameClock"/> for the rules.</summary>
public static class ApiDateTime
{
    /// <summary>
    /// Constants are compiled into the assemblies that use them, so callers must be rebuilt when a
    /// value changes.
    /// </summary>
    public const long WEEK_SECONDS = GameClock.WEEK_SECONDS;
    public const int monthSecond = GameClock.monthSecond;

    /// <summary>
    /// DateTime cannot be a C# constant, so these two are read once, when the type is initialised.
    /// </summary>
    public static readonly DateTime time_begin = GameClock.time_begin;
    public static readonly DateTime time_monday030 = GameClock.time_monday030;

    /// <summary>
    /// Shared by the whole process. The members below look it up on each call, so a newly assigned
    /// clock takes effect at once.
    /// </summary>
    public static GameClock Clock { get; set; } = new(TimeProvider.System);

    /// <summary>Scripts may move the start of the week here; 0 until first asked for.</summary>
    public static long _StartMonday030Seconds { get; set; }

    public static long weekly_seconds => WEEK_SECONDS;
    public static DateTime Now => Clock.Now;
    /// <summary>
    /// Gives the same time as Now; no conversion between time zones happens here.
    /// </summary>
    public static DateTime NowPTC => Clock.Now;
    public static TimeSpan TimeFromBegin => Clock.TimeFromBegin;
    public static int NowDayOfWeek => Clock.NowDayOfWeek;
    public static int CurWeekOfMonth => Clock.CurWeekOfMonth;
    public static int NowMonth => Clock.NowMonth;
    public static int MonthFromBegin => Clock.MonthFromBegin;
    public static int TwoWeekIndex1to12 => Clock.TwoWeekIndex1to12;
    public static KeyValuePair<DateTime, DateTime> TowWeekIndexTimeSession => Clock.TowWeekIndexTimeSession;
    public static int SecondsToTomorrow => Clock.SecondsToTomorrow;
    public static DateTime Now3AM => Clock.Now3AM;

    /// <summary>
    /// Acts on the clock installed at the moment of the call, so install a clock first and set its
    /// time afterwards.
    /// </summary>
    public static void SetTime(int secondsFromStart) => Clock.SetTime(secondsFromStart);
    public static TimeSpan TimeSpanFromBegin(DateTime time) => GameClock.TimeSpanFromBegin(time);
    public static long SecondsFromBegin() => Clock.SecondsFromBegin();
    /// <summary>
    /// With an argument the result comes from that time alone; the overload without one asks Clock.
    /// </summary>
    public static long SecondsFromBegin(DateTime dateTime) => GameClock.SecondsFromBegin(dateTime);
    public static double SecondsFromBegin_double() => Clock.SecondsFromBegin_double();
    public static long MinutesFromBegin() => Clock.MinutesFromBegin();
    public static long HoursFromBegin() => Clock.HoursFromBegin();
    public static int DaysFromBegin() => Clock.DaysFromBegin();
    public static long SecondsFromBeginUTC() => Clock.SecondsFromBeginUTC();
    public static DateTime TimeFromSeconds(long seconds, bool bPTC = false) => Clock.TimeFromSeconds(seconds, bPTC);
    public static long SecondsFrom19700101() => Clock.SecondsFrom19700101();
    public static long SecondsFrom19700101ms() => Clock.SecondsFrom19700101ms();
    public static int GetWeekArg() => Clock.GetWeekArg();
    public static long FirstSecondOfWeek() => Clock.FirstSecondOfWeek();
    public static bool IsSameWeek(long iSeconds) => Clock.IsSameWeek(iSeconds);
    /// <summary>
    /// Compares two given times with each other, whereas the overload with one argument leaves the
    /// comparison to Clock.
    /// </summary>
    public static bool IsSameWeek(long iSeconds1, long iSeconds2) => GameClock.IsSameWeek(iSeconds1, iSeconds2);
    public static bool IsSameDay(long iSeconds, long deltaSeconds = 0) => Clock.IsSameDay(iSeconds, deltaSeconds);
    public static bool IsMoreThanOneDay(long iSeconds, long deltaSeconds = 0) => Clock.IsMoreThanOneDay(iSeconds, deltaSeconds);
    public static bool IsInContinuousTwoDays(long iSeconds) => Clock.IsInContinuousTwoDays(iSeconds);
    public static bool IsBetweenTwoDays(long iSeconds) => Clock.IsBetweenTwoDays(iSeconds);
    public static long FirstSecondOfTwoDays() => Clock.FirstSecondOfTwoDays();
    public static bool IsSameTwoDays(long iSeconds) => Clock.IsSameTwoDays(iSeconds);
    public static bool IsFiveMinuteBeforeOneDay() => Clock.IsFiveMinuteBeforeOneDay();
    public static bool IsSameMonth(long lastRefreshTime) => Clock.IsSameMonth(lastRefreshTime);
    public static bool IsInSomeDays(long beginTime, int day) => Clock.IsInSomeDays(beginTime, day);
    public static int SecondsFromToday() => Clock.SecondsFromToday();
    public static int SecondsFromToday(DateTime dateTime) => GameClock.SecondsFromToday(dateTime);
    public static int IsTodayHoliday() => Clock.IsTodayHoliday();
    public static string TimeToString(DateTime time) => GameClock.TimeToString(time);
    public static DateTime TimeFromString(string stime) => GameClock.TimeFromString(stime);

    public static long StartMonday030Seconds()
    {
        // Zero stands for not yet computed, so assigning 0 makes the next call derive the value
        // from time_monday030 again. Any other assigned value is returned as it is. The week
        // checks above are forwarded without this value.
        if (_StartMonday030Seconds == 0)
            _StartMonday030Seconds = SecondsFromBegin(time_monday030);
        return _StartMonday030Seconds;
    }
}
