using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Model;

namespace Shared.Battle.Skills;

/// <summary>One cast of a skill: pays for it, starts its effects and drops those that have not acted when it ends.</summary>
public sealed class BEXScript_SkillActionController
{
    readonly BEXScriptBaseCharacter mAttacker;
    readonly BEX_ScriptMaker maker;
    readonly EffectMark mark;
    readonly List<BEXScript_EffectBase> mEffectList = [];

    float skillAnimationTime;
    float displayTime;
    bool started, finished, released;

    BEXScript_SkillActionController(BEXScriptBaseCharacter attacker, SkillRow row, EffectMark mark)
    {
        (mAttacker, maker, Row, this.mark) = (attacker, attacker.mMaker, row, mark);
        var speed = attacker.mData.GetAttr(HeroAttr.AtkSpd);
        attackTime = speed > 0 ? 1 / speed : 1;
    }

    public SkillRow Row { get; }

    /// <summary>Factor of the caster's times: an active skill takes no notice of attack speed.</summary>
    public float atkSpeed => Row.Type == SKILL_TYPE.ACTIVE ? 1 : attackTime;

    readonly float attackTime;

    public bool IsFinish => finished && skillAnimationTime <= 0;

    /// <summary>Begins a cast, or returns null when the team cannot pay for it.</summary>
    /// <param name="passive">The cast runs beside whatever the caster does.</param>
    public static BEXScript_SkillActionController? Make(BEXScriptBaseCharacter attacker, SkillRow row, int level, bool passive)
    {
        var cast = new BEXScript_SkillActionController(attacker, row, attacker.mMaker.mEffectManager.AddMark());

        // A refused cast counts too, and so uses up the effects of the first one.
        var first = attacker.CountCast(row.Id) == 1;
        if (!cast.Pay(level))
            return null;

        cast.AddEffects(first && !row.FirstEffects.IsEmpty ? row.FirstEffects : row.Effects, level);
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
        {
            mark.Effects.Add(effect);
            effect.OnStart();
        }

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
        mark.DropAttached();
        maker.AddAction(new BEXScript_ActionSkillStop { mCode = { a = mAttacker.mcharId, i = Row.Id, m = mark.Id } });
        Release();
        (mAttacker as BEXScriptCharacter)?.OnSkillEnded(Row.Type);
    }

    bool Pay(int level)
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
            maker.GetTeam(side)?.Energy.AddBuff(buff, level, mAttacker.mData, side);
        }

        return true;
    }

    void AddEffects(IEnumerable<(EffectRow Effect, float Delay)> steps, int level)
    {
        foreach (var (row, delay) in steps)
        {
            mAttacker.CountUse(row.Id);
            var context = new EffectContext(mAttacker, Row, level, mark.Id, mEffectList.LastOrDefault());
            BEXScript_EffectBase? effect = row.Type switch
            {
                SKILLEFFECT_TYPE.NORMALLYSKILL or SKILLEFFECT_TYPE.FLIGHTSKILL => new BEXScript_Effect(context, row, delay),
                SKILLEFFECT_TYPE.MOVESKILL => new BEXScript_EffectMoveSkill(context, row, delay),
                SKILLEFFECT_TYPE.SUMMONSKILL => new BEXScript_EffectSummonSkill(context, row, delay),
                _ => null,
            };
            if (effect == null)
                continue;
            effect.ScaleTimes(atkSpeed);
            mEffectList.Add(effect);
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
