using System.Globalization;

namespace Shared.Util;

/// <summary>
/// The time on the server's timeline: whole seconds since <see cref="time_begin"/>, without any time zone.
/// Before the first <see cref="SetTime"/> it shows the device's local time.
/// </summary>
public sealed class GameClock(TimeProvider device)
{
    public const long WEEK_SECONDS = 7 * DaySeconds;
    public const int monthSecond = 30 * (int)DaySeconds;

    public static readonly DateTime time_begin = new(2018, 1, 1);
    public static readonly DateTime time_monday030 = time_begin.AddHours(3);

    public const long DaySeconds = 86400;
    const long TwoDaySeconds = 2 * DaySeconds;
    const string TextFormat = "yyyy/MM/dd HH:mm:ss";

    // The first Friday; one of the three kinds of week starts there.
    const long FirstFridaySeconds = 4 * DaySeconds;

    // Set on a network worker and read on the main thread, hence one object that is swapped as a whole.
    volatile Anchor? anchor;

    sealed record Anchor(DateTime Now, long Timestamp);

    public DateTime Now
    {
        get
        {
            if (anchor is not { } set)
                return DeviceTime;

            // Not by the device's time of day, which its user, its time server and summer time move.
            var milliseconds = Math.Round(device.GetElapsedTime(set.Timestamp).TotalMilliseconds, MidpointRounding.AwayFromZero);
            return set.Now.AddTicks((long)milliseconds * TimeSpan.TicksPerMillisecond);
        }
    }

    public TimeSpan TimeFromBegin => TimeSpanFromBegin(Now);

    /// <summary>Monday is 1, Sunday is 7.</summary>
    public int NowDayOfWeek => ((int)Now.DayOfWeek + 6) % 7 + 1;

    /// <summary>Which seven days of the month it is, counted from its first day.</summary>
    public int CurWeekOfMonth => (Now.Day - 1) / 7 + 1;

    public int NowMonth => MonthNumber(Now, yearFactor: 100);

    /// <summary>Months since December 2019.</summary>
    public int MonthFromBegin => MonthNumber(Now, yearFactor: 12) - 24240;

    /// <summary>The fortnight of the year, counted from January 1 and numbered 1 to 12 over and over.</summary>
    public int TwoWeekIndex1to12 => (Now.DayOfYear - 1) / 14 % 12 + 1;

    /// <summary>First and last day of the current fortnight.</summary>
    public KeyValuePair<DateTime, DateTime> TowWeekIndexTimeSession
    {
        get
        {
            var now = Now;
            var first = now.Date.AddDays(-((now.DayOfYear - 1) % 14));
            return new(first, first.AddDays(13));
        }
    }

    public int SecondsToTomorrow => (int)(TimeSpan.FromDays(1) - Now.TimeOfDay).TotalSeconds;

    public DateTime Now3AM => DeviceTime.AddHours(-3);

    DateTime DeviceTime => device.GetLocalNow().DateTime;

    public static TimeSpan TimeSpanFromBegin(DateTime time) => time - time_begin;

    public static long SecondsFromBegin(DateTime dateTime) => (long)TimeSpanFromBegin(dateTime).TotalSeconds;

    public static int SecondsFromToday(DateTime dateTime) =>
        dateTime.Hour * 3600 + dateTime.Minute * 60 + dateTime.Second;

    public static bool IsSameWeek(long iSeconds1, long iSeconds2) => iSeconds1 / WEEK_SECONDS == iSeconds2 / WEEK_SECONDS;

    public static string TimeToString(DateTime time) => time.ToString(TextFormat, CultureInfo.InvariantCulture);

    /// <summary>Reads year, month, day and, if given, hour, minute and second; fewer than three numbers give the smallest date.</summary>
    public static DateTime TimeFromString(string stime)
    {
        var fields = stime.Split(['-', '/', ':', ' '], StringSplitOptions.RemoveEmptyEntries);
        if (fields.Length < 3)
            return DateTime.MinValue;

        int Field(int index) => typeParser.intParse(fields[index]);
        int TimeField(int index) => index < fields.Length ? Field(index) : 0;
        return new DateTime(Field(0), Field(1), Field(2)).AddHours(TimeField(3)).AddMinutes(TimeField(4)).AddSeconds(TimeField(5));
    }

    public void SetTime(int secondsFromStart) => anchor = new(TimeFromSeconds(secondsFromStart), device.GetTimestamp());

    public long SecondsFromBegin() => SecondsFromBegin(Now);

    public double SecondsFromBegin_double() => TimeFromBegin.TotalSeconds;

    public long MinutesFromBegin() => (long)TimeFromBegin.TotalMinutes;

    public long HoursFromBegin() => (long)TimeFromBegin.TotalHours;

    public int DaysFromBegin() => (int)(SecondsFromBegin() / DaySeconds);

    public long SecondsFromBeginUTC() => SecondsFromBegin(device.GetUtcNow().DateTime);

    /// <summary>The date of an epoch second, on request shown in Pacific time as seen from the device's zone.</summary>
    public DateTime TimeFromSeconds(long seconds, bool bPTC = false)
    {
        var time = time_begin.AddSeconds(Math.Max(seconds, 0));
        if (!bPTC)
            return time;

        // By way of the offset, since a direct conversion refuses the hour that summer time skips.
        var utc = DateTime.SpecifyKind(time - device.LocalTimeZone.GetUtcOffset(time), DateTimeKind.Utc);
        return TimeZoneInfo.ConvertTimeBySystemTimeZoneId(utc, "Pacific Standard Time");
    }

    /// <summary>Unix time on devices in the zone of the servers, UTC+8; elsewhere use <see cref="SecondsFrom19700101ms"/>.</summary>
    public long SecondsFrom19700101() => (long)(DeviceTime - DateTime.UnixEpoch.AddHours(8)).TotalSeconds;

    public long SecondsFrom19700101ms() => device.GetUtcNow().ToUnixTimeMilliseconds();

    /// <summary>Weeks since the epoch that start on Monday at 03:00.</summary>
    public int GetWeekArg() => (int)((long)(Now - time_monday030).TotalSeconds / WEEK_SECONDS);

    /// <summary>Start of the current week, for weeks that start on Friday.</summary>
    public long FirstSecondOfWeek()
    {
        var sinceFriday = SecondsFromBegin() - FirstFridaySeconds;
        return sinceFriday >= 0 ? sinceFriday / WEEK_SECONDS * WEEK_SECONDS + FirstFridaySeconds : 0;
    }

    /// <summary>Whether that second lies in the current week, for weeks that start on Monday at midnight.</summary>
    public bool IsSameWeek(long iSeconds) => IsSameWeek(iSeconds, SecondsFromBegin());

    /// <summary>Whether that second lies on the current day, for days that start so many seconds after midnight.</summary>
    public bool IsSameDay(long iSeconds, long deltaSeconds = 0) =>
        (SecondsFromBegin() - deltaSeconds) / DaySeconds == (iSeconds - deltaSeconds) / DaySeconds;

    /// <summary>
    /// Whether a new day has begun since then. A clock that is set back a little begins none; a time more than a day ahead
    /// comes from a wrong clock and counts as past.
    /// </summary>
    public bool IsNewDaySince(long seconds) => seconds / DaySeconds - SecondsFromBegin() / DaySeconds is < 0 or > 1;

    /// <summary>Whether it is still the day of that second or the day after it.</summary>
    public bool IsMoreThanOneDay(long iSeconds, long deltaSeconds = 0) =>
        IsSameDay(iSeconds, deltaSeconds) || IsSameDay(iSeconds + DaySeconds, deltaSeconds);

    /// <summary>Whether that second lies on the day before or after the current one.</summary>
    public bool IsInContinuousTwoDays(long iSeconds) =>
        Math.Abs(iSeconds / DaySeconds - SecondsFromBegin() / DaySeconds) == 1;

    public bool IsBetweenTwoDays(long iSeconds) => Math.Abs(iSeconds - SecondsFromBegin()) <= TwoDaySeconds;

    public long FirstSecondOfTwoDays() => SecondsFromBegin() / TwoDaySeconds * TwoDaySeconds;

    public bool IsSameTwoDays(long iSeconds) => iSeconds / TwoDaySeconds == SecondsFromBegin() / TwoDaySeconds;

    /// <summary>Whether these are the last five minutes of a block of two days.</summary>
    public bool IsFiveMinuteBeforeOneDay() => !IsSameTwoDays(SecondsFromBegin() + 300);

    public bool IsSameMonth(long lastRefreshTime)
    {
        var (time, now) = (TimeFromSeconds(lastRefreshTime), Now);
        return (time.Year, time.Month) == (now.Year, now.Month);
    }

    public bool IsInSomeDays(long beginTime, int day) => SecondsFromBegin(Now.Date) - beginTime < day * DaySeconds;

    public int SecondsFromToday() => SecondsFromToday(DeviceTime);

    public int IsTodayHoliday() => JsonDatas.DayKind(Now);

    static int MonthNumber(DateTime time, int yearFactor) => time.Year * yearFactor + time.Month;
}
