/*
 * Applies skill blows and buff damage to a unit's HP and records the outcome of each as an action
 * in mMaker. An amount passes through the same stages in both entry methods: Reverse may flip its
 * sign, immunities may cancel it, the shield may absorb it, and only the rest reaches mData.hp.
 * GetDamage then goes on to death skills, kill and hit triggers, while GetBuffDamage ends with the
 * HP or a plain Die. Positive amounts hurt and negative ones heal throughout, so the order of the
 * stages decides which rules an amount meets.
 */
using Shared.Battle.Script;
using Shared.Model;
using Shared.Util;

namespace Shared.Battle.Characters;

public sealed partial class BEXScriptCharacter
{
    /// <summary>The last unit of the other side, and of its own, that hit this one.</summary>
    public BEXScriptBaseCharacter? lastAttartCharacter { get; private set; }
    public BEXScriptBaseCharacter? lastMyAttartCharacter { get; private set; }

    /// <summary>The units that this one has hit, the latest last.</summary>
    public List<int> lastAttackCharid { get; } = [];

    /// <summary>
    /// Counts what is left after reversal and immunities, with damage beyond the victim's last HP
    /// included. Blows that a shield absorbs, heals and buff damage add nothing.
    /// </summary>
    public float totalOutputDamage { get; private set; }

    /// <summary>Takes a hit, a miss (without amounts) or a heal (with negative amounts).</summary>
    public void GetDamage(in Blow blow)
    {
        if (IsDead)
            return;
        if (blow.IsMiss)
            Fire(SKILL_TRIGGER_TYPE.DODGE);

        var (damage, extra, missed, immunity) = (blow.Damage, blow.Extra, blow.IsMiss, blow.Immunity);
        // Comes before the checks below, so a heal turned into damage must still pass immunities
        // and shield, while a hit turned into a heal skips them.
        Reverse(ref damage, ref extra);

        var shield = 0f;
        var kind = blow.IsUltimate ? BATTLEEX_DAMAGETYPE.S : BATTLEEX_DAMAGETYPE.N;
        if (damage > 0)
        {
            var schoolImmunity = Schools.ImmunityTo(blow.Attacker.mData.roleType);
            if (mBuffController.HasDamageLimit(schoolImmunity))
                immunity = schoolImmunity;
            // A cancelled blow is recorded as a miss but fires no DODGE, which depends on
            // blow.IsMiss alone. MUDEKI leaves the recorded immunity as it was.
            if (mBuffController.HasDamageLimit(schoolImmunity) || mBuffController.HasLimit(BATTLE_LIMITACTION.MUDEKI))
                (damage, extra, missed) = (0, 0, true);

            // With a shield of 100, a blow of 60 + 20 leaves 20 and is recorded with no damage.
            // With a shield of 80 the same blow is not smaller, so the shield breaks and all 80
            // reach the HP. An absorbed blow returns here and therefore sets off no hit triggers.
            if (mBuffController.shield > damage + extra)
            {
                mBuffController.shield -= damage + extra;
                AddDamageFlag(!missed, kind, blow.Attacker.mcharId, 0, 0, blow.IsCritical, "", immunity, blow.Combo, mBuffController.shield);
                return;
            }

            shield = BreakShield();
            Remember(blow.Attacker);
        }

        var sum = damage + extra;
        if (sum > 0 && blow.Attacker is BEXScriptCharacter attacker)
            attacker.totalOutputDamage += sum;

        mData.hp -= sum;
        AddDamageFlag(!missed, kind, blow.Attacker.mcharId, damage, extra, blow.IsCritical, NameOf(blow.Attribute), immunity, blow.Combo, shield);
        if (IsDead)
        {
            // Die must come first: it clears the buffs, so a reviving buff given by a death skill
            // stays, and CastDeathSkills runs only while the action is DEAD.
            Die(blow.IsUltimate ? DIE_TYPE.SUPERSKILL : DIE_TYPE.NORMAL, blow.Attacker.mcharId, Int2.Zero);
            CastDeathSkills();
            if (blow.Attacker is BEXScriptCharacter { IsDead: false } killer)
                killer.Fire(SKILL_TRIGGER_TYPE.KILL);
        }
        else if (damage > 0)
        {
            // Misses, heals and cancelled blows do not get here, as their damage is not above 0.
            FireHitTriggers(sum, blow.Attribute);
        }

        // Does nothing for a fallen unit, since Fire refuses the dead, unless a death skill has
        // just revived it.
        Fire(SKILL_TRIGGER_TYPE.TIME_AUTO);
    }

    /// <summary>Takes the damage, or with a negative amount the healing, of a buff. It sets off no triggers.</summary>
    public void GetBuffDamage(float damage, int buffId)
    {
        if (IsDead)
            return;

        // Only there because Reverse scales two amounts; it stays 0.
        var extra = 0f;
        Reverse(ref damage, ref extra);
        var shield = 0f;
        if (damage > 0)
        {
            // Unlike in GetDamage, nothing is recorded, and immunities to a school of damage are
            // not asked.
            if (mBuffController.HasLimit(BATTLE_LIMITACTION.MUDEKI))
                return;
            if (mBuffController.shield > damage)
            {
                mBuffController.shield -= damage;
                // The absorbed amount is recorded here although the HP stay the same.
                AddDamageFlag(true, BATTLEEX_DAMAGETYPE.B, buffId, damage, shield: mBuffController.shield);
                return;
            }

            shield = BreakShield();
        }

        mData.hp -= damage;
        AddDamageFlag(true, BATTLEEX_DAMAGETYPE.B, buffId, damage, shield: shield);
        // Death by a buff casts no death skills and fires no KILL.
        if (IsDead)
            Die(DIE_TYPE.BUFF, buffId, Int2.Zero);
    }

    /// <summary>Some buffs turn heals into damage, others damage into heals.</summary>
    void Reverse(ref float damage, ref float extra)
    {
        // The sum decides the direction and both parts get the same factor. At 50 percent, a hit
        // of 100 + 20 becomes a heal of -50 and -10.
        var sum = damage + extra;
        float percent;
        if (sum < 0 && mBuffController.HasDamageLimit(BATTLE_DAMAGELIMITACTION.IMMUNE_RECOVERYHP))
            percent = mBuffController.recoveryHpPercent;
        else if (sum > 0 && mBuffController.HasDamageLimit(BATTLE_DAMAGELIMITACTION.IMMUNE_HURT))
            percent = mBuffController.hurtHpPercent;
        else
            return;

        damage *= -percent / 100;
        extra *= -percent / 100;
    }

    /// <summary>A blow that the shield cannot take whole breaks it and is not weakened by it.</summary>
    float BreakShield()
    {
        // Read before the shield buffs are cleared, so that the caller can record how much was
        // broken.
        var shield = mBuffController.shield;
        if (shield > 0)
            mBuffController.ClearShieldBuff();
        return shield;
    }

    void Remember(BEXScriptBaseCharacter attacker)
    {
        if (attacker.mData.originSide == mData.originSide)
            lastMyAttartCharacter = attacker;
        else
            lastAttartCharacter = attacker;

        // A team as attacker has no such list. Removing the id before adding it keeps the ids
        // unique and puts the latest victim last.
        if (attacker is not BEXScriptCharacter { lastAttackCharid: var victims })
            return;
        victims.Remove(mcharId);
        victims.Add(mcharId);
    }

    /// <summary>
    /// Records mData.hp as it stands, so call it after the HP have changed. For type B the attacker
    /// id is a buff id.
    /// </summary>
    void AddDamageFlag(
        bool hit, BATTLEEX_DAMAGETYPE type, int attackerid, float damage, float plusdamage = 0, bool isCritical = false,
        string damagetype = "", BATTLE_DAMAGELIMITACTION immuneType = BATTLE_DAMAGELIMITACTION.NONE, int combo = -1, float shield = 0) =>
        mMaker.AddAction(new BEXScript_ActionDamage
        {
            mCode =
            {
                k = type, a = attackerid, b = mcharId, c = isCritical, d = damage, e = plusdamage, f = damagetype,
                g = mData.hp, j = (int)immuneType, v = combo, h = shield, i = hit,
            },
        });

    static string NameOf(HeroAttr attack) => attack switch
    {
        HeroAttr.PhyAtk => nameof(HeroAttr.PhyAtk),
        HeroAttr.MagicAttack => nameof(HeroAttr.MagicAttack),
        HeroAttr.SacredAttack => nameof(HeroAttr.SacredAttack),
        _ => "",
    };
}

/// <summary>What reaches a unit from a skill.</summary>
public readonly ref struct Blow(BEXScriptBaseCharacter attacker)
{
    public BEXScriptBaseCharacter Attacker { get; } = attacker;
    /// <summary>
    /// Negative for a heal, as is Extra; both are added up before they meet shield and HP.
    /// </summary>
    public float Damage { get; init; }
    public float Extra { get; init; }
    public bool IsCritical { get; init; }
    public bool IsMiss { get; init; }
    public bool IsUltimate { get; init; }

    /// <summary>The attack attribute behind the blow; NONE for misses and heals.</summary>
    public HeroAttr Attribute { get; init; }

    /// <summary>The immunity that has already cancelled the blow.</summary>
    public BATTLE_DAMAGELIMITACTION Immunity { get; init; }

    public int Combo { get; init; }
}
