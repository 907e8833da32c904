/*
 * Names the integer codes by which battle code tells apart sides, units, skills, targets, buff
 * effects and hero traits. Each member has an explicit number, so reordering members is harmless
 * while renumbering changes what stored or transmitted integers mean. BEXScript_BuffController
 * uses the limit, damage immunity and state codes as bit positions in int masks, whereas
 * BattleTeam compares the integer type of a queue entry with CharacterType.
 */
namespace Shared.Battle;

public enum BATTLE_SIDE { NONE = 0, A = 1, B = 2 }

public enum BATTLE_STYLE { AUTO = 0, MANUAL = 1 }

public enum BATTLE_TYPE { PVP = 0, PVE = 1, REALTIMEPVP = 2 }

/// <summary>
/// A queue entry typed TeamCharacter stays only while the team has a caster; any other type is
/// looked up among the heroes.
/// </summary>
public enum CharacterType { HeroCharacter = 1, TeamCharacter = 2 }

public enum BattleHeroType { Hero = 1, Summoned = 2 }

public enum CharacterSkillType { Resurrection = 0, CallHero = 1 }

public enum FaceDir { Left = 0, Right = 1 }

public enum CHARACTER_ACTION { NONE = 0, FIRST_SKILL = 1, IDLE = 2, MOVE = 3, ATTACK = 4, SKILL = 5, DEAD = 6, REVIVE = 7, HIT = 8 }

public enum DIE_TYPE { NORMAL = 0, SUPERSKILL = 1, BUFF = 2 }

public enum HitShowType { None = 0, Repel = 1, Interrupt = 2 }

/// <summary>
/// Since NONE is -1, a default value of 0 reads as NORMAL, not as no skill.
/// </summary>
public enum SKILL_TYPE { NONE = -1, NORMAL = 0, ACTIVE_SMALL = 1, TRIGGER = 2, PASSIVE = 3, ACTIVE = 4, AWAKEN = 5 }

public enum SKILL_TRIGGER_TYPE
{
    NONE = 0, NORMAL_ATTACK = 1, TIME_AUTO = 2, BY_PHYATTACK = 3, KILL = 4, HP_STATE = 5, AT_START = 6, PHY_REVENGE = 7,
    MAG_REVENGE = 8, BY_MAGATTACK = 9, DODGE = 11, Death = 12, TeamDeath = 13, REVENGE = 14, BY_TACK = 15, EnemyFrontHp = 16,
    EnemyBackHp = 17, EnemyHp = 18, WeFrontHp = 19, WeBackHp = 20, WeHp = 21, EnemyMp = 22, WeMp = 23,
}

public enum SKILLEFFECT_TYPE { NORMALLYSKILL = 1, FLIGHTSKILL = 2, MOVESKILL = 3, SUMMONSKILL = 4 }

/// <summary>
/// Nothing is named 0, so a default value is neither NONE nor a scope.
/// </summary>
public enum SKILLSCOPE_TYPE { NONE = -1, FRONT = 1, BACK = 2, RANDOM = 3, COUNT = 4 }

public enum SKILL_TARGET_TYPE { NONE = -1, Enymy = 1, FriendlyAll = 2, Self = 3, Friendly = 4, Inherit = 5, InheritSummon = 6 }

public enum SKILL_TARGET_SORT_TYPE
{
    NONE = 0, MINHP_FIRST = 1, MAXHP_FIRST = 2, MAXPHYDEF_FIRST = 3, MAXMAGIC_FIRST = 4, RANDOM = 5, LASTATTACK = 6,
    MAXPHYATTACK_FIRST = 7, MAXMAGICATTACK_FIRST = 8, MINPHYATTACK_FIRST = 9, MINMAGICATTACK_FIRST = 10, MINPHYDEF_FIRST = 11,
    MINMAGIC_FIRST = 12, MINBATTLELEVELT = 13, MAXBATTLELEVELT = 14, FOCUSHERO = 15, FOCUSHEROOUTSIDE = 16, LASTATTACKS = 17,
}

/// <summary>
/// Numbers differ from the trait enums, so a direct cast picks the wrong filter: Wu is 18 here but
/// 2 in CountryType, Man 28 but 1 in Sex.
/// </summary>
public enum FilterTargetType
{
    None = 0, DeathHero = 1, EnemyAllheroCenter = 2, FocusHeroOutSide = 3, FocusHero = 4, Physics = 5, Magic = 6, Blend = 7,
    Output = 8, ControlField = 9, DoubleHit = 10, Support = 11, Tank = 12, SupremePower = 13, TechnologicalCapability = 14,
    DarkSpell = 15, NostalgicSchool = 16, NewSchool = 17, Wu = 18, Shu = 19, Wei = 20, Mysterious = 21, Warlords = 22,
    Indies = 23, Rebels = 24, Celestials = 25, DivineType = 26, FactionsType = 27, Man = 28, Woman = 29, Robot = 30, Human = 31,
    SkillBuffLevelTwo = 32, SkillBuffLevelOne = 33, SkillBuffLimitActionsThree = 34, HaveResurrectionSkill = 35, HaveCallHero = 36,
    WeakenedBuff = 37, GainBuff = 38, VertigoBuff = 39, ResurrectionHero = 40, CallHero = 41, LossBloodPercent = 42,
}

/// <summary>
/// Each value is a shift count, so it must be unique and below 32: STOP_COMMONSKILL, 6, tests mask
/// 64. STOP_VERTIGO blocks moving, attacking and both kinds of skill at once; the other stops block
/// one each.
/// </summary>
public enum BATTLE_LIMITACTION { NONE = 0, STOP_ATTACK = 1, STOP_SKILL = 2, STOP_VERTIGO = 3, MUDEKI = 4, STOP_COMMONSKILL = 6 }

/// <summary>
/// Also shift counts. IMMUNE_JUSTBUFF and IMMUNE_NEGATIVEBUFF refuse new gains or weakenings and
/// clear those held; for IMMUNE_HURT and IMMUNE_RECOVERYHP the largest percentage among the buffs
/// counts.
/// </summary>
public enum BATTLE_DAMAGELIMITACTION
{
    NONE = 0, IMMUNE_SACRED = 1, IMMUNE_PHYATK = 2, IMMUNE_MAGIC = 3, IMMUNE_ANCIENTMAGIC = 4, IMMUNE_TECHNOLOGYENERGY = 5,
    IMMUNE_NATURALMAGIC = 6, IMMUNE_FROMNEUTRAL = 7, IMMUNE_NEGATIVEBUFF = 8, IMMUNE_JUSTBUFF = 9, IMMUNE_NOSTALGIA = 10,
    IMMUNE_NEWSCHOOL = 11, IMMUNE_RECOVERYHP = 12, IMMUNE_HURT = 13, IMMUNE_RESURRECTION = 14,
}

/// <summary>
/// Shift counts again: the three SkillTrigger bits, 16 + 32 + 64, form mask 112, without which a
/// skill use skips the buff triggers.
/// </summary>
public enum BATTLE_STATELIMIT { Resurrection = 1, Charm = 2, Focus = 3, SkillTrigger1 = 4, SkillTrigger2 = 5, SkillTrigger3 = 6 }

public enum CountryType { None = 0, Neutral = 1, Wu = 2, Shu = 3, Wei = 4, Mysterious = 5, Warlords = 6, Indies = 7, Rebels = 8, Celestials = 9 }

public enum Sex { Man = 1, Woman = 2, Robot = 3 }

public enum StationType { None = 0, Front = 1, Back = 2 }

public enum HeroDamageType { Physics = 1, Magic = 2, Blend = 3 }

public enum HeroOrientation { Output = 1, ControlField = 2, DoubleHit = 3, Support = 4, Tank = 5 }

public enum ROLETYPE
{
    NONE = 0, NEUTRAL = 1, NATURALMAGIC = 2, TECHNOLOGYENERGY = 3, ANCIENTMAGIC = 4, NOSTALGIA = 5, NEWSCHOOL = 6,
    NATURALMAGICPHY = 7, TECHNOLOGYENERGYPHY = 8, ANCIENTMAGICPHY = 9, NOSTALGIAPHY = 10, NEWSCHOOLPHY = 11,
    NATURALMAGICMGC = 12, TECHNOLOGYENERGYMGC = 13, ANCIENTMAGICMGC = 14, NOSTALGIAMGC = 15, NEWSCHOOLMGC = 16, MAGIC = 17, PHYSICE = 18,
}
