using System.Globalization;
using Shared.Battle;
using Shared.Battle.Buffs;
using Shared.Battle.Field;
using Shared.Battle.Skills;
using Shared.Tables;
using Shared.Util;

namespace Tools.Tables;

/// <summary>What a battle takes for granted. It would not complain: heroes would stand about, effects would come to nothing.</summary>
sealed class BattleChecks(GameTables tables, Action<ZOR_Data_Base, string> fault)
{
    /// <summary>Skill ids travel as floats in the list of opening skills.</summary>
    const int LargestOpeningSkill = 1 << 24;

    /// <summary>An effect acts up to three steps after its time; one that still hangs on its cast by then is lost.</summary>
    const float Tolerance = 0.3f;

    /// <summary>Kinds of conditions that ask for time.</summary>
    const int FixedTime = 1, FixedTimeAndDeaths = 4;

    readonly BattleTables battle = BattleTables.Of(tables);
    readonly HashSet<int> drawn = [.. tables.PVEMonster.Where(static monster => monster.EnableRandom == 1).Select(static monster => monster.HeroLevel)];

    public void Run()
    {
        Settings();
        foreach (var hero in tables.HeroBase)
            Hero(hero);
        foreach (var monster in tables.PVEMonster.Where(monster => !IsPositive(monster.CombatSpeed)))
            fault(monster, "Without a CombatSpeed above 0 its skills never cool down");
        foreach (var skill in tables.SkillBase)
            Skill(skill, battle.FindSkill(skill.ID)!);
        foreach (var effect in tables.SkillEffect)
            if (battle.FindEffect(effect.ID) is { HasProjectiles: true, Type: not SKILLEFFECT_TYPE.FLIGHTSKILL })
                fault(effect, "What flies to its target has the effect type 2, or its hit shows twice");
        foreach (var stage in tables.PVEStage)
            StarTimes(stage, stage.CompletionConditions, stage.ConditionsParameter);
        foreach (var floor in tables.Tower)
        {
            if (floor.ConditionsParameter.Split(',', StringSplitOptions.RemoveEmptyEntries).Length < 2)
                fault(floor, "ConditionsParameter: a floor without at least two conditions has no time limit");
            StarTimes(floor, floor.CompletionConditions, floor.ConditionsParameter);
            CanBeDrawn(floor, floor.Level);
        }

        foreach (var voyage in tables.EndlessDoungon)
            for (var level = voyage.StartingLvl; level < voyage.MaxStageCap; level++)
                CanBeDrawn(voyage, level);
        foreach (var buff in tables.SkillBuff)
            Buff(buff, battle.FindBuff(buff.ID)!);
        foreach (var summon in tables.SkillSummon.Where(summon => tables.HeroBase.Contains(summon.ID)))
            fault(summon, "A hero has this id, and skill queues could not tell them apart");
        foreach (var ultimate in tables.PlayerUltimateSkill)
            TeamSkill(ultimate);
        Combos();
    }

    void Settings()
    {
        // An empty table belongs to a game without battles, as in tests.
        if (tables.BattleConfig.Count == 0)
            return;

        // Fights, teams and expeditions ask for these. The brackets of expeditions may be left out.
        Numbers([1, 6, 7, 10, 29], NumberStyles.Float, "a number");
        Numbers([8, 9, 22, 23, 24, 25], NumberStyles.Integer, "a whole number");
        try
        {
            _ = new BEX_ScriptMaker(tables, 0);
            var field = BEXScript_TableConfig.Read(battle);
            var last = field.FormationCell(9, BATTLE_SIDE.B);
            if (last.field1 >= field.worldGridSize.field1 || field.FormationCell(0, BATTLE_SIDE.A).field2 >= field.worldGridSize.field2)
                fault(tables.BattleConfig.GetElement(11)!, $"The field {field.worldGridSize} has no room for a formation up to {last}");
        }
        catch (Exception error) when (error is InvalidDataException or FormatException)
        {
            fault(tables.BattleConfig.First(), error.Message);
        }

        void Numbers(int[] settings, NumberStyles style, string kind)
        {
            foreach (var setting in settings)
                if (!float.TryParse(tables.BattleConfig.GetElement(setting)?.Value, style, CultureInfo.InvariantCulture, out _))
                    fault(tables.BattleConfig.GetElement(setting) ?? tables.BattleConfig.First(), $"Row {setting} has to give {kind}");
        }
    }

    void Hero(ZOR_Data_HeroBase hero)
    {
        if (!IsPositive(hero.CombatSpeed))
            fault(hero, "Without a CombatSpeed above 0 its skills never cool down");
        if (!hero.AttackList.Any(id => battle.FindSkill(id) is { Type: SKILL_TYPE.NORMAL } attack && attack.CoolDown.Value(new() { SkillLevel = 1 }) <= 0))
            fault(hero, "AttackList needs a normal attack without cool-down, or triggered skills wait for ever");
        foreach (var opening in hero.FirstAttackOrder.Where(opening => opening.field1 >= LargestOpeningSkill))
            fault(hero, $"FirstAttackOrder: skill ids end below {LargestOpeningSkill}, not at {opening.field1}");
    }

    void Skill(ZOR_Data_SkillBase row, SkillRow skill)
    {
        if (skill.Trigger == SKILL_TRIGGER_TYPE.AT_START)
            fault(row, "Nothing fires trigger 6; opening skills stand in the hero's FirstAttackOrder");
        if (skill.Type == SKILL_TYPE.TRIGGER && skill.Trigger == SKILL_TRIGGER_TYPE.NONE)
            fault(row, "A triggered skill needs an ActionTriggerType");
        if (row.AddDelay != "" && !float.TryParse(row.AddDelay, NumberStyles.Float, CultureInfo.InvariantCulture, out _))
            fault(row, $"AddDelay is a plain number, not {row.AddDelay}");

        foreach (var (effect, delay) in skill.Effects.Concat(skill.FirstEffects))
        {
            var end = delay + (effect.HasProjectiles || effect.Type is SKILLEFFECT_TYPE.MOVESKILL or SKILLEFFECT_TYPE.SUMMONSKILL ? 0 : effect.LifeTime);
            if (skill.Type != SKILL_TYPE.PASSIVE && end + Tolerance > row.AnimationTime + 0.001f)
                fault(row, $"Effect {effect.Id} acts after {end} s, too late for an animation of {row.AnimationTime} s");
            if (new[] { effect.PhysicalDamage, effect.MagicDamage, effect.SacredDamage }.Any(IsHeal))
                fault(effect.Data, "A heal written as damage can miss; give it as a buff");
        }
    }

    void CanBeDrawn(ZOR_Data_Base row, int level)
    {
        if (!drawn.Contains(level))
            fault(row, $"No monster of level {level} may be drawn, so nobody waits there");
    }

    /// <summary>The first time that was not kept decides, so the longest one comes first.</summary>
    void StarTimes(ZOR_Data_Base stage, int kind, string parameter)
    {
        if (kind is not (FixedTime or FixedTimeAndDeaths))
            return;
        var steps = parameter.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(Int2.Parse).ToList();
        if (steps.Zip(steps.Skip(1)).Any(pair => pair.First.field1 >= pair.Second.field1 || pair.First.field2 <= pair.Second.field2))
            fault(stage, $"ConditionsParameter: stars rise and times fall, not {parameter}");
    }

    void Buff(ZOR_Data_SkillBuff row, BuffRow buff)
    {
        if (buff.Group <= 0 || !buff.LifeTime.IsSet)
            fault(row, "A buff without GroupID or lifeTime is never given");
        if (buff.Revives && !buff.RevivalPercent.IsSet)
            fault(row, "A buff that revives needs RezHp");
    }

    /// <summary>A team has neither attributes nor a place on the field.</summary>
    void TeamSkill(ZOR_Data_PlayerUltimateSkill row)
    {
        if (battle.FindSkill(row.skillid) is not { } skill)
            return;
        if (!skill.IsUltimate)
            fault(row, $"Skill {skill.Id} is no ultimate");
        if (skill.Effects.Any(step => step.Effect.DealsDamage || step.Effect.HasProjectiles || step.Effect.Type != SKILLEFFECT_TYPE.NORMALLYSKILL))
            fault(row, $"Skill {skill.Id} may give buffs and energy only, since a team has no attributes");
    }

    /// <summary>A combo of the skill order waits until the team can pay for all of it, and holds up everybody's ultimates.</summary>
    void Combos()
    {
        var dearest = tables.HeroBase.Where(static hero => hero.Enable == 1).SelectMany(static hero => hero.SkillList)
            .Max(id => battle.FindSkill(id) is { IsUltimate: true } skill ? skill.Cost : (float?)null) ?? 0;
        foreach (var level in tables.ExpData)
        {
            var price = Enumerable.Range(0, level.MaxComBo).Sum(place => dearest * (1 - BEX_ScriptMaker.GetComBoSkillMp(place)));
            if (price > level.MpMaxCount)
                fault(level, string.Create(CultureInfo.InvariantCulture, $"MpMaxCount: a combo of {level.MaxComBo} skills takes {price:0.##} points"));
        }
    }

    static bool IsPositive(string formula) => new BattleFormula(formula).Value(new() { HeroLevel = 1, ClassLevel = 1, StarLevel = 1 }) > 0;

    static bool IsHeal(BattleFormula damage) => damage.Sample() < 0;
}
