using Shared.Util;

namespace Shared.Model;

/// <summary>The server's time as told when the player enters the game. The game clock keeps it running.</summary>
public sealed class AServerTimeManager(GameClock clock)
{
    public void OnSetServerTime(long serverTime) => clock.SetTime((int)serverTime);

    public long serverTimeSeconds => clock.SecondsFromBegin();

    public DateTime serverTime => clock.Now;

    /// <summary>Whether it is that weekday, Sunday being 0. Days change at 03:00.</summary>
    public bool TestIsWeeklyDay(int weeklyDay) => weeklyDay == (int)clock.Now.AddHours(-3).DayOfWeek;
}
