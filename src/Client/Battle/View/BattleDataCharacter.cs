using System.Globalization;
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Battle.Skills;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>
/// What the panels show of a fighter. Read from the simulator where the fight is simulated here, and otherwise kept up to
/// date from the records.
/// </summary>
public sealed class BattleDataCharacter
{
    readonly List<Skill> ultimates = [];
    BEXScriptCharacter? unit;
    BEXScript_MpData? energy;
    float coolDownSpeed = 1;

    public float Hp { get; internal set; }

    /// <summary>With what buffs add.</summary>
    public float MaxHp { get => unit?.mData.GetAttr(HeroAttr.MaxHp) ?? field * (1 + MoreHealth); internal set; } = 1;

    /// <summary>What buffs add to the most health, as a share, and to the speed at which he rests, where no simulator counts it.</summary>
    internal float MoreHealth { get; set; }
    internal float MoreSpeed { get; set; }

    /// <summary>The skill could be ordered now: learned, paid for, rested and not forbidden.</summary>
    public bool CanCast(SKILL_TYPE skill)
    {
        if (unit is not null)
        {
            var combo = unit.mMaker.GetTeam(unit.mData.originSide) is { Combo.Count: > 0 and var size } ? size : -1;
            return skill == SKILL_TYPE.AWAKEN ? unit.CanAwakenSkill(false, combo) : skill == SKILL_TYPE.ACTIVE && unit.CanSuperSkill(false, combo);
        }

        return Hp > 0 && Casting == 0 && Find(skill) is { Left: <= 0 } own && energy?.CanPay(own.Row.Cost, BEX_ScriptMaker.GetComBoSkillMp(Combo)) != false
            && !IsSilenced && !IsStunned && !IsCharmed;
    }

    /// <summary>The ultimate under way, beside which he can begin no other; 0 for none.</summary>
    internal int Casting { get; set; }

    /// <summary>How many have joined the ultimate that is being called out on his side, each of whom makes the next one cheaper.</summary>
    internal int Combo { get; private set; }

    /// <summary>He can neither act nor stand on his feet by himself.</summary>
    internal bool IsStunned => HasLimit(BATTLE_LIMITACTION.STOP_VERTIGO);

    /// <summary>He can cast no ultimate.</summary>
    internal bool IsSilenced => HasLimit(BATTLE_LIMITACTION.STOP_SKILL);

    internal bool IsInvincible => HasLimit(BATTLE_LIMITACTION.MUDEKI);

    /// <summary>He takes his friends for enemies.</summary>
    internal bool IsCharmed
    {
        get
        {
            if (unit is not null)
                return unit.mBuffController.HasCharm;
            foreach (var buff in ShownBuffs)
                if (BattleTables.Of(GameTables.Current).FindBuff(buff.Id) is { } row && (row.States & 1 << (int)BATTLE_STATELIMIT.Charm) != 0)
                    return true;
            return false;
        }
    }

    /// <summary>The part of its rest that an ultimate still needs, 0 when it is ready.</summary>
    public float RestOf(SKILL_TYPE skill)
    {
        var (left, whole) = unit?.mData is { } data
            ? (skill == SKILL_TYPE.AWAKEN ? data.mAwakenSkill : data.mSuperSkill) is { } own ? (own.coolTime, own.coolTimeMax) : default
            : Find(skill) is { } shown ? (shown.Left, shown.Rest) : default;
        return whole > 0 ? Math.Clamp(left / whole, 0, 1) : 0;
    }

    /// <summary>Whether he has learned it at all.</summary>
    public bool HasSkill(SKILL_TYPE skill) =>
        unit?.mData is { } data ? (skill == SKILL_TYPE.AWAKEN ? data.mAwakenSkill : data.mSuperSkill) is not null : Find(skill) is not null;

    /// <summary>One of his skills has rested enough.</summary>
    internal bool HasRested(int skill) =>
        unit is not null ? unit.mData.FindSkill(skill) is { coolTime: <= 0 } : !ultimates.Exists(own => own.Row.Id == skill && own.Left > 0);

    /// <summary>Running buffs, the most important first.</summary>
    public IReadOnlyList<ShownBuff> Buffs => ShownBuffs;

    /// <summary>The same list for the one who keeps it.</summary>
    internal List<ShownBuff> ShownBuffs { get; } = new(8);

    /// <summary>Counts up whenever a buff comes or goes.</summary>
    public int BuffChanges { get; internal set; }

    public float DamageDealt { get; internal set; }
    public float DamageTaken { get; internal set; }
    public float Healed { get; internal set; }

    /// <param name="simulated">Whoever decides what he can do, if that happens here.</param>
    internal void Initialize(HeroInfo hero, BEXScriptCharacter? simulated, BEXScript_MpData teamEnergy)
    {
        (unit, energy) = (simulated, teamEnergy);
        ultimates.Clear();
        if (simulated is not null)
            return;

        var tables = BattleTables.Of(GameTables.Current);
        foreach (var learned in hero.lSkills)
            if (learned.skillLevel > 0 && tables.FindSkill(learned.skillID) is { IsUltimate: true } row)
            {
                var scope = new FormulaScope { SkillLevel = learned.skillLevel, HeroLevel = hero.level, ProfileLevel = 1 };
                ultimates.Add(new(row) { Rest = row.CoolDown.Value(scope), Left = learned.skillCD > 0 ? learned.skillCD : row.StartCoolDown.Value(scope) });
            }

        var scale = GameTables.Current.HeroAttrType.GetElement((int)HeroAttr.CombatSpeed)?.NumberScale ?? 1;
        if (hero.lParams.Find(static value => value.paramHash == (int)HeroAttr.CombatSpeed) is { } speed
            && float.TryParse(speed.paramValue, CultureInfo.InvariantCulture, out var value))
            coolDownSpeed = value / Math.Max(scale, 1);
    }

    /// <summary>An ultimate was cast and has to rest.</summary>
    internal void ActSkill(int skill)
    {
        Casting = skill;
        foreach (var own in ultimates)
            if (own.Row.Id == skill)
                own.Left = own.Rest;
    }

    /// <param name="combo">See <see cref="Combo"/>.</param>
    internal void OnUpdate(float delta, int combo)
    {
        Combo = combo;
        var rested = delta * Math.Max(coolDownSpeed + MoreSpeed, 0);
        foreach (var own in ultimates)
            own.Left = Math.Max(own.Left - rested, 0);
    }

    /// <summary>Limited by a buff, and by none made immune to it.</summary>
    bool HasLimit(BATTLE_LIMITACTION limit)
    {
        if (unit is not null)
            return unit.mBuffController.HasLimit(limit);
        var (limits, immunities) = (0, 0);
        foreach (var buff in ShownBuffs)
            if (BattleTables.Of(GameTables.Current).FindBuff(buff.Id) is { } row)
                (limits, immunities) = (limits | row.Limits, immunities | row.LimitImmunities);
        return (limits & ~immunities & 1 << (int)limit) != 0;
    }

    Skill? Find(SKILL_TYPE type)
    {
        foreach (var own in ultimates)
            if (own.Row.Type == type)
                return own;
        return null;
    }

    sealed class Skill(SkillRow row)
    {
        public SkillRow Row => row;
        public float Rest, Left;
    }
}

/// <param name="Left">Seconds, infinite for one that stays.</param>
public readonly record struct ShownBuff(int Id, int Level, float Left, int Count);
