namespace Server;

/// <summary>The time of this machine, with the zone as it was at the start: no timer jumps when summer time begins or ends.</summary>
sealed class SteadyZone : TimeProvider
{
    public override TimeZoneInfo LocalTimeZone { get; } = Fix(TimeZoneInfo.Local.GetUtcOffset(DateTimeOffset.UtcNow));

    static TimeZoneInfo Fix(TimeSpan offset) => TimeZoneInfo.CreateCustomTimeZone("Server", offset, "Server", "Server");
}
