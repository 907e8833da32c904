/*
 * Turns events in the battle into casts of passive skills. Fire looks up the skills registered for
 * an event, tests readiness and the condition in IsMet, and puts those that pass in
 * mTriggerAttackOrderList, which the unit consults when it next chooses an attack. WatchTeams
 * feeds Fire with the HP and energy triggers that no event announces. Death skills go round the
 * queue and start at once, since a fallen unit takes no more turns.
 */
using Shared.Battle.Skills;
using Shared.Model;

namespace Shared.Battle.Characters;

public sealed partial class BEXScriptCharacter
{
    /// <summary>Checked after every step, since they watch HP and energy instead of waiting for an event.</summary>
    static readonly SKILL_TRIGGER_TYPE[] WatchingTriggers =
    [
        SKILL_TRIGGER_TYPE.EnemyFrontHp, SKILL_TRIGGER_TYPE.EnemyBackHp, SKILL_TRIGGER_TYPE.EnemyHp, SKILL_TRIGGER_TYPE.WeBackHp,
        SKILL_TRIGGER_TYPE.WeFrontHp, SKILL_TRIGGER_TYPE.WeHp, SKILL_TRIGGER_TYPE.EnemyMp, SKILL_TRIGGER_TYPE.WeMp,
    ];

    /// <summary>The end of a skill can set off others.</summary>
    internal void OnSkillEnded(SKILL_TYPE type) => Fire(SKILL_TRIGGER_TYPE.NORMAL_ATTACK, ended: type);

    /// <summary>
    /// TeamDeath has no condition of its own in IsMet, so readiness alone decides.
    /// </summary>
    internal void OnAllyFallen() => Fire(SKILL_TRIGGER_TYPE.TeamDeath);

    /// <summary>
    /// UpdateAction calls this last, and not in a step that begins with the action NONE or DEAD,
    /// where it returns early.
    /// </summary>
    void WatchTeams()
    {
        foreach (var trigger in WatchingTriggers)
            if (mData.PassiveSkills(trigger) != null)
                Fire(trigger);
    }

    void FireHitTriggers(float damage, HeroAttr attack)
    {
        // The triggers of one school go before the general ones, so their skills stand earlier in
        // the queue. Sacred attacks set off the general ones only.
        if (attack == HeroAttr.PhyAtk)
            Fire(SKILL_TRIGGER_TYPE.BY_PHYATTACK, damage);
        else if (attack == HeroAttr.MagicAttack)
            Fire(SKILL_TRIGGER_TYPE.BY_MAGATTACK, damage);
        Fire(SKILL_TRIGGER_TYPE.BY_TACK, damage);

        if (attack == HeroAttr.PhyAtk)
            Fire(SKILL_TRIGGER_TYPE.PHY_REVENGE);
        else if (attack == HeroAttr.MagicAttack)
            Fire(SKILL_TRIGGER_TYPE.MAG_REVENGE);
        Fire(SKILL_TRIGGER_TYPE.REVENGE);
        // Works because GetDamage has lowered the HP before it calls this method.
        Fire(SKILL_TRIGGER_TYPE.HP_STATE);
    }

    /// <summary>Queues every skill that waits for the event, is ready and finds its condition met.</summary>
    void Fire(SKILL_TRIGGER_TYPE trigger, float damage = 0, SKILL_TYPE ended = SKILL_TYPE.NONE)
    {
        // An event that comes while the unit cannot use skills is lost, not kept for later.
        // Training lets only KILL through.
        if (mData.PassiveSkills(trigger) is not { } skills || IsDead || !mBuffController.CanSkill
            || (mMaker.IsTrain && trigger != SKILL_TRIGGER_TYPE.KILL))
            return;

        foreach (var skill in skills)
        {
            // Readiness is tested first, so a skill that is not ready takes no number from
            // mMaker.Random. Swapping the two would shift all later rolls.
            if (!skill.RefreshCanUse(-1) || !IsMet(skill, damage, ended))
                continue;

            mData.mTriggerAttackOrderList.Enqueue(skill);
            // For KILL this call is left to StartAttack, which makes it when the cast starts.
            if (trigger != SKILL_TRIGGER_TYPE.KILL)
                skill.ActSkill();
            if (trigger == SKILL_TRIGGER_TYPE.TIME_AUTO)
                skill.ActAutoTime();
        }
    }

    bool IsMet(BEXScript_SkillData skill, float damage, SKILL_TYPE ended)
    {
        // The unit of the threshold depends on the trigger: a chance in percent, an amount of
        // damage, a percentage of HP or an amount of energy. A missing team never meets an energy
        // condition, because comparing null gives false.
        var threshold = skill.triggerValue;
        return skill.Row.Trigger switch
        {
            SKILL_TRIGGER_TYPE.NORMAL_ATTACK => skill.Row.TriggeringTypes.Contains(ended) && Chance(threshold),
            SKILL_TRIGGER_TYPE.KILL or SKILL_TRIGGER_TYPE.PHY_REVENGE or SKILL_TRIGGER_TYPE.MAG_REVENGE or SKILL_TRIGGER_TYPE.REVENGE => Chance(threshold),
            SKILL_TRIGGER_TYPE.BY_PHYATTACK or SKILL_TRIGGER_TYPE.BY_MAGATTACK or SKILL_TRIGGER_TYPE.BY_TACK => damage >= threshold,
            SKILL_TRIGGER_TYPE.HP_STATE => mData.hp < threshold / 100 * mData.GetAttr(HeroAttr.MaxHp),
            SKILL_TRIGGER_TYPE.TIME_AUTO => skill.actionSpace <= 0,
            SKILL_TRIGGER_TYPE.EnemyFrontHp => HasHurtUnit(false, StationType.Front, threshold),
            SKILL_TRIGGER_TYPE.EnemyBackHp => HasHurtUnit(false, StationType.Back, threshold),
            SKILL_TRIGGER_TYPE.EnemyHp => HasHurtUnit(false, null, threshold),
            SKILL_TRIGGER_TYPE.WeFrontHp => HasHurtUnit(true, StationType.Front, threshold),
            SKILL_TRIGGER_TYPE.WeBackHp => HasHurtUnit(true, StationType.Back, threshold),
            SKILL_TRIGGER_TYPE.WeHp => HasHurtUnit(true, null, threshold),
            SKILL_TRIGGER_TYPE.WeMp => mMaker.GetTeam(mData.currentSide)?.Energy.value >= threshold,
            SKILL_TRIGGER_TYPE.EnemyMp => mMaker.GetTeam(BEXScriptCharacterData.Opposite(mData.currentSide))?.Energy.value >= threshold,
            _ => true,
        };
    }

    /// <summary>
    /// Next(100) yields 0 to 99, so 30 succeeds for 0 to 29, 100 always and 0 never.
    /// </summary>
    bool Chance(float percent) => percent > mMaker.Random.Next(100);

    /// <summary>Whether a living unit of its own or the other team has lost so many percent of its HP.</summary>
    bool HasHurtUnit(bool own, StationType? row, float percent)
    {
        // Watched in every step, so the cheap questions come first.
        var side = mData.currentSide;
        foreach (var unit in mMaker.mCharacterHeroList)
        {
            // The last comparison reads as (currentSide == side) == own, so own = false picks the
            // other side. A unit with 250 of 1000 HP has lost 75 percent and meets any threshold
            // up to 75. The unit itself counts among its own.
            var data = unit.mData;
            if (data.hp >= 1 && (row == null || data.currentStationType == row)
                && percent <= (1 - data.hp / data.GetAttr(HeroAttr.MaxHp)) * 100 && data.currentSide == side == own)
                return true;
        }

        return false;
    }

    /// <summary>The last skills of a fallen unit need no turn; they end when one of them has brought it back.</summary>
    void CastDeathSkills()
    {
        // Fire cannot be used here, as it turns away dead units.
        foreach (var skill in mData.PassiveSkills(SKILL_TRIGGER_TYPE.Death) ?? [])
        {
            if (!mMaker.IsTrain && !skill.RefreshCanUse(-1))
                continue;
            skill.ActSkill();
            // A skill cast earlier in this loop may have revived the unit, and Resurrection ends
            // the DEAD action through Idle.
            if (currentAction != CHARACTER_ACTION.DEAD)
                return;
            BEXScript_SkillActionController.Make(this, skill.Row, skill.skillLevel, true)?.OnStart();
        }
    }
}
