using Client.Api;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>Conditions by which players make a fight harder for points.</summary>
public sealed class FormationRules
{
    readonly List<ZOR_Data_ConditionFilters> rows;

    FormationRules(IEnumerable<ZOR_Data_ConditionFilters> rows) => this.rows = [.. rows];

    public static FormationRules None { get; } = new([]);

    /// <summary>Those that the player has chosen for a mode, as far as they are among today's.</summary>
    public static FormationRules Stored(string mode)
    {
        var chosen = PlayerPrefsManager.OnGetCodition(mode).Select(static id => GameTables.Current.ConditionFilters.GetElement(id)).OfType<ZOR_Data_ConditionFilters>();
        var today = TodaysKinds;
        return new(chosen.Where(row => today.Contains(row.GroupID)));
    }

    /// <summary>Kinds of conditions of which one each may be chosen today.</summary>
    public static List<int> TodaysKinds =>
        [.. (AClientApis.myAvatar?.lConditionIDs ?? []).Select(static id => GameTables.Current.ConditionFilters.GetElement(id)?.GroupID).OfType<int>().Distinct()];

    /// <summary>Others have come, with a new day or for a ticket.</summary>
    public static bool AreNew(ResourcesUpdateEvent update) => update.lParamList.Exists(static change => ParamNameDefs.GetDef(change.paramHash) == ParamNameDefs.ConditionIDs);

    public int Points => rows.Sum(static row => row.Points);

    /// <summary>What they give the team to fight with.</summary>
    public List<int> Skills =>
        [.. rows.Where(static row => row.GroupID is (int)ConditionGroupType.AllySideSkillBase or (int)ConditionGroupType.AllySideSkillBase2).SelectMany(static row => row.ParaVariable).Distinct()];

    public int MaxHeroes => rows.Where(static row => row.GroupID == (int)ConditionGroupType.LimitMaxHero && row.ParaVariable.Length > 0)
        .Select(static row => row.ParaVariable[0]).Append(Formation.MostHeroes).Min();

    public bool Allow(int hero)
    {
        if (rows.Count == 0)
            return true;
        return GameTables.Current.HeroBase.GetElement(hero) is { } data
            && rows.GroupBy(static row => row.Kind).All(kind => TeamConditions.Allows(kind.Key, [.. kind.SelectMany(static row => row.ParaVariable)], data));
    }
}
