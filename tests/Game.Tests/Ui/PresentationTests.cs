/*
 * Checks static helpers of GameCommon that grade heroes, write times and split numbers, by calling
 * them with plain values and without setting up tables or an avatar.
 */
using Xunit;

namespace Game.Tests.Ui;

public sealed class PresentationTests
{
    // Heroes above five stars are promoted by how far they can still go.
    [Theory]
    [InlineData(1, 6, 10, HeroGrade.ssr)]
    [InlineData(1, 6, 9, HeroGrade.sr)]
    [InlineData(1, 5, 10, HeroGrade.r)]
    [InlineData(2, 6, 9, HeroGrade.sr)]
    [InlineData(2, 6, 10, HeroGrade.ssr)]
    [InlineData(3, 3, 5, HeroGrade.ssr)]
    public void Grades_heroes(int initial, int star, int max, HeroGrade expected) => Assert.Equal(expected, GameCommon.GetHeroRarityType(initial, star, max));

    /// <summary>
    /// The short form leaves out the hours while there are none, so 61 gives 01:01. 360000 seconds
    /// stay 100 hours and do not turn into days.
    /// </summary>
    [Theory]
    [InlineData(-5, "00:-05", "00:00:-05")]
    [InlineData(61, "01:01", "00:01:01")]
    [InlineData(3600, "01:00:00", "01:00:00")]
    [InlineData(360000, "100:00:00", "100:00:00")]
    public void Writes_times(long seconds, string shortest, string whole)
    {
        Assert.Equal(shortest, GameCommon.GetTimeString(seconds));
        if (seconds >= 0)
            Assert.Equal(whole, GameCommon.GetTimeFormat(seconds));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(7)]
    public void Random_parts_make_up_the_whole(int count)
    {
        var parts = GameCommon.SplitNumber(100, count);
        // The parts are random, so only their count, sum and sign can be checked; a part of 0 is
        // allowed.
        Assert.Equal((count, 100), (parts.Count, parts.Sum()));
        Assert.DoesNotContain(parts, part => part < 0);
    }
}
