using Shared.Battle.Characters;
using Shared.Battle.Skills;
using Shared.Net.Packets;

namespace Shared.Battle;

/// <summary>The ultimates: who casts them when, from the player's queue or by itself, and alone or as a combo.</summary>
public sealed partial class BEX_ScriptMaker
{
    const int HeroEntry = 1, TeamEntry = 2;

    readonly IComparer<WaitingSkill> waitingOrder;
    readonly List<WaitingSkill> actSkillSort = new(16);
    readonly List<(BEXScriptCharacter Caster, SkillRow Skill)> comboMembers = [];
    readonly Dictionary<int, int> actSkillCount = [];

    /// <summary>Who casts an active or awaken skill now; the one who shows the battle can clear both lists.</summary>
    public List<int> currentSuperSkillCharacters { get; } = [];
    public List<int> currentAwakenSkillCharacters { get; } = [];

    /// <summary>Changes whenever an ultimate starts or ends.</summary>
    public int currentSkillCharId { get; private set; } = -1;

    /// <summary>Side A decides for itself when to cast.</summary>
    bool IsTeamAAutomatic => style == BATTLE_STYLE.AUTO || isAutoSkill;

    /// <summary>The fight stands still while an ultimate or combo is shown.</summary>
    public bool IsComboSkillEffectAct() => teamA.IsPausing || teamB.IsPausing;

    /// <summary>Casts a skill of a training battle at once.</summary>
    public bool ActiveReleaseSkill(int charid, int skillid)
    {
        if (GetCharacter(charid) is not { currentAction: not CHARACTER_ACTION.SKILL } unit
            || unit.mData.FindSkill(skillid) is not { } skill || !skill.RefreshCanUse(-1))
            return false;
        if (unit.ActSkill(skill))
            skill.ActSkill();
        return true;
    }

    internal void SetCharacterActSkill(int charId, SKILL_TYPE type)
    {
        var casters = CastersOf(type);
        if (GetCharacter(charId) is { IsDead: false } && !casters.Contains(charId))
            casters.Add(charId);
        currentSkillCharId++;
    }

    internal void RemoveCharacterActSkill(int charId, SKILL_TYPE type)
    {
        CastersOf(type).Remove(charId);
        currentSkillCharId++;
    }

    internal void AddComBoHero(BEXScriptBaseCharacter caster, int skillid, int comboLevel)
    {
        var team = GetTeam(caster.mData.originSide)!;
        if (caster is BEXScriptTeamCharacter)
        {
            team.SkillPause = 1;
            return;
        }

        team.ExtendCombo(skillid, comboLevel);
        caster.mData.comboLevel = comboLevel;
    }

    List<int> CastersOf(SKILL_TYPE type) => type == SKILL_TYPE.AWAKEN ? currentAwakenSkillCharacters : currentSuperSkillCharacters;

    void UpdatePauses(BattleTeam team, float deltaTime)
    {
        // A whole battle closes a combo one step after its time has run out, a battle on screen at once.
        if (team.ComboWait is { } wait)
        {
            var left = wait - deltaTime;
            if ((style == BATTLE_STYLE.AUTO ? wait : left) <= 0)
                team.CloseCombo(PauseAfterCombo(team));
            else
                team.ComboWait = left;
        }

        if (team.SkillPause > 0)
            team.SkillPause -= deltaTime;
        if (team.ComboPause >= 0)
            team.ComboPause -= deltaTime;
    }

    float PauseAfterCombo(BattleTeam team)
    {
        var size = team.Combo.Count;
        var pause = team.QueueEnabled && IsTeamAAutomatic && size >= 1 ? (size - 1) * 0.5f : 0;
        return pause + (size > 1 ? size * 0.15f : style == BATTLE_STYLE.AUTO ? 0 : 0.21f);
    }

    void UpdateAI(float deltaTime)
    {
        if (IsComboSkillEffectAct())
            return;

        teamAmp.Update(deltaTime);
        if (timeStamp > 1)
            teamBmp.Update(deltaTime);
        teamA.Character?.OnUpdate(deltaTime);
        teamB.Character?.OnUpdate(deltaTime);
        teamAOverallCharacter?.OnUpdate(deltaTime);
        ReleaseFallenCasters(SKILL_TYPE.ACTIVE);
        ReleaseFallenCasters(SKILL_TYPE.AWAKEN);

        // Units summoned meanwhile wait for the next step.
        for (int i = 0, count = mCharacterHeroList.Count; i < count; i++)
            UpdateUnit(mCharacterHeroList[i], deltaTime);

        if (IsTeamAAutomatic)
            CastNextCombo(teamA);
        if (battletype != BATTLE_TYPE.REALTIMEPVP)
            CastNextCombo(teamB);

        if (!IsTeamAAutomatic)
        {
            ForgetWaitingSkills();
            return;
        }

        CastWaitingSkill();
        CastTeamSkill(teamA.Character);
        CastTeamSkill(teamB.Character);
    }

    void ReleaseFallenCasters(SKILL_TYPE type)
    {
        var casters = CastersOf(type);
        for (var i = casters.Count - 1; i >= 0; i--)
            if (GetCharacter(casters[i]) is not { IsDead: false })
                RemoveCharacterActSkill(casters[i], type);
    }

    void UpdateUnit(BEXScriptCharacter unit, float deltaTime)
    {
        var team = unit.mData.rootOriginSide == BATTLE_SIDE.A ? teamA : teamB;
        if (unit.IsDead)
        {
            // Side B follows its order also while the player commands side A.
            if ((IsTeamAAutomatic || team == teamB) && team.NextEntry?.heroID == unit.mData.tableID)
                team.Advance();
            return;
        }

        unit.OnUpdate(deltaTime);
        if (team == teamA && !IsTeamAAutomatic)
            return;

        if (team == teamB && battletype == BATTLE_TYPE.REALTIMEPVP)
        {
            if (realTimeisAutoSkill)
                unit.AutoSkillAct();
        }
        else if (team.QueueEnabled)
        {
            if (team.NextEntry is { } entry)
                FollowQueue(team, entry, unit);
        }
        else if (team == teamA)
        {
            if (unit.CanAwakenSkill(true, -1))
                Wait(unit, unit.mData.mAwakenSkill!);
            if (unit.CanSuperSkill(true, -1))
                Wait(unit, unit.mData.mSuperSkill!);
        }
        else if (!IsTrain)
        {
            unit.AutoSkillAct();
        }
    }

    void Wait(BEXScriptCharacter unit, BEXScript_SkillData skill)
    {
        skill.isInQueue = true;
        actSkillSort.Add(new(unit, skill));
    }

    /// <summary>All have to line up again, also who has fallen meanwhile and comes back later.</summary>
    void ForgetWaitingSkills()
    {
        foreach (var waiting in actSkillSort)
            waiting.Skill.isInQueue = false;
        actSkillSort.Clear();
    }

    /// <summary>The queue waits at an entry that cannot be cast yet, and passes one whose hero cannot obey.</summary>
    void FollowQueue(BattleTeam team, HeroSkillQueue entry, BEXScriptCharacter unit)
    {
        if (entry.bCombo > 0)
            return;

        if (entry.type == HeroEntry && unit.mData.tableID == entry.heroID)
        {
            var type = unit.mData.mAwakenSkill?.tableID == entry.skillID && unit.CanAwakenSkill(false, -1) ? SKILL_TYPE.AWAKEN
                : unit.mData.mSuperSkill?.tableID == entry.skillID && unit.CanSuperSkill(false, -1) ? SKILL_TYPE.ACTIVE
                : SKILL_TYPE.NONE;
            if (!unit.CanActForTeam || (type != SKILL_TYPE.NONE && unit.Skill(type, -1)))
                team.Advance();
        }
        else if (entry.type == TeamEntry && team.Character != null)
        {
            if (Tables.FindSkill(entry.skillID) is { } skill)
                team.Character.Skill(skill.Type, -1);
            team.Advance();
        }
    }

    /// <summary>Casts the members of the queue's next combo together, as soon as all who are able can be paid for.</summary>
    void CastNextCombo(BattleTeam team)
    {
        if (team.NextEntry is not { bCombo: > 0 and var combo })
            return;

        var able = comboMembers;
        able.Clear();

        // Fallen members at its head have been passed already.
        var end = team.SkillIndex;
        for (; end < team.Queue.Count && team.Queue[end].bCombo == combo; end++)
            if (team.CasterOf(team.Queue[end].skillID) is { IsDead: false, CanActForTeam: true } caster && Tables.FindSkill(team.Queue[end].skillID) is { } skill)
                able.Add((caster, skill));

        // With nobody able the whole combo is passed.
        if (able.Count > 0)
        {
            if (!CanPayCombo(team, able) || !able.TrueForAll(member => member.Skill.Type switch
            {
                SKILL_TYPE.AWAKEN => member.Caster.CanAwakenSkill(false, -1),
                SKILL_TYPE.ACTIVE => member.Caster.CanSuperSkill(false, -1),
                _ => true,
            }))
                return;
            foreach (var (caster, skill) in able)
                caster.Skill(skill.Type, team.Combo.Count);
        }

        team.Advance(end - team.SkillIndex);
    }

    /// <summary>Whether the energy covers every member, with the discounts of the combo and what its skills give back.</summary>
    bool CanPayCombo(BattleTeam team, List<(BEXScriptCharacter Caster, SkillRow Skill)> members)
    {
        var energy = team.Energy.value;
        for (var level = 0; level < members.Count; level++)
        {
            var (caster, skill) = members[level];
            var price = skill.Cost * team.Energy.mpPerPoint * (1 - GetComBoSkillMp(level));
            if (energy <= 0 || energy < price)
                return false;

            energy -= price;
            var variables = new FormulaScope
            {
                SkillLevel = GetComBoSkillLevel(level) * (caster.mData.FindSkill(skill.Id)?.skillLevel ?? 1),
                ProfileLevel = caster.mData.profileLevel,
            };
            foreach (var (buff, target) in skill.EnergyBuffs)
                if (target == 2 && Tables.FindBuff(buff) is { TriggeringTypes.IsEmpty: true } row)
                    energy += (int)row.EnergyChange.Value(variables);
        }

        return true;
    }

    /// <summary>Starts one ultimate of side A at most: of the hero who had the fewest, awaken skills and long waits first.</summary>
    void CastWaitingSkill()
    {
        if (actSkillSort.Count == 0)
            return;

        actSkillSort.StableSort(waitingOrder);
        foreach (var waiting in actSkillSort)
        {
            if (waiting.Unit.IsDead || !waiting.Unit.Skill(waiting.Skill.mType, -1))
                continue;
            actSkillCount[waiting.Unit.mcharId] = actSkillCount.GetValueOrDefault(waiting.Unit.mcharId) + 1;
            waiting.Skill.isInQueue = false;
            actSkillSort.Remove(waiting);
            return;
        }
    }

    int CompareWaiting(WaitingSkill a, WaitingSkill b)
    {
        if (a.Unit.IsDead || b.Unit.IsDead)
            return a.Unit.IsDead.CompareTo(b.Unit.IsDead);

        var casts = actSkillCount.GetValueOrDefault(a.Unit.mcharId).CompareTo(actSkillCount.GetValueOrDefault(b.Unit.mcharId));
        return casts != 0 ? casts
            : a.Skill.mType != b.Skill.mType ? ((int)b.Skill.mType).CompareTo((int)a.Skill.mType) // an enumeration's own comparison leaves garbage
            : b.Skill.coolTimeMax.CompareTo(a.Skill.coolTimeMax);
    }

    static void CastTeamSkill(BEXScriptTeamCharacter? team)
    {
        if (team?.CanSuperSkill(false, -1) == true)
            team.Skill(SKILL_TYPE.ACTIVE, -1);
        else if (team?.CanAwakenSkill(false, -1) == true)
            team.Skill(SKILL_TYPE.AWAKEN, -1);
    }

    /// <summary>An ultimate of side A that is ready to be cast.</summary>
    readonly record struct WaitingSkill(BEXScriptCharacter Unit, BEXScript_SkillData Skill);
}
