using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>Ranks all heroes of the game by the fight point that they have under two standard builds.</summary>
public sealed class AHeroRankManager(AItemDataManager items)
{
    readonly AAvatarParamManager attributes = new(items.Tables);
    List<int>? lHeroBasicRanks;
    List<int>? lHeroMaxRanks;

    /// <summary>The rank among fresh heroes, from 1; 0 for an id that is no hero.</summary>
    public int OnGetHeroBasicRank(int heroContentID) =>
        Rank(lHeroBasicRanks ??= Order(1, hero => new(hero.Id, 1, 1, hero.InitHero_star_lv)), heroContentID);

    /// <summary>The rank among heroes of level 90 with all stars, from 1; 0 for an id that is no hero.</summary>
    public int OnGetHeroLevel90Rank(int heroContentID) =>
        Rank(lHeroMaxRanks ??= Order(90, hero => new(hero.Id, 11, 90, hero.MaxStar)), heroContentID);

    static int Rank(List<int> order, int hero) => order.IndexOf(hero) + 1;

    List<int> Order(int avatarLevel, Func<ZOR_Data_HeroBase, HeroBuild> build)
    {
        var points = new List<(int Hero, bool IsOpen, int Points)>();
        foreach (var hero in items.Tables.HeroBase)
        {
            try
            {
                points.Add((hero.Id, hero.Enable == 1, FightPoint(build(hero) with { AvatarLevel = avatarLevel })));
            }
            catch (InvalidDataException error)
            {
                // One faulty row must not take the ranks of all others.
                AOutput.LogError($"No rank for hero {hero.Id}: {error.Message}");
                points.Add((hero.Id, false, 0));
            }
        }

        // Heroes whom players cannot meet come last, however strong they are.
        return [.. points.OrderByDescending(entry => entry.IsOpen).ThenByDescending(entry => entry.Points).Select(entry => entry.Hero)];
    }

    int FightPoint(HeroBuild build)
    {
        var skills = items.OnGetSkillDataByHeroID(build.HeroId, build.ClassLevel, build.Star);
        var levels = skills.Select(skill => skill.ID).Distinct().Select(skill => KeyValuePair.Create(skill, 1));
        return attributes.CalculateFightPoint(attributes.Calculate(build with { Skills = levels }));
    }
}
