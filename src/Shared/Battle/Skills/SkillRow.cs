using System.Collections.Immutable;
using System.Globalization;
using Shared.Tables;

namespace Shared.Battle.Skills;

/// <summary>A skill of the tables, ready for use.</summary>
public sealed class SkillRow
{
    public SkillRow(ZOR_Data_SkillBase data, Func<int, EffectRow?> findEffect)
    {
        Data = data;
        Type = (SKILL_TYPE)data.Type;
        Trigger = Enum.IsDefined((SKILL_TRIGGER_TYPE)data.ActionTriggerType) ? (SKILL_TRIGGER_TYPE)data.ActionTriggerType : SKILL_TRIGGER_TYPE.NONE;
        Cost = data.ConsumePoint is > 0 and < float.MaxValue ? data.ConsumePoint : 0;
        StartCoolDown = new(data.CoolTimeBegin);
        CoolDown = new(data.CoolTime);
        _ = float.TryParse(data.AddDelay, NumberStyles.Float, CultureInfo.InvariantCulture, out AddedTime);

        var parameters = data.ActionTriggerParam.Split(',');
        TriggerParameter = new(Trigger == SKILL_TRIGGER_TYPE.NORMAL_ATTACK ? parameters[0] : data.ActionTriggerParam);
        TriggeringTypes = Trigger != SKILL_TRIGGER_TYPE.NORMAL_ATTACK ? [] :
            [.. parameters.Skip(1).Where(part => int.TryParse(part, CultureInfo.InvariantCulture, out _)).Select(part => (SKILL_TYPE)int.Parse(part, CultureInfo.InvariantCulture))];

        Effects = Steps(data.EffectList, data.EffectDelay, findEffect);
        FirstEffects = Steps(data.FirstEffectList, data.FirstEffectDelay, findEffect);
        EnergyBuffs = [.. data.MpBuffID.Select((id, i) => (id, EntryOrLast(data.MpBuffTargetType, i)))];

        var all = Effects.Concat(FirstEffects).Select(step => step.Effect).ToList();
        Buffs = [.. all.SelectMany(effect => effect.RandomBuffs.Concat(effect.FixedBuffs)).Distinct()];
        CanSummon = all.Exists(effect => effect.Type == SKILLEFFECT_TYPE.SUMMONSKILL);
        CanRevive = all.Exists(effect => effect.Filter == FilterTargetType.DeathHero) || Buffs.Any(buff => buff.Revives);
    }

    public ZOR_Data_SkillBase Data { get; }
    public int Id => Data.ID;
    public SKILL_TYPE Type { get; }
    public SKILL_TRIGGER_TYPE Trigger { get; }

    /// <summary>A hit shows on a caster only when its strength reaches the caster's resistance.</summary>
    public int InterruptLevel => Data.InterruptLevel == int.MaxValue ? 0 : Data.InterruptLevel;
    public int BeInterruptLevel => Data.BeInterruptLevel == int.MaxValue ? 0 : Data.BeInterruptLevel;

    /// <summary>Energy points; 0 for a free skill.</summary>
    public float Cost { get; }

    public BattleFormula StartCoolDown { get; }
    public BattleFormula CoolDown { get; }
    public BattleFormula TriggerParameter { get; }

    /// <summary>The kinds of skills whose end can set this one off.</summary>
    public ImmutableArray<SKILL_TYPE> TriggeringTypes { get; }

    public ImmutableArray<(EffectRow Effect, float Delay)> Effects { get; }

    /// <summary>Used by the caster's first cast in a battle instead of <see cref="Effects"/>, unless empty.</summary>
    public ImmutableArray<(EffectRow Effect, float Delay)> FirstEffects { get; }

    /// <summary>Buffs for the pools of energy: 2 means the caster's side, 1 the other one.</summary>
    public ImmutableArray<(int Buff, int Target)> EnergyBuffs { get; }

    /// <summary>Every buff that the skill can give.</summary>
    public ImmutableArray<Buffs.BuffRow> Buffs { get; }

    public bool CanSummon { get; }
    public bool CanRevive { get; }

    /// <summary>Active and awaken skills: the ones that cost energy and make combos.</summary>
    public bool IsUltimate => Type is SKILL_TYPE.ACTIVE or SKILL_TYPE.AWAKEN;

    internal readonly float AddedTime;

    /// <summary>Leaves out effects that do not exist or are of no known kind.</summary>
    static ImmutableArray<(EffectRow, float)> Steps(ImmutableArray<int> ids, ImmutableArray<float> delays, Func<int, EffectRow?> find) =>
        [.. ids.Select((id, i) => (Effect: find(id)!, Delay: EntryOrLast(delays, i))).Where(step => step.Effect != null && Enum.IsDefined(step.Effect.Type))];

    /// <summary>A list that is too short repeats its last entry.</summary>
    static T? EntryOrLast<T>(ImmutableArray<T> list, int index) => list.IsEmpty ? default : list[Math.Min(index, list.Length - 1)];
}
