using Client.Battle.Flow;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Battle.Skills;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>From records to what is seen.</summary>
public sealed partial class BattleComponent
{
    /// <summary>Who strikes from nearer than this stands still together with the one who is hit.</summary>
    const float CloseCombat = 230;

    static readonly Color Ember = new(255, 154, 46), Healing = new(140, 240, 106);

    /// <summary>Shows one record of the fight.</summary>
    public void Show(BEXScript_ActionBase record)
    {
        if (fight.IsUnseen)
        {
            Catch(record);
            return;
        }

        switch (record)
        {
            case BEXScript_ActionTime { mCode.r: var now } when fight is LiveFight:
                AgeUntil(now);
                break;
            case BEXScript_ActionTime { mCode.r: var now }:
                fought = now;
                break;
            case BEXScript_ActionMove { mCode: var code }:
                GetCharacter(code.i)?.MoveTo(code.e, code.t);
                break;
            case BEXScript_ActionIdle { mCode: var code }:
                GetCharacter(code.i)?.Idle(code.p);
                break;
            case BEXScript_ActionSkillMove { mCode: var code }:
                if (GetCharacter(code.a) is { } leaping)
                    leaping.AddSkillMove(LandingOf(leaping, code.e), code.t, GameTables.Current.SkillEffect.GetElement(code.i)?.JumpDelay ?? []);
                break;
            case BEXScript_ActionSkillWarp { mCode: var code }:
                GetCharacter(code.a)?.Warp(code.e);
                break;
            case BEXScript_ActionDirection { mCode: var code }:
                GetCharacter(code.a)?.ChangeFaceTo((FaceDir)code.d);
                break;
            case BEXScript_ActionHitShowEffect { mCode: var code }:
                GetCharacter(code.a)?.Hit((HitShowType)code.d, code.f, code.s);
                break;
            case BEXScript_ActionResurrection { mCode: var code }:
                Raise(code);
                RefreshFocus();
                break;
            case BEXScript_ActionDamage { mCode: var code }:
                GetDamage(code);
                break;
            case BEXScript_ActionDie { mCode: var code }:
                Die(code);
                break;
            case BEXScript_ActionShake { mCode: var code } when SoundManager.Instance.bgmVolume > 0:
                ViewShake(code.l, new Vector2(code.x, code.y) * 8);
                break;
            case BEXScript_ActionNormalSkill { mCode: var code }:
                skills.Cast(code);
                break;
            case BEXScript_ActionSuperSkill { mCode: var code }:
                skills.Cast(code);
                break;
            case BEXScript_ActionSkillStop { mCode: var code }:
                skills.Stop(code.a, code.i);
                break;
            case BEXScript_ActionFlyItem { mCode: var code }:
                skills.Launch(code);
                break;
            case BEXScript_ActionBuff { mCode: var code }:
                GetCharacter(code.a)?.BuffController.Record(code);
                Follow(code);
                if (code.m == 1 && GetCharacter(code.a) is { IsDead: false } holder && BattleTables.Of(GameTables.Current).FindBuff(code.i) is { } gift)
                    Aim(GetCharacter(code.c), holder, gift.IsWeakening ? 1 : gift.IsGain ? -1 : 0);
                break;
            case BEXScript_ActionBeckons { mCode: var code }:
                skills.Summon(code);
                break;
            case BEXScript_ActionSound { mCode: var code }:
                skills.Sound(code);
                break;
            case BEXScript_ActionEffect { mCode: var code }:
                skills.Hit(code);
                break;
        }

        Shown?.Invoke(record);
    }

    /// <summary>Who strikes by hand runs up to his victim before the blow.</summary>
    internal void Approach(BattleExCharacter caster, EffectRow effect, float blow)
    {
        if (!IsByHand(caster, effect) || OpponentOf(caster, effect) is not { } opponent)
            return;
        caster.Opponent = opponent;
        caster.Approach(StanceOf(caster, opponent), blow * 0.7f);
    }

    static bool IsByHand(BattleExCharacter caster, EffectRow effect) =>
        !effect.HasProjectiles && effect.Target == SKILL_TARGET_TYPE.Enymy && effect.DealsDamage
        && GameTables.Current.HeroBase.GetElement(caster.Hero.contentID) is { AttackRange: <= 3 };

    /// <summary>A hit, a heal or the tick of a buff.</summary>
    void GetDamage(BEXScript_ActionDamage.CodeClass code)
    {
        var total = code.d + code.e;
        var attacker = code.k == BATTLEEX_DAMAGETYPE.B ? null : GetCharacter(code.a);
        if (total > 0)
            attacker?.mCharaData.DamageDealt += total;
        else if (total < 0)
            attacker?.mCharaData.Healed -= total;
        if (GetCharacter(code.b) is not { IsDead: false } victim)
            return;

        Aim(attacker, victim, total);
        if (code.h > 0 && code.i)
        {
            // A shield that holds tells what is left of it, one that breaks what it was worth. The tick of a buff names its damage either way.
            var holds = total == 0 || code.k == BATTLEEX_DAMAGETYPE.B && code.g >= victim.mCharaData.Hp;
            numbers.Show(DAMAGE_TYPE.SHIELD, holds ? 0 : code.h, victim);
            if (holds)
                return;
        }

        victim.mCharaData.Hp = code.g;
        victim.mCharaData.DamageTaken += Math.Max(total, 0);
        if (total == 0 && (!code.i || code.j != 0))
        {
            numbers.Show(code.j != 0 || victim.mCharaData.IsInvincible ? DAMAGE_TYPE.IMMUNE_DAMAGE : DAMAGE_TYPE.MISS, 1, victim);
            return;
        }

        var type = code.c ? DAMAGE_TYPE.HP_CRITICAL : code.f switch
        {
            "MagicAttack" => DAMAGE_TYPE.MP_NORMAL,
            "SacredAttack" => DAMAGE_TYPE.SACRED_NORMAL,
            _ => DAMAGE_TYPE.HP_NORMAL,
        };
        numbers.Show(type, code.d, victim);
        if (code.e > 0)
            numbers.Show(DAMAGE_TYPE.HP_PLUSNORMAL, code.e, victim);
        if (code.k == BATTLEEX_DAMAGETYPE.B)
            return; // the tick of a buff is a number only
        if (total < 0)
            victim.Flash(Healing, 0.2f, 0.4f);
        else
            Strike(attacker, victim, code);
    }

    /// <summary>Gold bursts out of somebody who has fallen.</summary>
    public void SpillGold(BattleExCharacter victim)
    {
        Effect("baojinbi", victim.Before, victim.Heart);
        skills.Voices.Play("coins", Clock.Speed);
    }

    /// <summary>A curse has sunk in.</summary>
    internal void Weaken(BattleExCharacter victim)
    {
        if (victim.IsDead)
            return;
        victim.Flinch();
        numbers.Show(DAMAGE_TYPE.DEBUFFSEFFECT, 0, victim);
    }

    void Strike(BattleExCharacter? attacker, BattleExCharacter victim, in BEXScript_ActionDamage.CodeClass code)
    {
        var (stop, distance, shake) = code.c ? (0.13f, 34f, 8f) : code.k == BATTLEEX_DAMAGETYPE.S ? (0.065f, 22f, 5f) : (0.045f, 16f, 0f);
        victim.Suffer(stop, distance, attacker?.Light ?? Ember, attacker);
        skills.Voices.Stress(code.c, code.k == BATTLEEX_DAMAGETYPE.S, victim, Clock.Speed);
        if (attacker is not null && Math.Abs(attacker.Goal.X - victim.Goal.X) < CloseCombat)
        {
            attacker.Hold(stop);
            attacker.Opponent = attacker.Opponent is null || victim.IsDead ? null : victim;
        }

        if (code.c)
        {
            Effect("heavy", victim.Behind, Vector3.Zero);
            Effect("critical", victim.Behind, victim.Heart);
        }

        if (shake > 0)
            view.Shake(0.1f + shake * 0.012f, new(shake, shake * 0.7f));
    }
}
