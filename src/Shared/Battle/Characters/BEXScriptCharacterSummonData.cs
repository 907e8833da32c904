using Shared.Battle.Skills;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Shared.Battle.Characters;

/// <summary>A summoned unit, whose levels and attributes follow from the tables and its summoner.</summary>
public sealed class BEXScriptCharacterSummonData : BEXScriptCharacterData
{
    /// <summary>Too many for a summoned unit ever to be revived.</summary>
    const int Revivals = 2;

    public BEXScriptCharacterSummonData(BEXScriptCharacterData summoner, ZOR_Data_SkillSummon summon, EffectRow effect, int skillLevel, int slot)
        : base(summoner.mMaker, summoner.originSide)
    {
        heroType = BattleHeroType.Summoned;
        IsPuppet = true;
        resurrectionsNumber = Revivals;
        tableID = summon.ID;
        loc = slot;
        if (mMaker.Tables.Game.HeroBase.GetElement(summon.Heroid) is not { } hero)
            return;

        Classify(hero);
        var variables = new FormulaScope
        {
            SkillLevel = skillLevel, HeroLevel = summoner.level, ClassLevel = summoner.classLevel, StarLevel = summoner.starLevel,
        };
        level = LevelOf(summon.Level);
        classLevel = LevelOf(summon.InitClassLevel);
        starLevel = LevelOf(summon.InitStarLevel);
        mData = new HeroInfo { contentID = hero.ID, level = level, quality = classLevel, star = starLevel, loc = slot };

        var skills = summon.SkillList.Where(skill => skill.field2 >= 1).DistinctBy(skill => skill.field1).ToDictionary(skill => skill.field1, skill => skill.field2);
        AddAttributes(new(hero.ID, classLevel, level, starLevel) { Skills = skills, AvatarLevel = summoner.profileLevel, Summoned = true });
        foreach (var (id, learned) in skills)
            AddSkill(id, learned, 0, level);
        AddHeroSkills(hero, level);
        FinishSkills();

        // The share of HP goes by the unit's own level, not by that of the skill.
        Initialize(effect.SummonPercent.IsSet ? (int)(effect.SummonPercent.Value(new() { SkillLevel = level }) / 100 * GetAttr(HeroAttr.MaxHp)) : 0);

        int LevelOf(string formula) => Math.Max((int)new BattleFormula(formula).Value(variables), 1);
    }

    /// <summary>Ratios stay apart, since buffs change them during the battle. A missing row leaves the unit without attributes.</summary>
    void AddAttributes(HeroBuild build)
    {
        var calculator = new AAvatarParamManager(mMaker.Tables.Game);
        var attributes = calculator.CalculateParts(build).Total;
        foreach (var (attribute, value) in attributes)
            SetBaseAttribute(attribute, value);
        battlevalue = calculator.CalculateFightPoint(attributes);
    }
}
