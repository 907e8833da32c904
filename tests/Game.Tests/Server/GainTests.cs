using Shared.Net.Packets;
using Tools.Month;
using Xunit;

namespace Game.Tests.Server;

public sealed class GainTests
{
    /// <summary>Goes for each request that there is, and for those to come.</summary>
    [Fact]
    public void No_request_brings_more_than_the_rules_give()
    {
        // Days that are long enough for everything that the game offers.
        var days = new List<(DateTime Time, PacketBase Request)>();
        Captain.Play(TestContent.Tables, new("Model", [8, 20], Minutes: 120, IsThorough: true), days: 3, seed: 1, (time, request) => days.Add((time, request)));
        using var cheat = new Cheat();
        cheat.Imitate(days);
        Assert.InRange(cheat.Sources.Count, 25, int.MaxValue);
    }
}
