using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>Rules that client and server both compute.</summary>
public static class ACommonUtils
{
    public const int FullAfterSeconds = 12 * 60 * 60;

    /// <summary>What a team has gathered by now; everything after twelve hours.</summary>
    /// <param name="miners">Heroes that the place has room for.</param>
    /// <param name="start">Game time at which gathering began.</param>
    /// <param name="most">What a full team gathers.</param>
    public static int ExploreCanGatherResourceCount(int miners, long start, int most, int heroes, float multiplier) =>
        Gathered(ApiDateTime.SecondsFromBegin() - start, miners, most, heroes, multiplier);

    /// <summary>The same by the seconds that the team has been at it, for a side with a clock of its own.</summary>
    public static int Gathered(long elapsed, int miners, int most, int heroes, float multiplier)
    {
        var share = Math.Max((int)((float)most / miners * heroes + 0.5f), 1);
        var full = (int)(share * multiplier);
        return elapsed > FullAfterSeconds ? full : (int)((float)heroes / miners * ((float)full / FullAfterSeconds) * elapsed);
    }

    /// <summary>An amount with so many percent on top.</summary>
    public static int Raise(int amount, int percent) => TABLE.IsInvalid(amount) ? 0 : (int)(amount * (100L + percent) / 100);

    /// <summary>Leaves these heroes only the skills that they take into a fight.</summary>
    public static List<HeroInfo> filterHeroesSkills(List<HeroInfo> heroes)
    {
        foreach (var hero in heroes)
            hero.lSkills.RemoveAll(skill => !hero.equipedSkills.Contains(skill.skillID));
        return heroes;
    }

    /// <summary>For logs.</summary>
    public static string SkillsToString(IEnumerable<SkillInfo> lSkills) =>
        string.Join(',', lSkills.Select(static skill => $"skillID {skill.skillID} skillLevel {skill.skillLevel}"));
}
