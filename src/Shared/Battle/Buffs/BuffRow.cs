using System.Collections.Immutable;
using System.Globalization;
using Shared.Battle.Characters;
using Shared.Model;
using Shared.Tables;

namespace Shared.Battle.Buffs;

/// <summary>A buff of the tables, ready for use.</summary>
public sealed class BuffRow
{
    public BuffRow(ZOR_Data_SkillBuff data)
    {
        Data = data;
        Limits = Bits(data.LimitActions);
        LimitImmunities = Bits(data.ImmuneLimit);
        DamageImmunities = Bits(data.ImmuneDamageLimit);
        States = Bits(data.StateLimit);
        RevivalPercent = new(data.RezHp);
        LifeTime = new(data.lifeTime);
        HpPerTick = new(data.HpPerSecond);
        TickInterval = new(data.MpPerSecond);
        EnergyChange = new(data.ChangeMpNumber);
        Shield = new(data.Shield);
        Attributes = [.. data.ParamChange.Select(ParseAttribute).OfType<(int, BattleFormula)>()];
        NextBuff = data.NextBuffID == int.MaxValue ? 0 : data.NextBuffID;
        TriggeringTypes = Has(BATTLE_STATELIMIT.SkillTrigger1) ? [SKILL_TYPE.ACTIVE, SKILL_TYPE.AWAKEN]
            : Has(BATTLE_STATELIMIT.SkillTrigger2) ? [SKILL_TYPE.ACTIVE_SMALL, SKILL_TYPE.TRIGGER]
            : Has(BATTLE_STATELIMIT.SkillTrigger3) ? [SKILL_TYPE.NORMAL]
            : [];
    }

    public ZOR_Data_SkillBuff Data { get; }
    public int Id => Data.ID;

    /// <summary>A unit holds one buff of a group.</summary>
    public int Group => Data.GroupID;

    public bool IsWeakening => Data.BuffType == 1;
    public bool IsGain => Data.BuffType == 2;

    /// <summary>Bit n stands for the BATTLE_LIMITACTION n.</summary>
    public int Limits { get; }
    public int LimitImmunities { get; }

    /// <summary>Bit n stands for the BATTLE_DAMAGELIMITACTION n.</summary>
    public int DamageImmunities { get; }

    /// <summary>Bit n stands for the BATTLE_STATELIMIT n.</summary>
    public int States { get; }

    public BattleFormula RevivalPercent { get; }
    public BattleFormula LifeTime { get; }
    public BattleFormula HpPerTick { get; }
    public BattleFormula TickInterval { get; }
    public BattleFormula EnergyChange { get; }
    public BattleFormula Shield { get; }

    /// <summary>Attribute changes by attribute index.</summary>
    public ImmutableArray<(int Attribute, BattleFormula Change)> Attributes { get; }

    /// <summary>Kinds of skills whose casts apply the buff, instead of time; empty for most buffs.</summary>
    public ImmutableArray<SKILL_TYPE> TriggeringTypes { get; }

    /// <summary>Follows when the buff runs out; 0 for none.</summary>
    public int NextBuff { get; }

    public bool Revives => Has(BATTLE_STATELIMIT.Resurrection);

    public bool Stuns => (Limits & 1 << (int)BATTLE_LIMITACTION.STOP_VERTIGO) != 0;

    /// <summary>The HP formula tells which share of a hit or heal is turned round.</summary>
    public bool Reverses =>
        (DamageImmunities & (1 << (int)BATTLE_DAMAGELIMITACTION.IMMUNE_HURT | 1 << (int)BATTLE_DAMAGELIMITACTION.IMMUNE_RECOVERYHP)) != 0;

    /// <summary>By how much one of a stack changes an attribute.</summary>
    public float ChangeOf(HeroAttr attribute, in FormulaScope scope)
    {
        var (index, sum) = (HeroAttrs.IndexOf(attribute), 0f);
        foreach (var (changed, change) in Attributes)
            if (changed == index)
                sum += change.Value(scope);
        return sum;
    }

    bool Has(BATTLE_STATELIMIT state) => (States & 1 << (int)state) != 0;

    static int Bits(ImmutableArray<int> values) => values.Where(value => value is > 0 and < 32).Aggregate(0, (bits, value) => bits | 1 << value);

    static (int, BattleFormula)? ParseAttribute(string text)
    {
        var colon = text.IndexOf(':');
        return colon > 0 && colon < text.Length - 1
            && int.TryParse(text.AsSpan(0, colon), NumberStyles.Integer, CultureInfo.InvariantCulture, out var attribute)
            && HeroAttrs.IndexOf((HeroAttr)attribute) is >= 0 and var index
            ? (index, new(text[(colon + 1)..]))
            : null;
    }
}
