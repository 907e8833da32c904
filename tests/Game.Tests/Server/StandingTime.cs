using Shared.Util;

namespace Game.Tests.Server;

/// <summary>A device whose time passes only when a test says so, so that a busy machine changes nothing.</summary>
sealed class StandingTime : TimeProvider
{
    public long Milliseconds { get; set; }

    public override long TimestampFrequency => 1000;

    /// <summary>A clock that stands at the start of a <see cref="TestWorld"/>, for tests that no midnight may interrupt.</summary>
    public static GameClock Clock()
    {
        var clock = new GameClock(new StandingTime());
        clock.SetTime((int)GameClock.SecondsFromBegin(TestWorld.Start));
        return clock;
    }

    public override long GetTimestamp() => Milliseconds;
}
