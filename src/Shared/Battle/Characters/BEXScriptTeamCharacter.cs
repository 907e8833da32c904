using Shared.Model;

namespace Shared.Battle.Characters;

/// <summary>A team as the caster of its team skill: it has neither body nor attributes.</summary>
public sealed class BEXScriptChatacterTeamData : BEXScriptCharacterData
{
    public BEXScriptChatacterTeamData(BEX_ScriptMaker maker, BATTLE_SIDE side, int skillid, int skillLevel) : base(maker, side)
    {
        AddSkill(skillid, Math.Max(skillLevel, 1), 0, 1);
        FinishSkills();
    }
}

/// <summary>A team as the caster of the skills that open its battle.</summary>
public sealed class BEXScriptChatacterTeamOverallData : BEXScriptCharacterData
{
    public BEXScriptChatacterTeamOverallData(BEX_ScriptMaker maker, BATTLE_SIDE side, IEnumerable<int> skillids) : base(maker, side)
    {
        foreach (var id in skillids)
            if (maker.Tables.FindSkill(id) is { } skill)
                mFirstSkillOrderList.Add(new(0, new(this, skill, 1, 1, 0)));
    }

    public override float GetAttr(HeroAttr attribute) => 1;
}

public sealed class BEXScriptTeamCharacter(BEX_ScriptMaker maker, BEXScriptCharacterData data) : BEXScriptBaseCharacter(maker, data, CharacterType.TeamCharacter)
{
    public override void OnUpdate(float deltaTime)
    {
        skillAction?.Update(deltaTime);
        UpdateOpenings(deltaTime);
        if (currentAction == CHARACTER_ACTION.NONE)
            Command();
        else
            UpdateCastAction(deltaTime);
        mData.OnUpdate(deltaTime);
    }

    /// <summary>A team pays the full price, also in a combo.</summary>
    public override bool Skill(SKILL_TYPE type, int expectcombo) =>
        (CanSuperSkill(false, -1) || CanAwakenSkill(false, -1)) && base.Skill(type, expectcombo);

    /// <summary>The opening skills follow one another, none is left out.</summary>
    protected override void Command()
    {
        currentAction = CHARACTER_ACTION.NONE;
        if (DueOpenings.Count == 0)
            return;

        var opening = DueOpenings[0];
        DueOpenings.RemoveAt(0);
        StartOpening(opening.mSkillData);
    }
}
