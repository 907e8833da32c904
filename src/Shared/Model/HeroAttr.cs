namespace Shared.Model;

/// <summary>An attribute of heroes and monsters. Formulas of the tables use the names as variables.</summary>
public enum HeroAttr
{
    None = 0,

    // Growth.
    PowerGrowth = 1,
    AgileGrowth = 2,
    IntelligenceGrowth = 3,

    // Primary attributes.
    Power = 4,
    Agile = 5,
    Intelligence = 6,

    // Combat values.
    MaxHp = 7,
    MaxMp = 8,
    HpRec = 9,
    PhyAtk = 10,
    MagicAttack = 11,
    SacredAttack = 12,
    PhyDef = 13,
    MagicDef = 14,
    PhyCri = 15,
    Tough = 16,
    PhyPierce = 17,
    MagPierce = 18,
    HpSteal = 19,
    Hit = 20,
    Dodge = 21,
    ExSkillDam = 22,
    ExSkillDef = 23,
    MpRec = 24,
    PowerExhibition = 25,
    AgileExhibition = 26,
    IntelligenceExhibition = 27,

    /// <summary>The levels of all skills that were trained together. Battles read each skill's own; this one counts for strength.</summary>
    Training = 28,

    // Shares that raise a combat value.
    MaxHp_Ratio = 1001,
    Def_Ratio = 1002,
    MagicDef_Ratio = 1003,
    Attack_Ratio = 1004,
    MagicAttack_Ratio = 1005,
    Dodge_Ratio = 1006,

    // Speeds and damage against schools.
    AtkSpd = 2001,
    MoveSpd = 2002,
    BalanceInjuryAddition = 2004,
    DmgDownFromAncientmagic = 2008,
    DmgDownFromTechnologyenergy = 2009,
    DmgDownFromNaturalmagic = 2010,
    DmgDownFromNeutral = 2011,
    CombatSpeed = 2012,
}
