using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Util;

namespace Shared.Battle.Skills;

public enum EffectState { INITIALIZE = 1, ON_DELAY = 2, ON_ACT = 3, ON_PASS = 4, FINISHED = 5, DESTROYED = 6 }

/// <summary>One effect of a cast: waits, chooses its targets, works for a while and then strikes them.</summary>
public abstract partial class BEXScript_EffectBase
{
    static readonly List<BEXScriptCharacter> Nobody = [];

    /// <param name="parent">The effect before this one in the cast, whose targets it can take over.</param>
    protected BEXScript_EffectBase(BEXScript_SkillActionController cast, EffectRow row, float delay, BEXScript_EffectBase? parent)
    {
        (Cast, Row, parentEffect) = (cast, row, parent);
        delayTime = delay;
        lifeTime = row.LifeTime;
        destroyTime = row.DestroyTime;
        sortType = row.Sort;

        // Fixed when the cast begins, whatever happens until the effect acts. Without a count there is no limit.
        targetCount = Math.Max(0, (int)(row.TargetCount.Value(new() { Released = mAttacker.UsesOf(row.Id) }) + 0.5f));
        filterParameter = row.Filter == FilterTargetType.LossBloodPercent ? row.FilterParameter.Value(CasterVariables) : 0;
        mTargetList = mMaker.mEffectManager.TakeList();
    }

    public BEXScript_SkillActionController Cast { get; }
    public EffectRow Row { get; }
    public BEXScript_EffectBase? parentEffect { get; }
    public BEXScriptBaseCharacter mAttacker => Cast.mAttacker;
    public EffectState mState { get; protected set; } = EffectState.INITIALIZE;

    /// <summary>Seconds until the effect acts, while it acts, and until it is forgotten.</summary>
    public float delayTime { get; protected set; }
    public float lifeTime { get; protected set; }
    protected float destroyTime;

    /// <summary>The effect ends with the cast.</summary>
    public bool connectWithCharacter { get; protected set; } = true;

    /// <summary>How to choose among too many targets; falls back to chance for good when the rule finds nobody.</summary>
    internal SKILL_TARGET_SORT_TYPE sortType { get; set; }

    internal int targetCount { get; }
    internal float filterParameter { get; }

    public List<BEXScriptCharacter> mTargetList { get; }

    /// <summary>The units that the effect has called.</summary>
    public virtual List<BEXScriptCharacter> summonTargetList => Nobody;

    /// <summary>Only the last skills of a fallen unit strike without it.</summary>
    protected virtual bool OutlivesCaster => Cast.Row.Trigger == SKILL_TRIGGER_TYPE.Death;

    protected BEX_ScriptMaker mMaker => mAttacker.mMaker;

    public void OnStart() => mState = EffectState.ON_DELAY;

    /// <summary>What still hangs on the caster or has not acted ends with the cast.</summary>
    internal void OnCastEnded()
    {
        if (connectWithCharacter || mState <= EffectState.ON_DELAY)
            mState = EffectState.DESTROYED;
    }

    /// <summary>Nobody asks for the targets any more.</summary>
    internal virtual void ReturnTargets() => mMaker.mEffectManager.ReturnList(mTargetList);

    internal void ScaleTimes(float factor)
    {
        delayTime *= factor;
        lifeTime *= factor;
        destroyTime *= factor;
    }

    public virtual void OnUpdate(float deltaTime)
    {
        switch (mState)
        {
            case EffectState.ON_DELAY when deltaTime < delayTime:
                delayTime -= deltaTime;
                break;
            case EffectState.ON_DELAY:
                if (mAttacker.IsDead && !OutlivesCaster)
                    mState = EffectState.DESTROYED;
                else
                    OnAct();
                break;
            case EffectState.ON_ACT when deltaTime < lifeTime:
                lifeTime -= deltaTime;
                break;
            case EffectState.ON_ACT:
                OnFinish();
                break;
            case EffectState.FINISHED when destroyTime > 0:
                destroyTime -= deltaTime;
                break;
            case EffectState.FINISHED:
                mState = EffectState.DESTROYED;
                break;
        }
    }

    protected virtual void OnAct()
    {
        mState = EffectState.ON_ACT;
        if (mTargetList.Count == 0)
            BEXScript_SkillHelper.GetTargetList1(this, mTargetList);

        RecordSound(mAttacker.mcharId, 1, Row.Data.FromSoundResource.Length, PickSound());
        if (mTargetList.Count > 0 && mAttacker is BEXScriptCharacter attacker && mTargetList[0].mData.currentSide != attacker.mData.currentSide)
        {
            var distance = mTargetList[0].mData.selfCenterGrid.field1 - attacker.mData.selfCenterGrid.field1;
            if (distance != 0)
                attacker.Turn(distance > 0 ? FaceDir.Right : FaceDir.Left);
        }
    }

    void OnFinish()
    {
        mState = EffectState.FINISHED;
        var struck = mMaker.mEffectManager.Struck;
        struck.Clear();
        ActDamage(struck);

        var sound = PickSound();
        foreach (var target in struck)
            RecordSound(target.mcharId, 2, Row.Data.ToSoundResource.Length, sound);

        var shake = Row.Data.ScreenShake;
        if (shake.field1 > 0 && (shake.field2, shake.field3) != (0, 0))
            mMaker.AddAction(new BEXScript_ActionShake { mCode = { l = shake.field1, x = shake.field2, y = shake.field3 } });
    }

    int PickSound() => Row.Data.FromSoundResource.Length + Row.Data.ToSoundResource.Length > 0 ? mMaker.SoundRandom.Next() : 0;

    void RecordSound(int character, int list, int count, int pick)
    {
        if (count > 0)
            mMaker.AddAction(new BEXScript_ActionSound { mCode = { p = character, k = list, i = Row.Id, d = pick % count } });
    }

    /// <summary>The middle of a team, where effects on all its heroes go.</summary>
    protected Int2 TeamCenter(int columnForA, int columnForB)
    {
        var config = mMaker.mTableConfig;
        var column = mTargetList[0].mData.originSide == BATTLE_SIDE.A ? columnForA : columnForB;
        return new(config.worldGridSize.field1 / 2 + column, config.teamGridSize.field2 + config.teamGridSize.field2 / 2);
    }
}
