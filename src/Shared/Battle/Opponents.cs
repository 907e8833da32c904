using Shared.Tables;
using Shared.Util;

namespace Shared.Battle;

/// <summary>Draws who waits on a floor of the tower or at a leg of a dungeon.</summary>
public static class Opponents
{
    const int Count = 5, MostInRow = 3;

    /// <summary>Among so many teams the middle one is taken.</summary>
    const int Candidates = 9;

    /// <summary>
    /// Five different monsters of a level who fit into two rows of three. Who comes is a matter of luck, how strong they are
    /// together is none.
    /// </summary>
    public static List<int> Draw(GameTables tables, int level, Random random)
    {
        var monsters = tables.PVEMonster.Where(monster => monster.EnableRandom == 1 && monster.HeroLevel == level).ToArray();
        var units = new BattleUnits(tables);
        var strengths = monsters.ToDictionary(static monster => monster.ID, monster => units.Monster(monster.ID, 0).fightPower);
        return Enumerable.Range(0, Candidates).Select(_ => DrawTeam(tables, monsters, random)).OrderBy(team => team.Sum(id => strengths[id])).ElementAt(Candidates / 2);
    }

    static List<int> DrawTeam(GameTables tables, ZOR_Data_PVEMonster[] monsters, Random random)
    {
        random.Shuffle(monsters);
        var rows = monsters.DistinctBy(monster => monster.HeroId).ToLookup(monster => StandsInFront(tables, monster));
        var front = Math.Min(rows[true].Count(), random.Next(Count - MostInRow, MostInRow + 1));
        return [.. rows[true].Take(front).Concat(rows[false].Take(Math.Min(Count - front, MostInRow))).Select(monster => monster.ID)];
    }

    /// <summary>
    /// How strong those are together who come wave by wave: each wave meets those whom the ones before it have tired,
    /// though not for long. Of the powers tried, the cube tells best who wins.
    /// </summary>
    public static int Strength(IEnumerable<int> waves) => (int)Math.Round(Math.Cbrt(waves.Sum(static wave => Math.Pow(wave, 3))));

    /// <summary>Who waits at a leg of a dungeon, the same for everybody, and the skill that players begin with there.</summary>
    /// <param name="leg">The first is 0.</param>
    public static (List<int> Monsters, int Handicap) OfLeg(GameTables tables, ZOR_Data_EndlessDoungon dungeon, int leg)
    {
        var random = new SeededRandom(dungeon.ID * 1000L + leg);
        var monsters = Draw(tables, dungeon.StartingLvl + leg, random);
        return (monsters, dungeon.EnableRandomDuff == 1 ? DrawHandicaps(tables, 1, random).FirstOrDefault() : dungeon.FactionBuff);
    }

    /// <summary>Front fighters before the others, each on a place of its own.</summary>
    public static List<Int2> Arrange(GameTables tables, IReadOnlyList<int> monsters)
    {
        var rows = monsters.ToLookup(id => StandsInFront(tables, tables.PVEMonster.GetElement(id)));
        return
        [
            .. rows[true].Select(static (id, place) => new Int2(place, id)),
            .. rows[false].Select((id, place) => new Int2(Math.Max(MostInRow, rows[true].Count()) + place, id)),
        ];
    }

    /// <summary>Skills that make a fight easier, of which a player may choose one.</summary>
    /// <param name="known">Whoever asks for others gets none of these.</param>
    public static List<int> DrawHandicaps(GameTables tables, int count, Random random, params IEnumerable<int> known)
    {
        var skills = tables.RandomDebuff.Select(row => row.SkillBaseID).Except(known).ToArray();
        random.Shuffle(skills);
        return [.. skills.Take(count)];
    }

    static bool StandsInFront(GameTables tables, ZOR_Data_PVEMonster? monster) =>
        tables.HeroBase.GetElement(monster?.HeroId ?? 0)?.StationType == (int)StationType.Front;
}
