using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>A hero of an avatar. Its state is the parameters of parameters.schema.</summary>
public partial class AHeroCommon : ACreatureBase
{
    public const int s_maxLevel = 100;

    readonly GameRules rules;

    public AHeroCommon(GameRules rules)
    {
        this.rules = rules;
        RegistAllParams();
    }

    public AAvatarCommon? owner { get; set; }

    public ZOR_Data_HeroBase? data => rules.Tables.HeroBase.GetElement(ContentID);

    public int MaxLevel => owner?.MaxHeroLevel ?? s_maxLevel;

    /// <summary>A hero at its highest level stops once its experience is full.</summary>
    public bool CanNotExpUp => Level >= MaxLevel && Exp >= GetMaxExp(Level);

    /// <summary>Skill points from the start and from each star.</summary>
    public int ValidSkillCost =>
        (data?.InitSkillPoints ?? 0) + rules.Tables.HeroStarUp.Where(step => step.ID > 0 && step.ID <= Star).Sum(static step => step.AddSkillPoints);

    /// <summary>Skill points that the equipped skills take.</summary>
    public int SkillTotalCost
    {
        get
        {
            var cost = 0;
            foreach (var id in equipedSkills)
            {
                if (rules.Tables.SkillBase.GetElement(id) is { } skill)
                    cost += skill.SkillPointsCost;
                else
                    AOutput.LogError($"SkillTotalCost: Cannot find skill {id}");
            }

            return cost;
        }
    }

    public List<int> equipedSkills
    {
        get => GetStringParamValue(ParamNameDefs.SkillEquiped) is { Length: > 0 } text ? [.. PackedText.Ints(text)] : [];
        private set => SetParamValue(ParamNameDefs.SkillEquiped, PackedText.Join(value), false);
    }

    /// <summary>A second hero in the same state.</summary>
    public AHeroCommon Copy()
    {
        var copy = new AHeroCommon(rules) { owner = owner, ownerID = ownerID, stringID = stringID };
        foreach (var parameter in mParamSet.Parameters.Where(parameter => parameter.HasValue))
            copy.mParamSet.GetParam(parameter.nameHash)?.setValue(parameter.getValue(), false, bFirstLoad: true);
        return copy;
    }

    public void OnEquipSkill(int skill)
    {
        if (!equipedSkills.Contains(skill))
            equipedSkills = [.. equipedSkills, skill];
    }

    public void OnUnequipSkill(int skill)
    {
        var skills = equipedSkills;
        if (skills.Remove(skill))
            equipedSkills = skills;
    }

    public void ClearEquipedSkills() => equipedSkills = [];

    public ZOR_Data_ExpData? OnGetCurExpData(int level) => rules.Tables.ExpData.GetElement(level);

    /// <summary>The experience that leads to the next level.</summary>
    public long GetMaxExp(int level) => OnGetCurExpData(level)?.HeroMaxExp ?? int.MaxValue;

    /// <summary>How much more experience the hero can take. Whoever has come to the last level of all learns nothing more.</summary>
    public long ExpRoom => Math.Min(MaxLevel, s_maxLevel - 1) is var last && Level <= last ? Enumerable.Range(Level, last - Level + 1).Sum(GetMaxExp) - Exp : 0;

    /// <summary>Gives experience and the levels that follow from it, up to what the owner's level allows.</summary>
    /// <returns>The new experience within the level, or 0 if none could be taken.</returns>
    public long OnAddExp(long amount)
    {
        var level = Level;
        if (amount < 0 || level >= s_maxLevel)
            return 0;

        var highest = owner is null ? s_maxLevel : OnGetCurExpData(owner.Level)?.MaxHeroLevel ?? owner.Level;
        if (level == highest && Exp == GetMaxExp(level))
            return 0;

        var exp = Exp + amount;
        for (var needed = GetMaxExp(level); exp >= needed; needed = GetMaxExp(level))
        {
            exp -= needed;
            level++;
            if (level > s_maxLevel)
            {
                level = s_maxLevel;
                break;
            }

            if (level > highest)
            {
                level = Math.Max(highest, 0);
                exp = GetMaxExp(level);
                break;
            }

            OnLevelUp(level);
        }

        OnSetLevel(level, exp);
        return exp;
    }

    public void OnSetLevel(int level, long exp)
    {
        Exp = exp;
        OnSetLevel(level);
    }

    public void OnSetLevel(int level)
    {
        level = Math.Min(Math.Max(level, 1), MaxLevel);
        if (level == Level)
            return;

        Level = level;
        SetParamValue(ParamNameDefs.MaxExp, GetMaxExp(level), false);
    }

    /// <summary>Called for each level that experience brings, before the hero has it.</summary>
    protected virtual void OnLevelUp(int level) { }

    void RegistWeaponSlots()
    {
        for (var slot = 0; slot < InitValueDefs.HeroWeaponSlotCount; slot++)
        {
            RegistParam($"{ParamNameDefs.WeaponPre}{slot}", EParamType.ParamType_Int, true, true);
            RegistParam($"{ParamNameDefs.EquipMultiPointPre}{slot}", EParamType.ParamType_Int, true, true);
        }
    }
}
