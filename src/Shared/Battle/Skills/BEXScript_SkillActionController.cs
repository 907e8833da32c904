using System.Collections.Immutable;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Model;

namespace Shared.Battle.Skills;

/// <summary>One cast of a skill: pays for it, starts its effects and drops those that have not acted when it ends.</summary>
public sealed class BEXScript_SkillActionController
{
    readonly BEX_ScriptMaker maker;
    readonly float attackTime;

    BEXScript_EffectBase[] mEffectList = [];
    float skillAnimationTime;
    float displayTime;
    bool started, finished, released;

    public BEXScript_SkillActionController(BEXScriptBaseCharacter attacker, SkillRow row, int level)
    {
        (mAttacker, maker, Row, Level) = (attacker, attacker.mMaker, row, level);
        markid = maker.mEffectManager.NextMark();
        var speed = attacker.mData.GetAttr(HeroAttr.AtkSpd);
        attackTime = speed > 0 ? 1 / speed : 1;
    }

    public BEXScriptBaseCharacter mAttacker { get; }
    public SkillRow Row { get; }
    public int Level { get; }

    /// <summary>Tells the casts of a battle apart.</summary>
    public int markid { get; }

    /// <summary>Factor of the caster's times: an active skill takes no notice of attack speed.</summary>
    public float atkSpeed => Row.Type == SKILL_TYPE.ACTIVE ? 1 : attackTime;

    public bool IsFinish => finished && skillAnimationTime <= 0;

    /// <summary>No effect is left, not even of those that outlast the cast.</summary>
    public bool IsSpent { get; private set; }

    /// <summary>Begins a cast, or returns null when the team cannot pay for it.</summary>
    /// <param name="passive">The cast runs beside whatever the caster does.</param>
    public static BEXScript_SkillActionController? Make(BEXScriptBaseCharacter attacker, SkillRow row, int level, bool passive)
    {
        var cast = new BEXScript_SkillActionController(attacker, row, level);

        // A refused cast counts too, and so uses up the effects of the first one.
        var first = attacker.CountCast(row.Id) == 1;
        if (!cast.Pay())
            return null;

        cast.AddEffects(first && !row.FirstEffects.IsEmpty ? row.FirstEffects : row.Effects);
        cast.skillAnimationTime = cast.GetLength();
        cast.displayTime = row.Data.SkillDisplayTime;
        if (passive && attacker is BEXScriptCharacter unit)
        {
            unit.AddPassiveCast(cast);
        }
        else
        {
            attacker.StopSkillAction();
            attacker.skillAction = cast;
        }

        return cast;
    }

    /// <summary>Seconds until all attached effects have acted and the animation is over.</summary>
    public float GetLength()
    {
        var length = attackTime * Row.Data.AnimationTime;
        foreach (var effect in mEffectList)
            length = Math.Max(length, effect.delayTime + effect.lifeTime);
        return length + attackTime * Row.AddedTime;
    }

    public void OnStart()
    {
        started = true;
        foreach (var effect in mEffectList)
            effect.OnStart();
        maker.mEffectManager.Add(this);
        if (Row.IsUltimate)
            maker.SetCharacterActSkill(mAttacker.mcharId, Row.Type);
    }

    public void Update(float deltaTime)
    {
        if (!started || finished)
            return;

        if (skillAnimationTime > 0 && !mAttacker.IsDead)
            skillAnimationTime -= deltaTime;
        else
            OnFinish();

        if (displayTime > 0 && !mAttacker.IsDead)
            displayTime -= deltaTime;
        else
            Release();
    }

    public void OnFinish()
    {
        finished = true;
        foreach (var effect in mEffectList)
            effect.OnCastEnded();
        maker.AddAction(new BEXScript_ActionSkillStop { mCode = { a = mAttacker.mcharId, i = Row.Id, m = markid } });
        Release();
        (mAttacker as BEXScriptCharacter)?.OnSkillEnded(Row.Type);
    }

    internal void UpdateEffects(float deltaTime)
    {
        IsSpent = true;
        foreach (var effect in mEffectList)
        {
            effect.OnUpdate(deltaTime);
            IsSpent &= effect.mState == EffectState.DESTROYED;
        }

        if (IsSpent)
            foreach (var effect in mEffectList)
                effect.ReturnTargets();
    }

    bool Pay()
    {
        var energy = mAttacker.mData.MPData;
        var discount = BEX_ScriptMaker.GetComBoSkillMp(mAttacker.mData.comboLevel);
        if (Row.Cost > 0)
        {
            if (energy == null || !energy.CanPay(Row.Cost, discount))
                return false;

            // Other skills must have the energy, but keep it.
            energy.CostSkillPoint(Row.Cost, Row.IsUltimate ? discount : 1);
        }

        foreach (var (buff, target) in Row.EnergyBuffs)
        {
            var side = target switch
            {
                2 => mAttacker.mData.originSide,
                1 => BEXScriptCharacterData.Opposite(mAttacker.mData.originSide),
                _ => BATTLE_SIDE.NONE,
            };
            maker.GetTeam(side)?.Energy.AddBuff(buff, Level, mAttacker.mData, side);
        }

        return true;
    }

    void AddEffects(ImmutableArray<(EffectRow Effect, float Delay)> steps)
    {
        mEffectList = new BEXScript_EffectBase[steps.Length];
        for (var i = 0; i < steps.Length; i++)
        {
            var (row, delay) = steps[i];
            var parent = i == 0 ? null : mEffectList[i - 1];
            mAttacker.CountUse(row.Id);
            mEffectList[i] = row.Type switch
            {
                SKILLEFFECT_TYPE.MOVESKILL => new BEXScript_EffectMoveSkill(this, row, delay, parent),
                SKILLEFFECT_TYPE.SUMMONSKILL => new BEXScript_EffectSummonSkill(this, row, delay, parent),
                _ => new BEXScript_Effect(this, row, delay, parent),
            };
            mEffectList[i].ScaleTimes(atkSpeed);
        }
    }

    /// <summary>The caster no longer counts as busy with an ultimate.</summary>
    void Release()
    {
        if (released)
            return;
        released = true;
        if (Row.IsUltimate)
            maker.RemoveCharacterActSkill(mAttacker.mcharId, Row.Type);
    }
}
