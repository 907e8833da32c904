namespace Game.Tests.Server;

/// <summary>A device whose time passes only when a test says so, so that a busy machine changes nothing.</summary>
sealed class StandingTime : TimeProvider
{
    public long Milliseconds { get; set; }

    public override long TimestampFrequency => 1000;

    public override long GetTimestamp() => Milliseconds;
}
