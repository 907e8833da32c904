/*
 * Settles what an effect does to its targets once its acting time is over. OnFinish hands
 * ActDamage the cleared list of struck units and afterwards plays the hit sounds for those found
 * in it. ActDamage keeps a fixed order: damage or mere display, then buffs, then hit reactions.
 * StrikeAll works out the formulas once per strike, and Strike turns each amount into a GetDamage
 * call by way of GetDmgRate. Hits, criticals and random buffs draw from the same mMaker.Random, so
 * an added, dropped or moved roll changes the later ones.
 */
using Shared.Battle.Buffs;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Model;

namespace Shared.Battle.Skills;

public abstract partial class BEXScript_EffectBase
{
    /// <summary>
    /// Built anew on each access, so it shows the caster's levels of that moment. The constructor
    /// reads it too, which works only because Cast is set before.
    /// </summary>
    internal FormulaScope CasterVariables => new()
    {
        Unit = mAttacker.mData,
        SkillLevel = Cast.Level,
        HeroLevel = mAttacker.mData.level,
        ProfileLevel = mAttacker.mData.profileLevel,
    };

    /// <summary>Strikes the targets, gives them the effect's buffs and shows their reactions.</summary>
    /// <param name="struck">Takes the targets that were hit; all of them for an effect without damage.</param>
    void ActDamage(List<BEXScriptCharacter> struck)
    {
        var targets = mTargetList;
        if (Row.DealsDamage)
        {
            StrikeAll(targets, struck);
        }
        else
        {
            struck.AddRange(targets);
            if (Row.Data.ToEffectResource.Length > 0)
                foreach (var target in targets)
                    ShowOn(target);
        }

        // Buffs go to the whole target list, not just to struck, so a target that dodged gets them
        // as well. With several random buffs each target has its own roll; a single one is taken
        // without a roll.
        if (!Row.RandomBuffs.IsEmpty)
            foreach (var target in targets)
                GiveBuff(target, Row.RandomBuffs[Row.RandomBuffs.Length == 1 ? 0 : mMaker.Random.Next(Row.RandomBuffs.Length)], targets.Count);
        foreach (var buff in Row.FixedBuffs)
            foreach (var target in targets)
                GiveBuff(target, buff, targets.Count);

        if (Row.HitReaction != 0)
            foreach (var target in targets)
                if (!target.mBuffController.HasLimit(BATTLE_LIMITACTION.MUDEKI))
                    target.Hit(mAttacker.mcharId, Row.HitReaction, Row.Data.HitEffectParam, Cast.Row.InterruptLevel);
    }

    void StrikeAll(List<BEXScriptCharacter> targets, List<BEXScriptCharacter> struck)
    {
        var attacker = mAttacker.mData;
        // The combo raises the skill level for the damage formulas only: a ComboFactor of 1.5
        // makes level 4 count as 6. Selected is counted before the dead are skipped, so three
        // targets with one dead still give 3.
        var variables = CasterVariables with
        {
            SkillLevel = attacker.ComboFactor * Cast.Level,
            Selected = targets.Count,
            Released = mAttacker.UsesOf(Row.Id),
        };
        var physical = Row.PhysicalDamage.Value(variables);
        var magic = Row.MagicDamage.Value(variables);
        var sacred = Row.SacredDamage.Value(variables);
        var combo = attacker.comboLevel;

        foreach (var target in targets)
        {
            // Targets are chosen in OnAct and struck after lifeTime, so one may have died
            // meanwhile. It uses up no roll.
            if (target.IsDead)
                continue;

            // One roll for all kinds of damage.
            var isHit = IsHit(target);
            Strike(target, physical, HeroAttr.PhyAtk, BATTLE_DAMAGELIMITACTION.IMMUNE_PHYATK, isHit, combo);
            Strike(target, magic, HeroAttr.MagicAttack, BATTLE_DAMAGELIMITACTION.IMMUNE_MAGIC, isHit, combo);
            Strike(target, sacred, HeroAttr.SacredAttack, BATTLE_DAMAGELIMITACTION.IMMUNE_SACRED, isHit, combo);
            ShowOn(target);
            // The roll alone decides: an immune target counts as struck when the roll hits.
            if (isHit)
                struck.Add(target);
        }
    }

    void Strike(BEXScriptCharacter target, float amount, HeroAttr attack, BATTLE_DAMAGELIMITACTION immunity, bool isHit, int combo)
    {
        // A kind of damage that the formula puts at zero leaves no report and makes no critical
        // roll.
        if (amount == 0)
            return;
        // Immunity comes before the miss, so an immune target reports its immunity in either case.
        if (target.mBuffController.HasDamageLimit(immunity))
        {
            target.GetDamage(new(mAttacker) { IsMiss = !isHit, Immunity = immunity, Combo = combo });
            return;
        }

        var isUltimate = Cast.Row.IsUltimate;
        if (!isHit)
        {
            target.GetDamage(new(mAttacker) { IsMiss = true, IsUltimate = isUltimate, Combo = combo });
            return;
        }

        var (rate, extraRate, isCritical) = GetDmgRate(target.mData, attack);
        var main = amount * rate;
        var extra = main * extraRate;
        // Both parts are rounded up separately: 33.3 and 3.33 become 34 and 4.
        target.GetDamage(new(mAttacker)
        {
            Damage = MathF.Ceiling(main), Extra = MathF.Ceiling(extra), IsCritical = isCritical, IsUltimate = isUltimate, Attribute = attack, Combo = combo,
        });

        // HpSteal is a percentage of the unrounded damage, given back to the caster as negative
        // damage.
        var steal = (main + extra) * mAttacker.mData.GetAttr(HeroAttr.HpSteal) / 100;
        if (steal > 0)
            (mAttacker as BEXScriptCharacter)?.GetDamage(new(mAttacker) { Damage = -Math.Max(steal, 0.001f), IsUltimate = isUltimate, Combo = -1 });
    }

    /// <summary>A charmed or stunned target cannot dodge; any other can be missed nine times in ten at most.</summary>
    bool IsHit(BEXScriptCharacter target)
    {
        if (target.mBuffController.HasCharm || target.mBuffController.HasLimit(BATTLE_LIMITACTION.STOP_VERTIGO))
            return true;

        var (hit, dodge) = (mAttacker.mData.GetAttr(HeroAttr.Hit), target.mData.GetAttr(HeroAttr.Dodge));
        var roll = mMaker.Random.Next(100);
        // The roll runs from 0 to 99 and an equal one hits: 80 hit against 30 dodge succeeds on 0
        // to 50.
        if (Math.Clamp(hit - dodge, 10, 100) >= roll)
            return true;

        mMaker.AddAction(new BEXScript_ActionDodge { mCode = { a = mAttacker.mcharId, b = target.mcharId, h = hit, d = dodge, s = roll } });
        return false;
    }

    /// <summary>The share of the amount that gets through, and what is added to it against a countered school.</summary>
    (float Rate, float Extra, bool IsCritical) GetDmgRate(BEXScriptCharacterData target, HeroAttr attack)
    {
        var attacker = mAttacker.mData;
        var critical = attack == HeroAttr.PhyAtk ? attacker.GetAttr(HeroAttr.PhyCri) - target.GetAttr(HeroAttr.Tough) : 0;
        // Only physical damage rolls here. The roll runs from 1 to 99, so a value below 1 is never
        // critical.
        var isCritical = attack == HeroAttr.PhyAtk && critical >= mMaker.Random.Next(1, 100);
        // Up to 100 the factor stays 1.25; beyond that it grows from there, so 150 gives 1.75.
        var factor = !isCritical ? 1 : critical > 100 ? (critical - 75) / 100 + 1 : 1.25f;

        var defence = attack switch
        {
            HeroAttr.PhyAtk => target.GetAttr(HeroAttr.PhyDef),
            HeroAttr.MagicAttack => target.GetAttr(HeroAttr.MagicDef),
            _ => 0,
        };
        // At least 1, since the rate is divided by it.
        var strength = Math.Max(attacker.GetAttr(attack), 1);
        var rate = (attacker.GetAttr(HeroAttr.ExSkillDam) + strength - defence - target.GetAttr(HeroAttr.ExSkillDef)) / strength;
        // With 200 strength against 50 defence and no other bonus the rate is 0.75. The clamp
        // comes before the critical factor, so a critical strike can exceed 2.
        return (factor * Math.Clamp(rate, 0.01f, 2), attacker.DmgUpToRoleType(target.roleType) / 10, isCritical);
    }

    void GiveBuff(BEXScriptCharacter target, BuffRow buff, int targetCount)
    {
        // MUDEKI keeps off weakening buffs only; others still arrive.
        if (!buff.IsWeakening || !target.mBuffController.HasLimit(BATTLE_LIMITACTION.MUDEKI))
            target.AddBuff(buff, Cast.Level, targetCount, mAttacker);
    }

    void ShowOn(BEXScriptCharacter target)
    {
        if (Row.Type != SKILLEFFECT_TYPE.FLIGHTSKILL)
            mMaker.AddAction(new BEXScript_ActionEffect { mCode = { m = Cast.markid, i = Row.Id, l = Cast.Level, a = target.mcharId } });
    }
}
