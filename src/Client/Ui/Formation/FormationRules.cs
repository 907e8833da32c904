using Client.Api;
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

    public int Points => rows.Sum(static row => row.Points);

    public int MaxHeroes => rows.Where(static row => row.GroupID == (int)ConditionGroupType.LimitMaxHero && row.ParaVariable.Length > 0)
        .Select(static row => row.ParaVariable[0]).Append(Formation.MostHeroes).Min();

    public bool Allow(int hero)
    {
        if (rows.Count == 0)
            return true;
        if (GameTables.Current.HeroBase.GetElement(hero) is not { } row)
            return false;
        return Allows(ConditionGroupType.TypeAllow, row.Type) && Allows(ConditionGroupType.SexFilter, row.Sex)
            && Allows(ConditionGroupType.RoleTypeAllow, row.RoleType) && Allows(ConditionGroupType.DamageTypeFilter, row.DamageType)
            && !ValuesOf(ConditionGroupType.HeroOrientationFilter).Contains(row.HeroOrientation);
    }

    bool Allows(ConditionGroupType kind, int value) => ValuesOf(kind) is var values && (!values.Any() || values.Contains(value));

    IEnumerable<int> ValuesOf(ConditionGroupType kind) => rows.Where(row => row.GroupID == (int)kind).SelectMany(static row => row.ParaVariable);
}
