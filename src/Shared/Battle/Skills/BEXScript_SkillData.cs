using Shared.Battle.Characters;

namespace Shared.Battle.Skills;

/// <summary>A skill as its owner knows it between casts: cool-down, price and what sets it off.</summary>
public sealed class BEXScript_SkillData
{
    readonly BEXScriptCharacterData characterData;

    public BEXScript_SkillData(BEXScriptCharacterData owner, SkillRow row, int level, int heroLevel, float startCoolDown)
    {
        characterData = owner;
        Row = row;
        skillLevel = level;
        this.heroLevel = heroLevel;

        var training = owner.mMaker.IsTrain;
        if (row.StartCoolDown.IsSet && !training)
            coolTime = startCoolDown > 0 ? startCoolDown : row.StartCoolDown.Value(Variables);
        coolTimeMax = training && !row.IsUltimate ? 0 : row.CoolDown.Value(Variables);

        if (!row.TriggerParameter.IsSet)
            return;

        // The chance of a normal-attack trigger knows the levels only.
        var scope = row.Trigger == SKILL_TRIGGER_TYPE.NORMAL_ATTACK ? Variables with { Unit = null } : Variables;
        triggerValue = row.TriggerParameter.Value(scope);
        if (row.Trigger == SKILL_TRIGGER_TYPE.TIME_AUTO)
            actionSpace = triggerValue;
    }

    public SkillRow Row { get; }
    public int tableID => Row.Id;
    public SKILL_TYPE mType => Row.Type;
    public int skillLevel { get; }
    public int heroLevel { get; }

    /// <summary>Seconds until the skill is ready.</summary>
    public float coolTime { get; private set; }

    public float coolTimeMax { get; }

    /// <summary>The skill waits in the order of automatic casts.</summary>
    public bool isInQueue { get; internal set; }

    /// <summary>A chance in percent, a damage threshold, a share of HP, an amount of energy or an interval, by the trigger.</summary>
    public float triggerValue { get; }

    /// <summary>Seconds until a timed trigger may fire again.</summary>
    public float actionSpace { get; private set; }

    FormulaScope Variables => new()
    {
        Unit = characterData,
        SkillLevel = skillLevel,
        HeroLevel = heroLevel,
        ProfileLevel = characterData.profileLevel,
    };

    /// <summary>Whether the skill is ready and the team can pay for it at this combo level; -1 stands for the owner's own.</summary>
    public bool RefreshCanUse(int expectcombo)
    {
        if (coolTimeMax > 0 && coolTime > 0)
            return false;
        if (Row.Cost <= 0)
            return true;

        var discount = BEX_ScriptMaker.GetComBoSkillMp(expectcombo == -1 ? characterData.comboLevel : expectcombo);
        return characterData.MPData?.CanPay(Row.Cost, discount) ?? false;
    }

    /// <summary>A cast has begun.</summary>
    public void ActSkill()
    {
        isInQueue = false;
        coolTime = coolTimeMax;
    }

    /// <summary>The timed trigger has fired.</summary>
    public void ActAutoTime() => actionSpace = triggerValue;

    /// <param name="cooling">Seconds by which the owner's skills cool down in this step.</param>
    public void OnUpdate(float deltaTime, float cooling)
    {
        if (coolTime > 0)
            coolTime -= cooling;
        if (actionSpace > 0)
            actionSpace -= deltaTime;
    }
}

/// <summary>An opening skill: cast once, when its countdown is over.</summary>
public sealed class BEXScript_FirstSkillData(float timePoint, BEXScript_SkillData skill)
{
    public float timePoint { get; internal set; } = timePoint;

    public BEXScript_SkillData mSkillData => skill;
}
