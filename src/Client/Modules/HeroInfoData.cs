using System.Globalization;
using Client.Api;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Modules;

/// <summary>A hero as screens know it: of the player, of an enemy or only for show.</summary>
public class HeroInfoData
{
    AAvatarParamManager? attributes;
    (int Star, int Rank) reached;

    public HeroInfoData() { }

    /// <summary>A hero as it comes fresh.</summary>
    public HeroInfoData(int id) : this(id, Row(id)?.InitLevel ?? 1, 1, Row(id)?.InitHero_star_lv ?? 1) { }

    public HeroInfoData(int id, int level, int classLevel, int star, List<int>? equipment = null, List<int>? enhances = null,
        Dictionary<int, int>? skills = null, List<int>? equipped = null, int skin = 0)
    {
        heroId = id;
        if (Row(id) is not { } row)
        {
            AOutput.LogError($"No hero {id}");
            return;
        }

        (heroLevel, heroClassLevel, heroStar, skinId, countryType) = (level, classLevel, star, skin, (CountryType)row.Type);
        (mheroEequipList, equipEnhances, mSkillList, equipedSkills) = (equipment ?? [], enhances ?? [], skills ?? [], equipped ?? []);
        GenerateAttr();
    }

    public HeroInfoData(HeroInfo? info) => RefreshHeroInfo(info);

    public int heroId { get; set; } = -1;
    public int heroLevel { get; set; } = 1;
    public int heroStar { get; set; } = 1;
    public int heroClassLevel { get; set; } = 1;
    public int skinId { get; set; }
    public int heroExp { get; set; }
    public int heroMaxExp { get; set; }
    public CountryType countryType { get; set; } = CountryType.Neutral;

    /// <summary>Item of each slot; 0 or less for none.</summary>
    public List<int> mheroEequipList { get; set; } = [];

    /// <summary>Enhancement points of each slot.</summary>
    public List<int> equipEnhances { get; set; } = [];

    /// <summary>Known skills with their levels.</summary>
    public Dictionary<int, int> mSkillList { get; set; } = [];
    public List<int> equipedSkills { get; set; } = [];

    // Attributes by origin; ratios are not applied.
    public OrderedDictionary<HeroAttr, float> mHeroAttrList { get; private set; } = [];
    public OrderedDictionary<HeroAttr, float> mHeroAddAttrList { get; private set; } = [];
    public OrderedDictionary<HeroAttr, float> mHeroAllAttrList { get; private set; } = [];
    public OrderedDictionary<HeroAttr, float> mHeroBeforeAttrList { get; private set; } = [];

    /// <summary>Fight value with and without equipment, now and before the last star or rank.</summary>
    public int heroBattleValue { get; private set; }
    public int heroBattleBeforeValue { get; private set; }
    public int heroBaseBattleValue { get; private set; }
    public int heroBaseBattleBeforeValue { get; private set; }

    /// <summary>Skill points that the equipped skills take.</summary>
    public int SkillTotalCost => equipedSkills.Sum(id => GameTables.Current.SkillBase.GetElement(id)?.SkillPointsCost ?? 0);

    /// <summary>Skill points that the hero has, and had one star ago.</summary>
    public int ValidSkillCost => SkillPointsAt(heroStar);
    public int LastValidSkillCost => SkillPointsAt(heroStar - 1);

    AAvatarParamManager Attributes => attributes ??= new(GameTables.Current);

    public void RefreshHeroInfo(HeroInfo? info)
    {
        if (info is null)
            return;
        (heroId, heroLevel, heroStar, heroClassLevel) = (info.contentID, info.level, info.star, info.quality);
        (skinId, heroExp, heroMaxExp) = (info.skinID, info.exp, info.maxExp);
        (mheroEequipList, equipEnhances, equipedSkills) = ([.. info.lEquips], [.. info.lEquipEnhances], [.. info.equipedSkills]);
        if (Row(heroId) is { } row)
        {
            countryType = (CountryType)row.Type;
            foreach (var skill in info.lSkills)
                if (row.SkillList.Contains(skill.skillID))
                    mSkillList[skill.skillID] = skill.skillLevel;
        }

        GenerateAttr();
    }

    /// <summary>Applies parameters that the server changed.</summary>
    public void UpdateHeroInfo(GCHeroInfoUpdate info)
    {
        var (star, classLevel) = (heroStar, heroClassLevel);
        foreach (var change in info.lUpdatedParams)
            Apply(ParamNameDefs.GetDef(change.paramHash), change.paramValue ?? "");
        if (heroStar > star || heroClassLevel > classLevel)
            RefreshHeroSKill();
        GenerateAttr();
    }

    void Apply(string name, string value)
    {
        if (name == ParamNameDefs.SkillEquiped)
        {
            equipedSkills = [.. PackedText.Ints(value).Where(id => id > 0)];
            return;
        }

        if (!int.TryParse(value, CultureInfo.InvariantCulture, out var number))
            return;
        if (Slot(name, ParamNameDefs.WeaponPre) is { } slot)
            Set(mheroEequipList, slot, number);
        else if (Slot(name, ParamNameDefs.EquipMultiPointPre) is { } enhanced)
            Set(equipEnhances, enhanced, number);
        else if (name == ParamNameDefs.Exp)
            heroExp = number;
        else if (name == ParamNameDefs.MaxExp)
            heroMaxExp = number;
        else if (name == ParamNameDefs.Star)
            heroStar = number;
        else if (name == ParamNameDefs.HeroQuality)
            heroClassLevel = number;
        else if (name == ParamNameDefs.Level)
            heroLevel = number;
        else if (name == ParamNameDefs.SkinID)
            skinId = number;
    }

    static int? Slot(string name, string prefix) =>
        name.StartsWith(prefix, StringComparison.Ordinal) && int.TryParse(name.AsSpan(prefix.Length), CultureInfo.InvariantCulture, out var slot)
        && slot is >= 0 and < InitValueDefs.HeroWeaponSlotCount ? slot : null;

    static void Set(List<int> slots, int slot, int value)
    {
        while (slots.Count <= slot)
            slots.Add(0);
        slots[slot] = value;
    }

    public void GenerateAttr() => Calculate(null);

    /// <summary>Turns this into a monster of the stages.</summary>
    public void EnemyInfoData(int monster)
    {
        if (GameTables.Current.PVEMonster.GetElement(monster) is not { } row)
        {
            AOutput.LogError($"No monster {monster}");
            return;
        }

        (heroId, heroLevel, heroStar, heroClassLevel) = (row.HeroId, row.HeroLevel, row.HeroStarLevel, row.HeroClassLevel);
        foreach (var skill in row.SkillLevel)
        {
            mSkillList[skill.field1] = skill.field2;
            equipedSkills.Add(skill.field1);
        }

        countryType = (CountryType)(Row(heroId)?.Type ?? (int)CountryType.Neutral);
        Calculate(row);
    }

    /// <summary>Everything that the hero's values follow from.</summary>
    public HeroBuild Build => new(heroId, heroClassLevel, heroLevel, heroStar)
    {
        Equipment = Attributes.Known(mheroEequipList),
        Enhancement = equipEnhances,
        Skills = mSkillList.Where(skill => equipedSkills.Contains(skill.Key)),
        AvatarLevel = AClientApis.myAvatar?.Level ?? 1,
    };

    /// <summary>The strength that the hero would have in another state.</summary>
    public int StrengthOf(HeroBuild build) => Attributes.CalculateFightPoint(Attributes.CalculateParts(build).Total);

    void Calculate(ZOR_Data_PVEMonster? monster)
    {
        var result = Attributes.CalculateParts(Build with { Monster = monster });

        // Other changes follow at once, and a celebration still compares with what was before the step.
        if (reached != (heroStar, heroClassLevel))
            (reached, mHeroBeforeAttrList, heroBattleBeforeValue, heroBaseBattleBeforeValue) = ((heroStar, heroClassLevel), mHeroAttrList, heroBattleValue, heroBaseBattleValue);
        (mHeroAttrList, mHeroAddAttrList, mHeroAllAttrList) = (result.Base, result.Bonus, result.Total);
        if (result.Fault is { } fault)
        {
            AOutput.LogError(fault);
            return;
        }

        (heroBattleValue, heroBaseBattleValue) = (Attributes.CalculateFightPoint(mHeroAllAttrList), Attributes.CalculateFightPoint(mHeroAttrList));
    }

    /// <summary>Attributes as they count in a fight: all, without equipment, and the latter before the last star or rank.</summary>
    public OrderedDictionary<HeroAttr, float> GetHeroFinalAttr() => Folded(mHeroAllAttrList);
    public OrderedDictionary<HeroAttr, float> GetHeroBaseFinalAttr() => Folded(mHeroAttrList);
    public OrderedDictionary<HeroAttr, float> GetHeroFinalOldAttr() => Folded(mHeroBeforeAttrList);

    OrderedDictionary<HeroAttr, float> Folded(OrderedDictionary<HeroAttr, float> values)
    {
        var copy = new OrderedDictionary<HeroAttr, float>(values);
        Attributes.FoldRatios(copy);
        return copy;
    }

    /// <summary>The attributes as variables of formulas.</summary>
    public virtual FormulaVariables GetAttrStringDict()
    {
        var variables = new FormulaVariables();
        foreach (var (attribute, value) in GetHeroFinalAttr().OrderBy(a => a.Key))
            variables[attribute.ToString()] = value;
        return variables;
    }

    public float GetFormulaData(string? formula, IEnumerable<KeyValuePair<string, float>> more)
    {
        if (string.IsNullOrEmpty(formula))
            return 0;
        var variables = GetAttrStringDict();
        foreach (var (name, value) in more)
            variables[name] = value;
        return FormulaStringFx.Get(formula).GetData(variables);
    }

    /// <summary>Learns what star and class level have opened.</summary>
    public void RefreshHeroSKill()
    {
        foreach (var id in Row(heroId)?.SkillList ?? [])
            if (GameTables.Current.SkillBase.GetElement(id) is { } skill && heroClassLevel >= skill.hero_Quality_lv && heroStar >= skill.hero_Starclass_lv)
                mSkillList.TryAdd(id, 1);
    }

    public void AddHeroAllSkill()
    {
        foreach (var id in Row(heroId)?.SkillList ?? [])
            mSkillList.TryAdd(id, 1);
    }

    public void HeroSkillData(int skill, int level)
    {
        if (mSkillList.ContainsKey(skill))
            mSkillList[skill] = level;
        else
            AOutput.LogError($"No skill {skill}");
    }

    public void UpdateEquipInfo(int slot, int item)
    {
        if (slot >= 0 && slot < mheroEequipList.Count)
            mheroEequipList[slot] = item;
        else
            AOutput.LogError("No such place for gear");
    }

    public bool IsSelectSkill(int skill) => equipedSkills.Contains(skill);

    /// <summary>A hero carries one skill of each of the large kinds.</summary>
    public bool IsRepeatSkillType(SKILL_TYPE type) =>
        type is not (SKILL_TYPE.ACTIVE_SMALL or SKILL_TYPE.TRIGGER or SKILL_TYPE.PASSIVE)
        && equipedSkills.Exists(id => GameTables.Current.SkillBase.GetElement(id)?.Type == (int)type);

    int SkillPointsAt(int star) => (Row(heroId)?.InitSkillPoints ?? 0)
        + GameTables.Current.HeroStarUp.Where(step => step.ID > 0 && step.ID <= star).Sum(static step => step.AddSkillPoints);

    static ZOR_Data_HeroBase? Row(int id) => GameTables.Current.HeroBase.GetElement(id);
}
