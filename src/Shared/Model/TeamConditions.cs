using Shared.Tables;

namespace Shared.Model;

/// <summary>Some battles ask for a team that meets conditions of the day, of which one of each kind counts.</summary>
public static class TeamConditions
{
    /// <summary>Whether a condition leaves a hero in the team.</summary>
    /// <param name="values">Of all conditions of the kind together.</param>
    public static bool Allows(ConditionGroupType kind, IReadOnlyCollection<int> values, ZOR_Data_HeroBase hero) => values.Count == 0 || kind switch
    {
        ConditionGroupType.TypeAllow => values.Contains(hero.Type),
        ConditionGroupType.SexFilter => values.Contains(hero.Sex),
        ConditionGroupType.RoleTypeAllow => values.Contains(hero.RoleType),
        ConditionGroupType.DamageTypeFilter => values.Contains(hero.DamageType),
        ConditionGroupType.HeroOrientationFilter => !values.Contains(hero.HeroOrientation),
        _ => true,
    };

    extension(ZOR_Data_ConditionFilters condition)
    {
        public ConditionGroupType Kind => (ConditionGroupType)condition.GroupID;

        public bool IsMetBy(IReadOnlyCollection<ZOR_Data_HeroBase> team) =>
            (condition.Kind != ConditionGroupType.LimitMaxHero || condition.ParaVariable.IsEmpty || team.Count <= condition.ParaVariable[0])
            && team.All(hero => Allows(condition.Kind, condition.ParaVariable, hero));
    }

    extension(AAvatarCommon avatar)
    {
        /// <summary>The conditions that may be chosen today.</summary>
        public IEnumerable<ZOR_Data_ConditionFilters> ConditionsOfToday
        {
            get
            {
                var conditions = avatar.Rules.Tables.ConditionFilters;
                var kinds = avatar.lConditionIDs.Select(conditions.GetElement).OfType<ZOR_Data_ConditionFilters>().Select(static row => row.GroupID).ToHashSet();
                return conditions.Where(row => kinds.Contains(row.GroupID));
            }
        }

        /// <summary>The most points that a team can be worth today.</summary>
        public int ConditionPoints(IEnumerable<int> heroes)
        {
            var team = heroes.Select(avatar.Rules.Tables.HeroBase.GetElement).OfType<ZOR_Data_HeroBase>().ToList();
            return avatar.ConditionsOfToday.Where(condition => condition.IsMetBy(team)).GroupBy(static condition => condition.GroupID).Sum(static kind => kind.Max(static condition => condition.Points));
        }
    }
}
