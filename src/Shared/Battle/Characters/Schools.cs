namespace Shared.Battle.Characters;

/// <summary>The schools come in families of three: the plain one, its physical and its magic branch.</summary>
public static class Schools
{
    static readonly ROLETYPE[] Families =
        [ROLETYPE.NATURALMAGIC, ROLETYPE.TECHNOLOGYENERGY, ROLETYPE.ANCIENTMAGIC, ROLETYPE.NOSTALGIA, ROLETYPE.NEWSCHOOL];

    /// <summary>The plain school of a family; schools without a family stay as they are.</summary>
    public static ROLETYPE FamilyOf(ROLETYPE school) =>
        school is >= ROLETYPE.NATURALMAGIC and <= ROLETYPE.NEWSCHOOLMGC ? Families[((int)school - 2) % Families.Length] : school;

    /// <summary>Whether one school has the better of another.</summary>
    public static bool Counters(ROLETYPE attacker, ROLETYPE target) => FamilyOf(attacker) switch
    {
        ROLETYPE.NATURALMAGIC => FamilyOf(target) == ROLETYPE.TECHNOLOGYENERGY,
        ROLETYPE.TECHNOLOGYENERGY => FamilyOf(target) == ROLETYPE.ANCIENTMAGIC,
        ROLETYPE.ANCIENTMAGIC => FamilyOf(target) == ROLETYPE.NATURALMAGIC,
        ROLETYPE.NOSTALGIA => FamilyOf(target) == ROLETYPE.NEWSCHOOL,
        ROLETYPE.NEWSCHOOL => target is ROLETYPE.NOSTALGIA or ROLETYPE.NOSTALGIAPHY, // the magic branch of nostalgia is spared
        _ => false,
    };

    /// <summary>The immunity that cancels the hits of a school.</summary>
    public static BATTLE_DAMAGELIMITACTION ImmunityTo(ROLETYPE attacker) => FamilyOf(attacker) switch
    {
        ROLETYPE.NEUTRAL => BATTLE_DAMAGELIMITACTION.IMMUNE_FROMNEUTRAL,
        ROLETYPE.NATURALMAGIC => BATTLE_DAMAGELIMITACTION.IMMUNE_NATURALMAGIC,
        ROLETYPE.TECHNOLOGYENERGY => BATTLE_DAMAGELIMITACTION.IMMUNE_TECHNOLOGYENERGY,
        ROLETYPE.ANCIENTMAGIC => BATTLE_DAMAGELIMITACTION.IMMUNE_ANCIENTMAGIC,
        ROLETYPE.NOSTALGIA => BATTLE_DAMAGELIMITACTION.IMMUNE_NOSTALGIA,
        ROLETYPE.NEWSCHOOL => BATTLE_DAMAGELIMITACTION.IMMUNE_NEWSCHOOL,
        _ => BATTLE_DAMAGELIMITACTION.NONE,
    };
}
