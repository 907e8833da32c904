/*
 * Supplies the real game tables and builds random but repeatable battle requests from them.
 * RandomRequest draws two teams with Team, then derives the skill orders from those teams with
 * Queue. One seeded generator is passed through all three, so a seed stands for one battle as long
 * as the number and order of the draws stay the same.
 */
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Testing;

namespace Shared.Tests.Battle;

/// <summary>The game's own tables, and random battles with their heroes and monsters.</summary>
static class Content
{
    /// <summary>
    /// Must stay above the fields below: static initializers run from top to bottom, and those read
    /// Tables.
    /// </summary>
    public static GameTables Tables { get; } = BuiltPackage.Tables;

    static readonly BattleUnits Units = new(Tables);
    static readonly int[] Heroes = [.. Tables.HeroBase.Where(hero => hero.Enable == 1).Select(hero => hero.ID)];
    static readonly int[] Monsters = [.. Tables.PVEMonster.Select(monster => monster.ID)];
    /// <summary>
    /// Both bounds are exclusive, so ids from 300401 to 300499 qualify.
    /// </summary>
    static readonly int[] OpeningSkills = [.. Tables.SkillBase.Select(skill => skill.ID).Where(id => id is > 300400 and < 300500)];

    /// <summary>Up to six on each side, at any level, some wounded, with or without queues, combos and team skills.</summary>
    public static CGPVPBattleRequest RandomRequest(int seed)
    {
        var random = new Random(seed);
        var level = random.Next(1, 90);
        var request = new CGPVPBattleRequest
        {
            timeScale = 0.1f,
            levelA = level,
            levelB = random.Next(0, 120),
            mpA = random.Next(3) * 200,
            superSkillA = 300301 + random.Next(5),
            superSkillB = 300301 + random.Next(5),
            superSkillALevel = 1,
            superSkillBLevel = random.Next(10),
            teamAStartSkills = [.. random.GetItems(OpeningSkills, random.Next(3))],
            teamAHeroList = Team(random, level),
            teamBHeroList = Team(random, Math.Max(level + random.Next(-3, 4), 1)),
            enableTeamASkillQueue = random.Next(2) == 0,
            enableTeamBSkillQueue = random.Next(2) == 0,
        };
        // The orders come after the teams because they list the skills that the teams carry. They
        // are drawn even when the queue is disabled.
        request.teamAHeroSkillQueues = Queue(random, request.teamAHeroList);
        request.teamBHeroSkillQueues = Queue(random, request.teamBHeroList);
        return request;
    }

    static List<HeroInfo> Team(Random random, int level)
    {
        int[] slots = [0, 1, 2, 3, 4, 5];
        random.Shuffle(slots);
        // A copy, since Shuffle works in place and would otherwise change the shared array, making
        // a battle depend on those built before it.
        var heroes = Heroes.ToArray();
        random.Shuffle(heroes);
        // Slots and heroes are shuffled and taken in turn, so neither repeats within a team. About
        // one unit in four is a monster instead, and those may repeat.
        var team = slots.Take(random.Next(1, 7)).Select((slot, i) => random.Next(4) == 0
            ? Units.Monster(random.GetItems(Monsters, 1)[0], slot)
            : Units.Hero(heroes[i], slot, level, random.Next(1, 11), random.Next(1, 6))).ToList();
        // About one in five starts with 1 to 499 health.
        foreach (var hero in team.Where(_ => random.Next(5) == 0))
            hero.lastHp = random.Next(1, 500);
        return team;
    }

    static List<HeroSkillQueue> Queue(Random random, List<HeroInfo> team) =>
    [
        .. team.SelectMany(hero => hero.lSkills.Where(skill => Tables.SkillBase.GetElement(skill.skillID)!.Type >= 4)
            .Select(skill => new HeroSkillQueue { heroID = hero.contentID, skillID = skill.skillID, type = 1 }))
            .Select((entry, i) =>
            {
                // Either 0, for no combo, or a number shared by up to three neighbours: entries 0
                // to 2 can get 1, entries 3 to 5 can get 2. Sorting then brings the members of a
                // combo together.
                entry.bCombo = random.Next(2) * (1 + i / 3);
                return entry;
            }).OrderBy(entry => entry.bCombo),
        new() { type = 2, skillID = 300301 },
    ];
}
