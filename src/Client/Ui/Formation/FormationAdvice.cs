using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>Who does well in a fight. Only one of the lists has entries.</summary>
/// <param name="Factions">Everybody else is weakened.</param>
/// <param name="Weakening">By so many percent.</param>
/// <param name="Schools">Values of a hero's role type.</param>
public sealed record FormationAdvice(IReadOnlyList<int> Factions, int Weakening, IReadOnlyList<int> Schools, IReadOnlyList<int> DamageTypes)
{
    const int FactionFarm = 1;

    public static FormationAdvice None { get; } = new([], 0, [], []);

    public bool IsEmpty => Factions.Count + Schools.Count + DamageTypes.Count == 0;

    public static FormationAdvice Of(FormationRequest request)
    {
        if (request.Mode != ForMationType.PveFarm || GameTables.Current.PVEStageFarm.GetElement(request.Stage) is not { } farm)
            return None;
        if (farm.farmType == FactionFarm)
            return new([.. farm.allowType], farm.Debuff, [], []);
        return farm.HeroType.Length > 0 ? new([], 0, [.. farm.HeroType.Distinct()], [])
            : TABLE.IsInvalid(farm.DamageType) ? None
            : new([], 0, [], [farm.DamageType]);
    }

    public bool Recommends(ZOR_Data_HeroBase hero) =>
        Factions.Contains(hero.Type) || Schools.Contains(hero.RoleType) || DamageTypes.Contains(hero.DamageType);

    /// <summary>By how many percent a hero is weaker here; below 0.</summary>
    public int ChangeFor(ZOR_Data_HeroBase hero) => Factions.Count > 0 && !Factions.Contains(hero.Type) ? -Weakening : 0;
}
