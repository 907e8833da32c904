using System.Globalization;
using Shared.Battle;
using Shared.Battle.Buffs;
using Shared.Battle.Skills;
using Shared.Tables;
using Shared.Util;

namespace Tools.Tables;

/// <summary>What players must see and hear to follow a fight. The rules would work without it, and nobody would know why he lost.</summary>
sealed class SpectacleChecks(GameTables tables, Action<ZOR_Data_Base, string> fault)
{
    /// <summary>The clips that every figure has for its skills.</summary>
    static readonly string[] Clips = ["attack1", "attack2", "attack3", "attack4", "attack5"];

    readonly BattleTables battle = BattleTables.Of(tables);

    public void Run()
    {
        var casts = tables.HeroBase.SelectMany(static hero => hero.AttackList.Concat(hero.SkillList)).ToHashSet();
        foreach (var row in tables.SkillBase)
        {
            Skill(row, battle.FindSkill(row.ID)!, casts.Contains(row.ID));
            Numbers(row);
        }

        foreach (var effect in tables.SkillEffect)
            if (effect.ToEffectResource == "" && battle.FindEffect(effect.ID) is { } row && (row.DealsDamage || !row.RandomBuffs.IsEmpty || !row.FixedBuffs.IsEmpty))
                fault(effect, "Whoever it reaches shows nothing; name a ToEffectResource");

        var explained = tables.BuffDescribe.Select(static row => row.Icon).ToHashSet();
        foreach (var row in tables.SkillBuff)
        {
            if (row.EffectResource == "" && Sign(battle.FindBuff(row.ID)!) is { } state)
                fault(row, $"Nobody sees that its holder {state}; name an EffectResource");
            if (row.DescriptionKey != "" && row.Icon.Any(icon => !explained.Contains(icon)))
                fault(row, $"BuffDescribe does not explain the sign {string.Join(", ", row.Icon)}");
        }
    }

    void Skill(ZOR_Data_SkillBase row, SkillRow skill, bool isCastByHero)
    {
        var effects = skill.Effects.Concat(skill.FirstEffects).Select(static step => step.Effect.Data).ToList();
        if (effects.Count == 0)
            return;
        if (isCastByHero && !Clips.Contains(row.ActionAnimation))
            fault(row, $"ActionAnimation is one of {string.Join(", ", Clips)}, not \"{row.ActionAnimation}\"");
        if (skill.IsUltimate && row.SkillSound == "" && effects.TrueForAll(static effect => effect.FromSoundResource.IsEmpty && effect.ToSoundResource.IsEmpty))
            fault(row, "An ultimate without a sound");
    }

    /// <summary>Descriptions repeat the numbers of effects, buffs and bonuses, and have to change with them.</summary>
    void Numbers(ZOR_Data_SkillBase row)
    {
        int[] levels = [1, 40];
        foreach (var shown in row.DescripeFormula)
            if (!levels.All(level => Counts(row, level).Any(number => MathF.Abs(number - Value(shown, level)) < 0.01f)))
                fault(row, $"DescripeFormula: nothing that the skill does counts {shown}");
    }

    /// <summary>What a skill counts, as players read it: shares in percent, and what comes bit by bit also as a whole.</summary>
    IEnumerable<float> Counts(ZOR_Data_SkillBase row, int level)
    {
        var skill = battle.FindSkill(row.ID)!;
        foreach (var (effect, _) in skill.Effects.Concat(skill.FirstEffects))
            foreach (var damage in new[] { effect.Data.Damage1, effect.Data.Damage2, effect.Data.Damage3 })
                yield return 100 * Value(damage, level);

        foreach (var buff in skill.Buffs.Select(static buff => buff.Data))
        {
            var tick = 100 * MathF.Abs(Value(buff.HpPerSecond, level));
            yield return tick;
            yield return tick * Value(buff.lifeTime, level) / (buff.MpPerSecond == "" ? 1 : Value(buff.MpPerSecond, level));
            yield return 100 * Value(buff.Shield, level);
            yield return Value(buff.RezHp, level);
        }

        foreach (var bonus in row.PassiveAttrs.Concat(skill.Buffs.SelectMany(static buff => buff.Data.ParamChange)))
        {
            var (attribute, change) = (bonus[..bonus.IndexOf(':')], bonus[(bonus.IndexOf(':') + 1)..]);
            var scale = tables.HeroAttrType.GetElement(int.Parse(attribute, CultureInfo.InvariantCulture))?.NumberScale ?? 1;
            yield return MathF.Abs(Value(change, level)) * (scale > 1 ? 100f / scale : 1);
        }
    }

    /// <summary>For somebody with one point of everything.</summary>
    static float Value(string formula, int level) => FormulaStringFx.Get(formula).GetData(new FormulaVariables
    {
        ["hero_skill_lv"] = level, ["MaxHp"] = 1, ["PhyAtk"] = 1, ["MagicAttack"] = 1, ["SacredAttack"] = 1,
    });

    /// <summary>What a buff does to its holder that must stand over him for all to see.</summary>
    static string? Sign(BuffRow buff) =>
        buff.Stuns ? "cannot move"
        : buff.Limits != 0 ? "is held back or cannot be hurt"
        : (buff.States & 1 << (int)BATTLE_STATELIMIT.Charm) != 0 ? "fights for the other side"
        : (buff.States & 1 << (int)BATTLE_STATELIMIT.Focus) != 0 ? "draws all blows"
        : buff.Shield.IsSet ? "has a shield"
        : null;
}
