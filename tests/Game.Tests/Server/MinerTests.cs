/*
 * Checks what a mine yields over time and what a robber may take from it. The constructor puts two
 * mine rows into the shared AMinerDataLoader and Dispose clears them, so each test case starts
 * from the same table. Start builds a mine that began in the past, so no clock has to move.
 */
using Server.Mines;
using Shared.Net.Packets;
using Shared.Util;
using Xunit;

namespace Game.Tests.Server;

public sealed class MinerTests : IDisposable
{
    const int Minute = 60;

    public MinerTests()
    {
        AMinerDataLoader.Instance.OnAddData(new() { id = 1, minerType = 1001, lastHour = 1, lastSeconds = 60 * Minute, protectSeconds = 10 * Minute });
        AMinerDataLoader.Instance.OnAddData(new() { id = 2, minerType = 1000, lastHour = 3, lastSeconds = 180 * Minute });
    }

    public void Dispose() => AMinerDataLoader.Instance.OnClear();

    /// <summary>
    /// Mine 1 gains 2500 gold for each full ten minutes: 25 minutes make 2 steps or 5000, 59.5 make
    /// 5 or 12500, and 300 stop at the row's 60 minutes, 6 steps or 15000.
    /// </summary>
    [Theory]
    [InlineData(1, 9, 0, 0, false)] // protected, and gold is weighed every ten minutes
    [InlineData(1, 25, 5000, 0, true)]
    [InlineData(1, 59.5, 12500, 0, false)] // too late to rob it
    [InlineData(1, 300, 15000, 0, false)]
    [InlineData(2, 90, 0, 9, true)]
    public void Miners_find_more_with_time(int kind, double minutes, int gold, int books, bool canRob)
    {
        var miner = Start(kind, minutes);
        Assert.Equal((gold, books, canRob), (miner.CurGold, miner.CurExps.Sum(static item => item.num), miner.IfCanRob("gull")));
    }

    [Fact]
    public void A_robber_comes_once_and_the_loss_stays()
    {
        var miner = Start(1, 25);
        // A trial run shows the loot but must leave the 5000 gold where it is.
        Assert.Single(miner.DoRob(bRealRob: false));
        Assert.Equal(5000, miner.CurGoldWithoutLost);
        Assert.Equal([6000], miner.DoRob(bRealRob: true).Where(static item => item.contentID == 1001).Select(static item => item.num));
        miner.OnAddRobber("gull");
        Assert.Equal((0, false, true), (miner.CurGoldWithoutLost, miner.IfCanRob("gull"), miner.IfCanRob("heron")));
    }

    static AMiner Start(int kind, double minutes) => new(
        "", "", kind, 1, ApiDateTime.SecondsFromBegin() - (long)(minutes * Minute), null, [new HeroInfo { level = 40 }, new HeroInfo { level = 50 }, new HeroInfo { level = 60 }]);
}
