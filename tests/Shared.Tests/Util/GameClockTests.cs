/*
 * Tests GameClock and SameDay with a device clock that the tests set by hand. Most tests call At,
 * which turns a date text into seconds from time_begin and passes them to SetTime, and then ask
 * the clock about that moment. SetTime must come first, because until then the clock shows the
 * device's local time. The private Device supplies local time, zone and uptime separately, so a
 * test can change one without the others.
 */
using System.Globalization;
using Shared.Util;

namespace Shared.Tests.Util;

public sealed class GameClockTests
{
    readonly Device device = new();
    readonly GameClock clock;

    public GameClockTests() => clock = new(device);

    [Fact]
    public void Follows_the_server_once_set()
    {
        device.LocalNow = new(2021, 5, 6, 7, 8, 9);
        Assert.Equal(device.LocalNow, clock.Now);

        clock.SetTime(1000);
        // Only uptime moves the clock once it is set, so the hour added to local time below must
        // have no effect. 1000 s + 2500.5 ms is 1002500.5 ms, rounded up to 1002501.
        device.Uptime += TimeSpan.FromMilliseconds(2500.5);
        device.LocalNow += TimeSpan.FromHours(1);
        Assert.Equal(GameClock.time_begin.AddMilliseconds(1002501), clock.Now);
        // Whole seconds are cut, not rounded: 1002.501 gives 1002.
        Assert.Equal(1002, clock.SecondsFromBegin());

        // A negative time is raised to zero.
        clock.SetTime(-5);
        Assert.Equal(GameClock.time_begin, clock.Now);
    }

    /// <summary>
    /// time_begin is Monday 1 January 2018. The first Friday starts after 4 * 86400 = 345600
    /// seconds and the next a week later at 950400. Before the first Friday the start is 0. The
    /// week counted from 03:00 on Monday changes three hours after the ordinary one.
    /// </summary>
    [Theory]
    // Weeks from Monday 00:00, from Monday 03:00 and from Friday 00:00
    [InlineData("2018-01-04 23:59:59", true, 0, 0)]
    [InlineData("2018-01-05", true, 0, 345600)]
    [InlineData("2018-01-07 23:59:59", true, 0, 345600)]
    [InlineData("2018-01-08 00:00:00", false, 0, 345600)]
    [InlineData("2018-01-08 03:00:00", false, 1, 345600)]
    [InlineData("2018-01-12", false, 1, 950400)]
    public void Knows_three_kinds_of_week(string now, bool inFirstWeek, int weekFromMonday3, long fridayWeekStart)
    {
        At(now);
        Assert.Equal((inFirstWeek, weekFromMonday3, fridayWeekStart),
            (clock.IsSameWeek(0), clock.GetWeekArg(), clock.FirstSecondOfWeek()));
    }

    /// <summary>
    /// Monday is 1 and Sunday is 7. Weeks of a month are blocks of seven days from the 1st, so day
    /// 7 is in week 1 and day 29 in week 5. Months count from January 2020 as 1. Fortnights restart
    /// on 1 January and their numbers repeat after 12: 17 June 2020 is day 168 from zero, block 12,
    /// so its number is 1 again.
    /// </summary>
    [Theory]
    [InlineData("2018-01-01", 1, 1, -23, 1, "2018-01-01")]
    [InlineData("2019-12-29", 7, 5, 0, 2, "2019-12-17")]
    [InlineData("2020-01-07", 2, 1, 1, 1, "2020-01-01")]
    [InlineData("2020-06-16", 2, 3, 6, 12, "2020-06-03")]
    [InlineData("2020-06-17", 3, 3, 6, 1, "2020-06-17")]
    [InlineData("2020-12-31", 4, 5, 12, 3, "2020-12-30")]
    public void Counts_weekdays_fortnights_and_months(
        string now, int weekday, int weekOfMonth, int month, int fortnight, string fortnightStart)
    {
        // Noon shows that the start of the fortnight is cut to midnight.
        At(now + " 12:00");
        Assert.Equal((weekday, weekOfMonth, month, fortnight),
            (clock.NowDayOfWeek, clock.CurWeekOfMonth, clock.MonthFromBegin, clock.TwoWeekIndex1to12));
        var start = GameClock.TimeFromString(fortnightStart);
        Assert.Equal(new(start, start.AddDays(13)), clock.TowWeekIndexTimeSession);
    }

    [Fact]
    public void Compares_days_with_a_moved_boundary()
    {
        At("2020-03-02 02:59:59");
        var evening = GameClock.SecondsFromBegin(new(2020, 3, 1, 20, 0, 0));
        Assert.False(clock.IsSameDay(evening));
        // Moving the boundary to 03:00 puts both moments on 1 March, as if they were 23:59:59 and
        // 17:00.
        Assert.True(clock.IsSameDay(evening, 3 * 3600));
        Assert.True(clock.IsInContinuousTwoDays(evening));
        // Despite its name, the method is true here, where the dates are one day apart, and false
        // below, where they are two apart. With the moved boundary they are one apart again.
        Assert.True(clock.IsMoreThanOneDay(evening));

        At("2020-03-03 00:00");
        Assert.False(clock.IsMoreThanOneDay(evening));
        Assert.True(clock.IsMoreThanOneDay(evening, 3 * 3600));
        // Both ends count: 1 to 3 March are three days, so a limit of 2 is too small.
        Assert.True(clock.IsInSomeDays(GameClock.SecondsFromBegin(new(2020, 3, 1)), 3));
        Assert.False(clock.IsInSomeDays(GameClock.SecondsFromBegin(new(2020, 3, 1)), 2));
        // 30000 days are 2,592,000,000 seconds, more than an int can hold, and the answer must
        // still be right.
        Assert.True(clock.IsInSomeDays(0, 30000));
    }

    /// <summary>
    /// A block lasts 172800 seconds. The warning starts with exactly 300 seconds left and is over
    /// when the next block begins. The end of the first day within a block gives none.
    /// </summary>
    [Theory]
    [InlineData(172800 - 301, false)]
    [InlineData(172800 - 300, true)]
    [InlineData(172800, false)]
    [InlineData(86400 - 1, false)]
    public void Warns_before_a_two_day_block_ends(int seconds, bool warns)
    {
        clock.SetTime(seconds);
        Assert.Equal(warns, clock.IsFiveMinuteBeforeOneDay());
    }

    /// <summary>
    /// The weekday alone does not decide: Sunday 19 January 2020 gives 0, while Saturday 8 February
    /// gives 1.
    /// </summary>
    [Theory]
    [InlineData("2020-01-25", 2)]
    [InlineData("2020-01-19", 0)]
    [InlineData("2020-02-08", 1)]
    [InlineData("2020-02-10", 0)]
    [InlineData("2021-01-02", 0)]
    public void Knows_holidays(string now, int kind)
    {
        At(now);
        Assert.Equal(kind, clock.IsTodayHoliday());
    }

    /// <summary>
    /// A missing time means midnight, and parts after the seconds are ignored. Text with too few
    /// parts gives the smallest DateTime instead of an exception.
    /// </summary>
    [Theory]
    [InlineData("2020-01-02", "2020/01/02 00:00:00")]
    [InlineData("2020 1 2", "2020/01/02 00:00:00")]
    [InlineData("2020/1/2 03:04:05 99", "2020/01/02 03:04:05")]
    [InlineData("2020", "0001/01/01 00:00:00")]
    public void Reads_and_writes_dates_under_any_culture(string text, string written)
    {
        // This culture has other separators and another calendar.
        CultureInfo.CurrentCulture = new("ar-SA");
        Assert.Equal(written, GameClock.TimeToString(GameClock.TimeFromString(text)));
    }

    [Fact]
    public void Shows_Pacific_time_from_the_zone_of_the_device()
    {
        device.Zone = TimeZoneInfo.FindSystemTimeZoneById("Europe/Berlin");
        long Seconds(string time) => GameClock.SecondsFromBegin(GameClock.TimeFromString(time));

        // Noon in Berlin is 11:00 UTC in winter, and Pacific time is eight hours behind that.
        Assert.Equal(new(2020, 1, 1, 3, 0, 0), clock.TimeFromSeconds(Seconds("2020-01-01 12:00"), bPTC: true));
        // Half past two does not exist on the day when summer time begins in Berlin.
        Assert.Equal(new(2020, 3, 28, 18, 30, 0), clock.TimeFromSeconds(Seconds("2020-03-29 02:30"), bPTC: true));
    }

    [Fact]
    public void Same_day_reports_each_new_day_once()
    {
        const uint threeOClock = 3 * 3600;
        var tracker = new SameDay(new DateTime(2020, 1, 1, 12, 0, 0));
        Assert.True(tracker.CheckSameDay(new(2020, 1, 2, 2, 59, 0), threeOClock));
        // False means that a new day has begun, and the tracker then remembers it, so the next
        // call is true again. Less three hours, 02:59 still belongs to 1 January.
        Assert.False(tracker.CheckSameDay(new(2020, 1, 2, 3, 0, 0), threeOClock));
        Assert.True(tracker.CheckSameDay(new(2020, 1, 2, 3, 0, 1), threeOClock));
        Assert.False(tracker.CheckSameDay(new(1969, 12, 31), threeOClock));
    }

    void At(string time) => clock.SetTime((int)GameClock.SecondsFromBegin(GameClock.TimeFromString(time)));

    /// <summary>
    /// Stands in for the system clock. GetUtcNow follows LocalNow and Zone, while GetTimestamp
    /// follows only Uptime.
    /// </summary>
    sealed class Device : TimeProvider
    {
        public DateTime LocalNow { get; set; } = new(2022, 2, 2);

        public TimeZoneInfo Zone { get; set; } = TimeZoneInfo.Utc;

        public override TimeZoneInfo LocalTimeZone => Zone;

        public TimeSpan Uptime { get; set; }

        /// <summary>
        /// One timestamp unit equals one tick, so GetTimestamp can return the ticks of Uptime
        /// unchanged.
        /// </summary>
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => Uptime.Ticks;

        /// <summary>
        /// TimeProvider adds the zone's offset to get local time, so it is taken off here and
        /// LocalNow comes out again.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => new(LocalNow - Zone.GetUtcOffset(LocalNow), TimeSpan.Zero);
    }
}
