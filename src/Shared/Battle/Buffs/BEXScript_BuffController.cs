using Shared.Battle.Characters;
using Shared.Battle.Script;

namespace Shared.Battle.Buffs;

/// <summary>The buffs of one unit, and what they add up to: limits, immunities, attributes and a shield.</summary>
public sealed class BEXScript_BuffController(BEXScriptCharacter holder)
{
    const string StunReaction = "0.5";
    const int StunStrength = 100;

    readonly List<BEXScript_BuffData> buffs = [];
    readonly List<BEXScript_BuffData> walk = new(8);
    readonly float[] attributes = new float[HeroAttrs.Count];

    int limits, damageImmunities, states;

    /// <summary>One buff of a group at most, the oldest first.</summary>
    public IReadOnlyList<BEXScript_BuffData> Buffs => buffs;

    /// <summary>Damage that the shields still take; refilled whenever a buff comes or goes.</summary>
    public float shield
    {
        get;
        set => field = Math.Max(value, 0);
    }

    public float hurtHpPercent { get; private set; }
    public float recoveryHpPercent { get; private set; }

    public bool CanMove => !HasLimit(BATTLE_LIMITACTION.STOP_VERTIGO);
    public bool CanAttack => CanMove && !HasLimit(BATTLE_LIMITACTION.STOP_ATTACK);
    public bool CanSkill => CanMove && !HasLimit(BATTLE_LIMITACTION.STOP_COMMONSKILL);
    public bool CanSuperSkill => CanMove && !HasLimit(BATTLE_LIMITACTION.STOP_SKILL);
    public bool HasCharm => HasState(BATTLE_STATELIMIT.Charm);
    public bool HasWeakening => buffs.Exists(static buff => buff.Row.IsWeakening);
    public bool HasGain => buffs.Exists(static buff => buff.Row.IsGain);

    int LimitImmunities { get; set; }

    /// <summary>Limited and not immune to it.</summary>
    public bool HasLimit(BATTLE_LIMITACTION limit) => (limits & ~LimitImmunities & 1 << (int)limit) != 0;

    public bool HasDamageLimit(BATTLE_DAMAGELIMITACTION immunity) => (damageImmunities & 1 << (int)immunity) != 0;

    public bool HasState(BATTLE_STATELIMIT state) => (states & 1 << (int)state) != 0;

    internal float GetAttribute(int index) => attributes[index];

    /// <summary>Gives a buff unless an immunity forbids it. The same buff again stacks, another one of its group gives way.</summary>
    public void AddBuff(BuffRow row, int level, int hitCount, BEXScriptBaseCharacter giver)
    {
        if (!row.LifeTime.IsSet || row.Group == 0 || (row.Limits & LimitImmunities) != 0
            || (row.IsGain && HasDamageLimit(BATTLE_DAMAGELIMITACTION.IMMUNE_JUSTBUFF))
            || (row.IsWeakening && HasDamageLimit(BATTLE_DAMAGELIMITACTION.IMMUNE_NEGATIVEBUFF)))
            return;

        holder.mMaker.AddAction(new BEXScript_ActionBuff
        {
            mCode = { i = row.Id, a = holder.mcharId, l = level, m = 1, c = giver.mcharId, o = hitCount, b = giver.mData.ComboFactor },
        });
        if (row.Stuns)
            holder.Hit(giver.mcharId, (int)HitShowType.Interrupt, StunReaction, StunStrength);

        // A growing stack is worked out afresh, without the attributes that the smaller one changed.
        var old = OfGroup(row.Group);
        var stack = 1;
        if (old?.Row == row)
        {
            stack = old.addCount + 1;
            buffs.Remove(old);
            SumAttributes();
        }

        var buff = new BEXScript_BuffData(row, holder, giver, level, hitCount, stack);
        if (old != null)
            buffs.Remove(old);
        buffs.Add(buff);
        Refresh();

        if (HasDamageLimit(BATTLE_DAMAGELIMITACTION.IMMUNE_JUSTBUFF))
            Clear(static buff => buff.Row.IsGain);
        if (HasDamageLimit(BATTLE_DAMAGELIMITACTION.IMMUNE_NEGATIVEBUFF))
            Clear(static buff => buff.Row.IsWeakening);
    }

    public void ClearShieldBuff() => Clear(static buff => buff.shield > 0);

    /// <summary>Takes all buffs away without a record: the unit has fallen or stands up again.</summary>
    public void ClearBuff()
    {
        buffs.Clear();
        Refresh();
    }

    /// <summary>The holder takes up a skill, which some buffs wait for.</summary>
    public void RefreshSkillTriggerType(SKILL_TYPE type)
    {
        const int SkillTriggers = 1 << (int)BATTLE_STATELIMIT.SkillTrigger1 | 1 << (int)BATTLE_STATELIMIT.SkillTrigger2 | 1 << (int)BATTLE_STATELIMIT.SkillTrigger3;
        if ((states & SkillTriggers) == 0)
            return;

        // A trigger can strike the holder down or break its shields.
        walk.AddRange(buffs);
        foreach (var buff in walk)
        {
            if (!buff.Row.TriggeringTypes.Contains(type) || !buffs.Contains(buff))
                continue;
            buff.ActTrigger();
            SumAttributes();
        }

        walk.Clear();
    }

    public void OnUpdate(float deltaTime)
    {
        if (buffs.Count == 0 || holder.IsDead)
            return;

        // A tick can strike the holder down or break its shields, and a buff that ends can bring the next.
        walk.AddRange(buffs);
        var finished = false;
        foreach (var buff in walk)
        {
            if (!buffs.Contains(buff))
                continue;
            buff.OnUpdate(deltaTime);
            finished |= buff.IsFinished;
        }

        walk.Clear();
        if (finished && buffs.RemoveAll(static buff => buff.IsFinished) > 0)
            Refresh();
    }

    BEXScript_BuffData? OfGroup(int group)
    {
        foreach (var buff in buffs)
            if (buff.Row.Group == group)
                return buff;
        return null;
    }

    void Clear(Predicate<BEXScript_BuffData> which)
    {
        foreach (var buff in buffs.FindAll(which))
        {
            holder.mMaker.AddAction(new BEXScript_ActionBuff { mCode = { i = buff.Row.Group, a = holder.mcharId, l = 1, m = 2, c = -1, o = 0, b = 1 } });
            buffs.Remove(buff);
        }

        Refresh();
    }

    void Refresh()
    {
        (limits, LimitImmunities, damageImmunities, states) = (0, 0, 0, 0);
        (hurtHpPercent, recoveryHpPercent, shield) = (0, 0, 0);
        foreach (var buff in buffs)
        {
            limits |= buff.Row.Limits;
            LimitImmunities |= buff.Row.LimitImmunities;
            damageImmunities |= buff.Row.DamageImmunities;
            states |= buff.Row.States;
            shield += Math.Max(buff.shield, 0);
            if ((buff.Row.DamageImmunities & 1 << (int)BATTLE_DAMAGELIMITACTION.IMMUNE_HURT) != 0)
                hurtHpPercent = Math.Max(hurtHpPercent, buff.hpPercentage);
            if ((buff.Row.DamageImmunities & 1 << (int)BATTLE_DAMAGELIMITACTION.IMMUNE_RECOVERYHP) != 0)
                recoveryHpPercent = Math.Max(recoveryHpPercent, buff.hpPercentage);
        }

        SumAttributes();
        holder.mMaker.RefreshBuffFocus(holder.mData, HasState(BATTLE_STATELIMIT.Focus) && !holder.IsDead);
    }

    void SumAttributes()
    {
        Array.Clear(attributes);
        foreach (var buff in buffs)
            buff.AddTo(attributes);
        holder.mData.ForgetAttributes();
    }
}
