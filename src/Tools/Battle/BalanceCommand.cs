using System.Globalization;
using Client.Battle.Flow;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Tools.Battle;

/// <summary>
/// Finds the lowest level with which the team that a player has by then wins each stage. A level above the one that players
/// arrive with is a wall, one far below it a walk. Beside it stands what players see before such a fight: their strength in
/// percent of their opponents'. It tells the truth where it is about 100.
/// </summary>
public sealed class BalanceCommand(GameTables tables)
{
    const int HighestLevel = 100, Fights = 15, WinsNeeded = 8, LevelsOfChapter = 4, ThreeStars = 3;

    /// <summary>How many levels above or below their own players may find a stage without a wall or a walk.</summary>
    const int Wall = 1, Walk = 8;

    /// <summary>Who joins at which level, and where they stand: three from the start, two for the stars of the first chapter.</summary>
    static readonly (int Hero, int Place, int Level)[] Crew = [(10106, 1, 1), (10119, 3, 1), (10026, 4, 1), (10139, 5, 4), (10104, 0, 7)];

    readonly BattleUnits units = new(tables);
    readonly int highestStar = tables.HeroStarUp.Max(static row => row.id);
    readonly int highestClass = tables.HeroUpgrade.Max(static row => row.HeroQuality) + 1;
    readonly List<int> openings = [.. tables.PVEMap.Where(static map => map.Type == (int)StageMapType.PveStage).Select(static map => map.OpenLevel)];

    public static int Run(GameTables tables, string[] starts, TextWriter output)
    {
        var command = new BalanceCommand(tables);
        var stages = command.Stages(starts.Length == 0).Where(stage => starts.Length == 0 || starts.Any(start => $"{stage.Id}".StartsWith(start, StringComparison.Ordinal))).ToList();
        var results = new (int Level, float? Seconds, int Strength)[stages.Count];
        Parallel.For(0, stages.Count, i => results[i] = command.Measure(stages[i]));

        output.WriteLine("Stage     Arrives  Wins at  Seconds  Strength");
        foreach (var (stage, (level, seconds, strength)) in stages.Zip(results))
        {
            var verdict = level > stage.Level + Wall ? "  WALL" : level < stage.Level - Walk ? "  walk" : "";
            output.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{stage.Id,-9} {stage.Level,7} {(level > HighestLevel ? "never" : level),8} {seconds,8:0} {strength,8}%{verdict}"));
        }

        return stages.Zip(results).Any(static found => found.Second.Level > found.First.Level + Wall) ? 1 : 0;
    }

    /// <param name="Level">That of the players who come.</param>
    /// <param name="Waves">Some enemies are drawn, from a seed.</param>
    sealed record Stage(int Id, int Level, Func<int, List<List<HeroInfo>>> Waves)
    {
        /// <summary>The skill that the team begins with.</summary>
        public Func<GameTables, int, int> Start { get; init; } = static (_, _) => 0;

        /// <summary>Whoever needs more seconds has lost.</summary>
        public float Limit { get; init; } = float.MaxValue;
    }

    IEnumerable<Stage> Stages(bool isForAll)
    {
        foreach (var chapter in tables.PVEStage.Where(static stage => stage.StageType > 0).GroupBy(static stage => (stage.StageType, stage.ChapterI)))
        {
            var count = chapter.Count();
            foreach (var (i, stage) in chapter.Index())
            {
                var waves = units.Waves(stage);
                yield return new(stage.ID, Arrival(stage, i / (float)count), _ => waves);
            }
        }

        foreach (var farm in tables.PVEStageFarm)
            yield return Fixed(farm.ID, farm.difficulty, farm.SceneOneBoosIds.Concat(farm.SceneOneEnemyIds), farm.SceneTwoBoosIds.Concat(farm.SceneTwoEnemyIds), farm.SceneThreeBoosIds.Concat(farm.SceneThreeEnemyIds));
        foreach (var guest in tables.PVEWorldEvent)
            yield return Fixed(guest.ID, guest.lvl, guest.SceneOneBoosIds.Concat(guest.SceneOneEnemyIds));

        // Heroes dream whenever they like; players come when they are a match for who waits there.
        foreach (var dream in tables.SoulMine)
        {
            var waves = units.Waves(dream.SceneOneBoosIds.Concat(dream.SceneOneEnemyIds), dream.SceneTwoBoosIds.Concat(dream.SceneTwoEnemyIds), dream.SceneThreeBoosIds.Concat(dream.SceneThreeEnemyIds));
            yield return new(dream.ID, waves.Max(static wave => wave.Max(static enemy => enemy.level)), _ => waves);
        }

        foreach (var floor in tables.Tower)
        {
            yield return new(floor.ID, floor.Level, seed => Drawn(floor.Level, seed))
            {
                Start = static (tables, seed) => Opponents.DrawHandicaps(tables, 1, new SeededRandom(seed))[0],
                Limit = StarConditions.Times(floor.CompletionConditions, floor.ConditionsParameter).Where(static time => time.Stars == ThreeStars).Select(static time => time.Seconds).FirstOrDefault(float.MaxValue),
            };
        }

        // Voyages return every year with others at their legs: one year tells enough, unless somebody asks for another.
        foreach (var voyage in isForAll ? tables.EndlessDoungon.DistinctBy(static voyage => (voyage.HeroID, voyage.DifficultyID)) : tables.EndlessDoungon)
            for (var leg = 0; leg < voyage.MaxStageCap - voyage.StartingLvl; leg++)
            {
                var place = leg;
                Lazy<(List<int> Monsters, int Skill)> enemies = new(() => Opponents.OfLeg(tables, voyage, place));
                yield return new(voyage.ID * 1000 + leg, voyage.StartingLvl + leg, _ => units.Waves(Opponents.Arrange(tables, enemies.Value.Monsters)))
                {
                    Start = (_, _) => enemies.Value.Skill,
                };
            }
    }

    Stage Fixed(int id, int level, params IEnumerable<Int2>[] enemies)
    {
        var waves = units.Waves(enemies);
        return new(id, level, _ => waves);
    }

    List<List<HeroInfo>> Drawn(int level, int seed) => units.Waves(Opponents.Arrange(tables, Opponents.Draw(tables, level, new SeededRandom(level * 1000L + seed))));

    /// <summary>The level of players who have come this far. They return for the second round two chapters later, for the third after five.</summary>
    /// <param name="share">How much of the chapter lies behind them.</param>
    int Arrival(ZOR_Data_PVEStage stage, float share)
    {
        var chapter = tables.PVEMap.GetElement(stage.ChapterI)!;
        if (chapter.Type != (int)StageMapType.PveStage)
            return (int)(chapter.OpenLevel + LevelsOfChapter * share);
        var place = openings.IndexOf(chapter.OpenLevel) + (StageType)stage.StageType switch { StageType.Recruit => 2, StageType.Nightmare => 5, _ => 0 };
        var (from, to) = (Opening(place), Opening(place + 1));
        return (int)(from + (to - from) * share);
    }

    int Opening(int chapter) => chapter < openings.Count ? openings[chapter] : openings[^1] + (chapter - openings.Count + 1) * LevelsOfChapter;

    /// <summary>The lowest level that wins, found by halving, one above the highest when nobody wins; and how long players need with their own.</summary>
    (int Level, float? Seconds, int Strength) Measure(Stage stage)
    {
        var (low, high) = (1, HighestLevel + 1);
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (Wins(stage, middle))
                high = middle;
            else
                low = middle + 1;
        }

        var own = Math.Min(Math.Max(low, stage.Level), HighestLevel);
        return (low, Enumerable.Range(1, Fights).Select(seed => Fight(stage, own, seed)).Max(), Strength(stage, Math.Min(low, HighestLevel)));
    }

    int Strength(Stage stage, int level) =>
        Strength(Team(stage.Level, level)) * 100 * Fights / Enumerable.Range(1, Fights).Sum(seed => Opponents.Strength(stage.Waves(seed).Select(Strength)));

    static int Strength(List<HeroInfo> team) => team.Sum(static hero => hero.fightPower);

    bool Wins(Stage stage, int level)
    {
        var wins = 0;
        for (var seed = 1; seed <= Fights && wins < WinsNeeded && wins + Fights - seed + 1 >= WinsNeeded; seed++)
            if (Fight(stage, level, seed) is not null)
                wins++;
        return wins >= WinsNeeded;
    }

    float? Fight(Stage stage, int level, int seed) =>
        BattleCommand.Fight(tables, Team(stage.Level, level), stage.Waves(seed), seed, stage.Start(tables, seed)) is { } seconds && seconds <= stage.Limit ? seconds : null;

    /// <summary>
    /// Heroes gain a class every ten levels and put on the gear for the next one bit by bit. Keepsakes for a star and points to
    /// train skills with come by the day: newcomers have few of either.
    /// </summary>
    List<HeroInfo> Team(int arrival, int level) =>
    [
        .. Crew.Where(member => member.Level <= arrival).Select(member => units.Hero(
            member.Hero, member.Place, level, Math.Clamp((level + 5) / 10, 1, highestStar), Math.Min(1 + level / 10, highestClass), level % 10 * 6 / 10, Math.Clamp(level * level / 30, Math.Min(level, 3), level))),
    ];
}
