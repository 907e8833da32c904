/*
 * Plays with fixed seeds to check statistical promises of the battle code, so a failure can be
 * repeated exactly. One test draws teams at a given level and compares their summed fight power,
 * and the other lets two random teams fight and asks whether the stronger one won. Both get fight
 * power from BattleUnits, so they depend on the shared Content.Tables.
 */
using Shared.Battle;
using Shared.Net.Packets;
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

    [Fact]
    public void Shown_strength_foretells_whether_levels_or_trained_skills_win()
    {
        var units = new BattleUnits(Content.Tables);
        int[] heroes = [10106, 10119, 10026, 10139, 10104];
        var (fights, foretold) = (0, 0);
        for (var seed = 1; seed <= 300; seed++)
        {
            var random = new SeededRandom(seed);
            var (one, other) = (Team(), Team());
            // The cast to float keeps the fraction, and ratios within 3 percent of 1 are skipped
            // because luck may decide such a fight.
            var ratio = one.Sum(static hero => hero.fightPower) / (float)other.Sum(static hero => hero.fightPower);
            if (ratio is > 0.97f and < 1.03f)
                continue;
            var result = new BEX_ScriptMaker(Content.Tables, seed).RunBattle(new() { timeScale = 0.1f, teamAHeroList = one, teamBHeroList = other }, 1, BATTLE_TYPE.PVP);
            fights++;
            // Counts agreement in both directions: a ratio of 0.9 and a win for side B compare
            // false with false and add 1.
            foretold += (result.winSide == (int)BATTLE_SIDE.A) == ratio > 1 ? 1 : 0;

            List<HeroInfo> Team()
            {
                var level = random.Next(36, 46);
                // Gives either 0 or the full level, and the Math.Max below turns 0 into 1, the
                // untrained state.
                var training = random.Next(2) * level;
                return [.. heroes.Select((hero, place) => units.Hero(hero, place, level, star: 3, classLevel: 4, training: Math.Max(training, 1)))];
            }
        }

        Assert.True(foretold > fights * 0.9, $"{foretold} of {fights}");
    }
}
