using Shared.Battle;
using Shared.Util;

namespace Shared.Tests.Battle;

public sealed class OpponentsTests
{
    [Theory]
    [InlineData(12)]
    [InlineData(35)]
    [InlineData(60)]
    public void Luck_decides_who_comes_but_not_how_strong_they_are(int level)
    {
        var units = new BattleUnits(Content.Tables);
        var teams = Enumerable.Range(1, 40).Select(seed => Opponents.Draw(Content.Tables, level, new SeededRandom(seed))).ToList();
        var strengths = teams.Select(team => team.Sum(id => units.Monster(id, 0).fightPower)).ToList();

        Assert.All(teams, static team => Assert.Equal(5, team.Distinct().Count()));
        Assert.True(teams.SelectMany(static team => team).Distinct().Count() > 15);
        Assert.True(strengths.Max() < strengths.Min() * 1.2, $"{strengths.Min()} to {strengths.Max()}");
    }
}
