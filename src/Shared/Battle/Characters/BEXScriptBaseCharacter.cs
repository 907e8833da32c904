using Shared.Battle.Script;
using Shared.Battle.Skills;

namespace Shared.Battle.Characters;

/// <summary>Whoever can cast skills in a battle: a unit on the field, or a team as a whole.</summary>
public abstract class BEXScriptBaseCharacter(BEX_ScriptMaker maker, BEXScriptCharacterData data, CharacterType type)
{
    readonly Dictionary<int, int> skillCasts = [];
    readonly Dictionary<int, int> effectUses = [];

    public BEX_ScriptMaker mMaker { get; } = maker;
    public BEXScriptCharacterData mData { get; } = data;
    public CharacterType characterType { get; } = type;
    public int mcharId => mData.charID;

    /// <summary>What the character does now; NONE when it has to decide.</summary>
    public CHARACTER_ACTION currentAction { get; protected set; }

    /// <summary>Seconds until the current action may end.</summary>
    protected float ActionTimeLeft { get; set; }

    /// <summary>The skill being cast.</summary>
    public BEXScript_SkillActionController? skillAction { get; internal set; }

    /// <summary>Opening skills whose time has come.</summary>
    protected List<BEXScript_FirstSkillData> DueOpenings { get; } = new(data.mFirstSkillOrderList.Count);

    public virtual bool IsDead => false;

    public abstract void OnUpdate(float deltaTime);

    /// <summary>Chooses the next action.</summary>
    protected abstract void Command();

    public virtual bool CanSuperSkill(bool isQueue, int expectcombo) => CanCast(mData.mSuperSkill, isQueue, expectcombo);

    public virtual bool CanAwakenSkill(bool isQueue, int expectcombo) => CanCast(mData.mAwakenSkill, isQueue, expectcombo);

    /// <summary>Casts the awaken or else the active skill; NONE leaves the choice open.</summary>
    public virtual bool Skill(SKILL_TYPE type, int expectcombo)
    {
        if (type != SKILL_TYPE.ACTIVE && CanAwakenSkill(false, expectcombo))
            return StartUltimate(mData.mAwakenSkill!, expectcombo);
        if (type != SKILL_TYPE.AWAKEN && CanSuperSkill(false, expectcombo))
            return StartUltimate(mData.mSuperSkill!, expectcombo);
        return false;
    }

    public void StopSkillAction()
    {
        skillAction?.OnFinish();
        skillAction = null;
    }

    /// <summary>Counts a cast of the skill and tells how many there were before.</summary>
    internal int CountCast(int skill) => skillCasts[skill] = skillCasts.GetValueOrDefault(skill) + 1;

    internal int CountUse(int effect) => effectUses[effect] = effectUses.GetValueOrDefault(effect) + 1;

    /// <summary>How often the caster has used an effect, the present use included.</summary>
    internal int UsesOf(int effect) => Math.Max(effectUses.GetValueOrDefault(effect), 1);

    /// <summary>Called when the character takes up a skill, for the buffs that wait for that.</summary>
    protected virtual void OnSkillTaken(SKILL_TYPE type) { }

    protected void UpdateOpenings(float deltaTime)
    {
        var waiting = mData.mFirstSkillOrderList;
        for (var i = 0; i < waiting.Count; i++)
        {
            if (waiting[i].timePoint > 0)
            {
                waiting[i].timePoint -= deltaTime;
                continue;
            }

            DueOpenings.Add(waiting[i]);
            waiting.RemoveAt(i--);
        }
    }

    protected void StartOpening(BEXScript_SkillData skill)
    {
        currentAction = CHARACTER_ACTION.FIRST_SKILL;
        if (Cast(skill) is { } cast)
            RecordCast(skill, cast);
    }

    protected void StartAttack(BEXScript_SkillData skill)
    {
        currentAction = CHARACTER_ACTION.ATTACK;
        if (Cast(skill) is { } cast)
        {
            skill.ActSkill();
            RecordCast(skill, cast);
        }

        mData.NextAttack();
        OnSkillTaken(skill.mType);
    }

    /// <summary>Advances a cast action and decides anew when both the action and its cast are over.</summary>
    protected void UpdateCastAction(float deltaTime)
    {
        if (!CountDown(deltaTime) || skillAction is { IsFinish: false })
            return;

        skillAction = null;
        if (currentAction == CHARACTER_ACTION.SKILL)
            mData.comboLevel = 0;
        Command();
    }

    /// <summary>An action ends when less than a step of it is left.</summary>
    protected bool CountDown(float deltaTime)
    {
        if (ActionTimeLeft > 0)
            ActionTimeLeft -= deltaTime;
        return ActionTimeLeft < mMaker.TimeScale;
    }

    static bool CanCast(BEXScript_SkillData? skill, bool isQueue, int expectcombo) =>
        skill != null && !(isQueue && skill.isInQueue) && skill.RefreshCanUse(expectcombo);

    bool StartUltimate(BEXScript_SkillData skill, int expectcombo)
    {
        // A buff that waits for ultimates can strike its holder down before the cast, or take the energy for it.
        OnSkillTaken(skill.mType);
        if (IsDead || !skill.RefreshCanUse(expectcombo))
            return false;

        currentAction = CHARACTER_ACTION.SKILL;
        mMaker.AddComBoHero(this, skill.tableID, Math.Max(expectcombo, 0));
        if (Cast(skill) is not { } cast)
            return true;

        skill.ActSkill();
        mMaker.AddAction(new BEXScript_ActionSuperSkill
        {
            mCode =
            {
                i = skill.tableID, p = (int)mData.originSide, h = (int)characterType, a = mcharId, l = skill.skillLevel,
                t = ActionTimeLeft, s = 1 / cast.atkSpeed, z = skill.mType == SKILL_TYPE.ACTIVE ? 1 : 2, c = mData.comboLevel,
            },
        });
        return true;
    }

    BEXScript_SkillActionController? Cast(BEXScript_SkillData skill)
    {
        ActionTimeLeft = 0;
        if (BEXScript_SkillActionController.Make(this, skill.Row, skill.skillLevel, false) is not { } cast)
        {
            StopSkillAction();
            return null;
        }

        ActionTimeLeft = cast.GetLength();
        cast.OnStart();
        return cast;
    }

    void RecordCast(BEXScript_SkillData skill, BEXScript_SkillActionController cast) =>
        mMaker.AddAction(new BEXScript_ActionNormalSkill
        {
            mCode = { i = skill.tableID, a = mcharId, l = skill.skillLevel, t = ActionTimeLeft, s = 1 / cast.atkSpeed, e = null },
        });
}
