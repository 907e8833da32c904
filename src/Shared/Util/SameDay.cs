namespace Shared.Util;

/// <summary>Tells once for each new day that it has begun.</summary>
public sealed class SameDay(uint iSeconds)
{
    public const uint DAY_TOTALSECONDS = 86400;

    uint m_iSeconds = iSeconds;

    public SameDay(DateTime time) : this(time < DateTime.UnixEpoch ? 0 : SecondsOf(time))
    {
    }

    /// <summary>Seconds since 1970 of the last day seen.</summary>
    public uint Seconds => m_iSeconds;

    /// <summary>False on the first call of a new day, which starts <paramref name="iDemarcation"/> seconds after midnight.</summary>
    public bool CheckSameDay(DateTime now, uint iDemarcation)
    {
        if (now < DateTime.UnixEpoch)
            return false;

        var seconds = SecondsOf(now);
        var stored = DayOf(m_iSeconds, iDemarcation);
        var current = DayOf(seconds, iDemarcation);
        if (stored < current)
            m_iSeconds = seconds;
        return stored == current;
    }

    static uint SecondsOf(DateTime time) => (uint)(long)(time - DateTime.UnixEpoch).TotalSeconds;

    static uint DayOf(uint seconds, uint demarcation) => (seconds + DAY_TOTALSECONDS - demarcation) / DAY_TOTALSECONDS;
}
