using Client.Api;
using Client.Modules;
using Client.Ui.Formation;
using Client.Ui.Hero;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Results;

/// <summary>What would help the player in the next battle.</summary>
public static class GrowUp
{
    /// <summary>By so much a hero has to surpass another before a change helps whoever they are: a healer is worth more than her strength tells.</summary>
    const float MuchStronger = 1.5f;

    static Dictionary<int, HeroInfoData> Owned => DataManager.Instance.heroTeamData.havaHeroList;

    /// <summary>What all potions in the bag teach.</summary>
    static long Experience => DataManager.Instance.bagData.GetMaterialItemList(MaterialType.ExpBottle).Sum(static potion => (long)PotionGiver.ValueOf(potion.mTableId) * potion.size);

    /// <summary>Who was missed in the team, one piece of advice for each hero who fought, then those who wait to be called; the tower where there is nothing else.</summary>
    /// <param name="purpose">What the team is set up for; null where nobody is led to that.</param>
    /// <param name="isStubborn">The player has lost here before: what lies nearest was not enough.</param>
    public static List<(int Hero, GrowUpType Type)> Hints(IEnumerable<HeroInfo> team, FormationRequest? purpose, bool isStubborn)
    {
        var fighters = team.DistinctBy(static hero => hero.contentID);
        List<(int Hero, GrowUpType Type)> hints =
        [
            .. purpose is null ? [] : Reserves(FormationStore.Load(purpose)).Take(1).Select(static hero => (hero, GrowUpType.Join)),
            .. (isStubborn
                ? fighters.Select(static hero => (Hero: hero.contentID, Best: Ways(hero).Append((Type: TypeOf(hero), Gain: 0)).MaxBy(static way => way.Gain)))
                    .OrderByDescending(static hint => hint.Best.Gain).Select(static hint => (hint.Hero, hint.Best.Type))
                : fighters.Select(static hero => (hero.contentID, TypeOf(hero)))).Where(static hint => hint.Item2 != GrowUpType.None),
            .. GameTables.Current.HeroBase.Where(static row => row.Enable != 0 && !Owned.ContainsKey(row.Id) && Holds(row, row.Er_FragmentCount)).Select(static row => (row.Id, GrowUpType.Compose)),
        ];
        return hints.Count > 0 ? hints : [(0, GrowUpType.Extract)];
    }

    /// <summary>Whoever could take a free place or that of somebody much weaker, the strongest first. Most fights keep a team of their own, which may be weeks old.</summary>
    static IEnumerable<int> Reserves(Formation team) => team.Heroes.Values.Where(hero => team.FreePlaceFor(hero.heroId) >= 0 || Surpasses(team, hero))
        .OrderByDescending(static hero => hero.heroBattleValue).Select(static hero => hero.heroId);

    static bool Surpasses(Formation team, HeroInfoData hero) => team.MayFight(hero.heroId) && !team.IsPlaced(hero.heroId) && team.Team.Heroes.Any(other =>
        team.Heroes.TryGetValue(other, out var fighter) && Formation.RowOf(other) == Formation.RowOf(hero.heroId) && hero.heroBattleValue > fighter.heroBattleValue * MuchStronger);

    /// <summary>The nearest way to become stronger.</summary>
    public static GrowUpType TypeOf(HeroInfo fighter)
    {
        if (AClientApis.myAvatar is not { } avatar || GameTables.Current.HeroBase.GetElement(fighter.contentID) is not { } row || !Owned.TryGetValue(row.Id, out var hero))
            return GrowUpType.None;
        var isDressed = IsDressed(hero);
        var isTooYoung = isDressed && hero.heroLevel < HeroGear.LevelOfNextRank(hero);
        return hero.heroLevel < Math.Min(avatar.Level, HeroGrowth.HighestLevel) ? GrowUpType.Upgrade
            : HeroStars.HasDot(hero, row) ? GrowUpType.RisingStar
            : isDressed && !isTooYoung ? GrowUpType.Advanced
            : avatar.SkillPoint > 0 && hero.mSkillList.Any(skill => skill.Key > 0 && skill.Value < hero.heroLevel) ? GrowUpType.SkillUp
            : isTooYoung && hero.heroLevel < HeroGrowth.HighestLevel ? GrowUpType.Upgrade
            : GrowUpType.None;
    }

    /// <summary>All ways that are open to a hero now, with the strength that each would bring.</summary>
    static IEnumerable<(GrowUpType Type, int Gain)> Ways(HeroInfo fighter)
    {
        if (AClientApis.myAvatar is not { } avatar || GameTables.Current.HeroBase.GetElement(fighter.contentID) is not { } row || !Owned.TryGetValue(row.Id, out var hero))
            return [];
        var (build, points) = (hero.Build, avatar.SkillPoint);
        var trained = new List<KeyValuePair<int, int>>();
        foreach (var (skill, level) in build.Skills)
        {
            var learnt = Math.Clamp(hero.heroLevel - level, 0, points);
            points -= learnt;
            trained.Add(new(skill, level + learnt));
        }

        var isDressed = IsDressed(hero);
        return new (GrowUpType Type, HeroBuild Build)[]
        {
            (GrowUpType.SkillUp, build with { Skills = trained }),
            (GrowUpType.RisingStar, HeroStars.HasDot(hero, row) ? build with { Star = build.Star + 1 } : build),
            (GrowUpType.Advanced, isDressed && hero.heroLevel >= HeroGear.LevelOfNextRank(hero) ? build with { ClassLevel = build.ClassLevel + 1, Equipment = [] } : build),
            (GrowUpType.Dress, build with { Equipment = HeroGear.Within(hero) }),
            (GrowUpType.Upgrade, build with { Level = HeroGrowth.Of(hero).Add(Experience).Level }),
        }.Select(way => (way.Type, hero.StrengthOf(way.Build) - hero.heroBattleValue)).Where(static way => way.Item2 > 0);
    }

    /// <summary>Wears all gear for a next rank, which may still ask for a level.</summary>
    static bool IsDressed(HeroInfoData hero) =>
        hero.mheroEequipList.Count > 0 && hero.mheroEequipList.TrueForAll(static item => item > 0) && !HeroGear.IsLastRank(hero);

    static bool Holds(ZOR_Data_HeroBase row, int keepsakes) => DataManager.Instance.resourceData.GetResourceNum(row.HeroFragmentId) >= keepsakes;
}
