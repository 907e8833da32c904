/*
 * Gives a test its rules, avatars and a clock to set by hand. The object is itself the
 * TimeProvider behind Rules, so setting Now also moves the time for avatars already made.
 */
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Shared.Tests.Model;

/// <summary>A few tables and a clock that stands still until it is set.</summary>
sealed class Game : TimeProvider
{
    DateTime now = new(2024, 5, 15, 12, 0, 0);

    public Game(GameTables? tables = null)
    {
        var clock = new GameClock(this);
        Rules = new(new AItemDataManager(tables ?? new(), clock), clock);
    }

    public GameRules Rules { get; }

    public string Now
    {
        get => GameClock.TimeToString(now);
        set => now = GameClock.TimeFromString(value);
    }

    /// <summary>
    /// UTC makes local time equal the time set, on any machine.
    /// </summary>
    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public override DateTimeOffset GetUtcNow() => new(now, TimeSpan.Zero);

    public AAvatarClient Avatar() => new(Rules);

    public static long Seconds(string time) => GameClock.SecondsFromBegin(GameClock.TimeFromString(time));
}
