using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Net.Packets;
using Shared.Util;

namespace Shared.Battle;

/// <summary>Battles that advance with the frames of the screen, under the player's orders and over several waves.</summary>
public sealed partial class BEX_ScriptMaker
{
    readonly Queue<SkillOrder> nextSkillCharacterList = [];

    /// <summary>Sets a battle up that <see cref="ManualDoNext"/> then advances.</summary>
    public GCPVPBattleResult StartManualInit(CGPVPBattleRequest data, BATTLE_TYPE type)
    {
        (style, battletype) = (BATTLE_STYLE.MANUAL, type);
        InitiaLizeData(data);
        return GetManualFinalData();
    }

    /// <summary>One step; its records stand in <see cref="currentList"/> afterwards.</summary>
    /// <returns>Whether the battle is over.</returns>
    public bool ManualDoNext(out float cpA, out float maxmp, float deltaTime)
    {
        currentList.Clear();
        var isOver = timeLeft <= 0 || DoStep(deltaTime);
        if (timeLeft <= 0)
        {
            DecideTimeOut();
            isOver = true;
        }

        (cpA, maxmp) = (teamAmp.value, teamAmp.MpvalueMax);
        return isOver;
    }

    /// <summary>Orders a hero's ultimate. While a combo is open it joins it.</summary>
    /// <returns>False when the hero cannot cast it now.</returns>
    public bool ActSkill(int charId, SKILL_TYPE type, int expectcombo) =>
        GetCharacter(charId) is { } unit && Order(unit, GetTeam(unit.mData.rootOriginSide), type, expectcombo);

    /// <summary>Orders a team's own skill.</summary>
    public bool ActTeamSkill(BATTLE_SIDE side, SKILL_TYPE type, int expectcombo) =>
        GetTeam(side) is { Character: { } caster } team && Order(caster, team, type, expectcombo);

    /// <summary>The records of the last step as JSON text.</summary>
    public string GetManualData() => BattleScript.Write(currentList);

    /// <summary>The result so far, with the script as text if it was kept.</summary>
    public GCPVPBattleResult GetManualFinalData()
    {
        FillResult(1);
        finalData.actions = KeepsScript ? ActionText() : "";
        SynchroMpData();
        return finalData;
    }

    /// <summary>Starts the next wave: the side's heroes give way to new ones, the survivors of the other side return to their places.</summary>
    /// <param name="isRemoveAll">Nobody stays.</param>
    public GCPVPBattleResult InitiaLizeEnemyData(List<HeroInfo> heros, BATTLE_SIDE side, bool isRemoveAll)
    {
        timeLeft = Tables.Float(1);
        currentSkillCharId = -1;
        currentSuperSkillCharacters.Clear();
        currentAwakenSkillCharacters.Clear();
        nextSkillCharacterList.Clear();
        ForgetWaitingSkills();
        mEffectManager.Clear();
        Field = new(mTableConfig.worldGridSize);
        teamA.ResetCombo();
        teamB.ResetCombo();
        GetTeam(side)?.Focus = -1;

        mCharacterHeroList.RemoveAll(unit =>
        {
            var leaves = isRemoveAll || unit.mData.rootOriginSide == side || unit.mData.IsPuppet;
            if (leaves)
                unit.mBuffController.ClearBuff(); // or its slot would go on drawing the enemies
            return leaves;
        });
        mCharacterList.Clear();
        foreach (var unit in mCharacterHeroList)
        {
            mCharacterList.Add(unit.mcharId, unit);
            if (!unit.IsDead)
                ReturnToFormation(unit);
        }

        if (side != BATTLE_SIDE.B)
        {
            finalData.heroAInit.Clear();
            AddHeroes(heros, BATTLE_SIDE.A);
        }

        if (side != BATTLE_SIDE.A)
        {
            finalData.heroBInit.Clear();
            AddHeroes(heros, BATTLE_SIDE.B);
        }

        foreach (var hero in finalData.heroAInit.Concat(finalData.heroBInit))
            if (GetCharacterData(hero.charid) is { } data)
                hero.rawPosition = data.selfCenterGrid.ToString();
        BuildCombos();
        RefreshFocusHero();
        return finalData;
    }

    /// <summary>Gives a side another queue of ultimates, as when the player changes teams between waves.</summary>
    public void SetSkillQueueData(BATTLE_SIDE side, bool enable, List<HeroSkillQueue> skillqueue)
    {
        GetTeam(side)?.SetQueue(skillqueue, enable);
        BuildCombos();
    }

    bool DoStep(float deltaTime)
    {
        // The clock of a battle on screen stops for ultimates.
        if (!IsComboSkillEffectAct())
        {
            timeLeft -= deltaTime;
            recordTime += deltaTime;
        }

        BeginStep(deltaTime);
        if (!CheckIsFinish())
        {
            while (nextSkillCharacterList.TryDequeue(out var order))
                Obey(order);
            UpdateAI(deltaTime);
        }
        else if (mEffectManager.IsIdle)
        {
            return true;
        }

        UpdateBuff(deltaTime);
        UpdateEffect(deltaTime);
        return false;
    }

    bool Order(BEXScriptBaseCharacter caster, BattleTeam? team, SKILL_TYPE type, int expectcombo)
    {
        if (IsLeftAlone(team))
            return false;
        if (expectcombo == -1 && team?.Combo.Count > 0)
            expectcombo = team.Combo.Count;

        var order = new SkillOrder(caster, type, expectcombo);
        if (!CanObey(order))
            return false;
        nextSkillCharacterList.Enqueue(order);
        return true;
    }

    /// <summary>Whether a side casts by itself and takes no orders. In a real-time battle each player decides that for his own side.</summary>
    bool IsLeftAlone(BattleTeam? team) => battletype == BATTLE_TYPE.REALTIMEPVP && team == teamB ? realTimeisAutoSkill : isAutoSkill;

    /// <summary>What could be cast when it was ordered may no longer be possible: then the order lapses.</summary>
    static void Obey(SkillOrder order)
    {
        if (!order.Caster.IsDead && CanObey(order))
            order.Caster.Skill(order.Type, order.Combo);
    }

    static bool CanObey(SkillOrder order) => order.Type switch
    {
        SKILL_TYPE.AWAKEN => order.Caster.CanAwakenSkill(false, order.Combo),
        SKILL_TYPE.ACTIVE => order.Caster.CanSuperSkill(false, order.Combo),
        _ => false,
    };

    /// <summary>A hero who still has to go somewhere starts the wave there.</summary>
    void ReturnToFormation(BEXScriptCharacter unit)
    {
        var data = unit.mData;
        var isOnTheWay = data.rootOriginSide == BATTLE_SIDE.A && data.expectGrid != Int2.MaxValue;
        unit.StandOn(isOnTheWay ? data.expectGrid : mTableConfig.FormationCell(data.mData!.loc, data.rootOriginSide));
        data.expectGrid = Int2.MaxValue;
    }

    /// <summary>An ultimate that the player wants cast in the next step.</summary>
    readonly record struct SkillOrder(BEXScriptBaseCharacter Caster, SKILL_TYPE Type, int Combo);
}
