/*
 * Turns a HeroBuild into attribute numbers by running a chain of steps that write into two sets,
 * Base and Bonus. Growth formulas come first, then worn equipment, class upgrades, passive skills
 * and finally percentage boosts; the two sets are then summed into Total. A step that misses a
 * table row returns a text, which ends the chain and becomes the Fault. Calculate turns that fault
 * into an exception and folds the ratios in, while CalculateParts leaves both to its caller.
 * Parsed bonuses and reported equipment ids are kept in static dictionaries that all instances
 * share.
 */
using System.Collections.Concurrent;
using System.Globalization;
using Shared.Battle;
using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>
/// Works out what a hero, monster or summoned unit is made of, from the formulas and items of the tables. Keeps no state
/// between calls, so any thread may use it.
/// </summary>
public sealed class AAvatarParamManager(GameTables tables)
{
    /// <summary>
    /// Names under which the formulas read the levels of a build; they must stay spelled as the
    /// table texts spell them.
    /// </summary>
    const string HeroClassLevel = "hero_class_lv", HeroLevel = "hero_lv", HeroStarLevel = "Hero_star_lv";
    const string SkillLevel = "hero_skill_lv", ProfileLevel = "profile_lv";

    static readonly HeroAttr[] Growths = [HeroAttr.PowerGrowth, HeroAttr.AgileGrowth, HeroAttr.IntelligenceGrowth];

    /// <summary>
    /// A ratio missing from this list is never folded and stays in the result as an attribute of
    /// its own.
    /// </summary>
    static readonly (HeroAttr Ratio, HeroAttr Target)[] Ratios =
    [
        (HeroAttr.MaxHp_Ratio, HeroAttr.MaxHp),
        (HeroAttr.Def_Ratio, HeroAttr.PhyDef),
        (HeroAttr.MagicDef_Ratio, HeroAttr.MagicDef),
        (HeroAttr.Attack_Ratio, HeroAttr.PhyAtk),
        (HeroAttr.MagicAttack_Ratio, HeroAttr.MagicAttack),
        (HeroAttr.Dodge_Ratio, HeroAttr.Dodge),
    ];

    /// <summary>
    /// Keyed by the whole bonus text, so each distinct text needs parsing only until its result is
    /// stored; a text that fails to parse throws and is not stored.
    /// </summary>
    static readonly ConcurrentDictionary<string, (HeroAttr Attribute, FormulaStringFx Formula)> PassiveBonuses = new();
    static readonly ConcurrentDictionary<int, bool> Missed = new();

    /// <summary>The final attributes, ratios applied.</summary>
    /// <exception cref="InvalidDataException">The tables lack a row that the build needs.</exception>
    public OrderedDictionary<HeroAttr, float> Calculate(HeroBuild build)
    {
        var attributes = CalculateParts(build);
        if (attributes.Fault is { } fault)
            throw new InvalidDataException(fault);

        // Changes Total in place; Base and Bonus keep the values from before the ratios.
        FoldRatios(attributes.Total);
        return attributes.Total;
    }

    /// <summary>The attributes by origin, for those who show, compare or apply ratios themselves.</summary>
    public HeroAttributes CalculateParts(HeroBuild build)
    {
        var attributes = new HeroAttributes();
        // Growth has to run first because it assigns its values, whereas the later steps add to
        // what is there. The first fault skips the remaining steps and leaves Total unfilled.
        attributes.Fault = AddGrowth(build, attributes.Base)
            ?? AddEquipment(build, attributes.Bonus)
            ?? AddClassUpgrades(build, attributes.Base)
            ?? AddPassiveSkills(build, attributes.Base);
        if (attributes.Fault is not null)
            return attributes;

        // Runs after class upgrades and passive skills so that the percentages raise their share
        // too; worn equipment sits in Bonus and is not raised.
        AddStatBoosts(build, attributes.Base);
        foreach (var (attribute, value) in attributes.Base)
            attributes.Total[attribute] = value + attributes.Bonus.GetValueOrDefault(attribute);
        return attributes;
    }

    /// <summary>What somebody wears, with empty slots for pieces that an update has taken out of the tables. Each is reported once.</summary>
    public List<int> Known(IEnumerable<int> equipment) => [.. equipment.Select(piece =>
    {
        // An unknown piece becomes 0 instead of being dropped, so the others keep their slot
        // positions, which AddEquipment matches with Enhancement.
        if (piece < 1 || tables.ItemEquipment.Contains(piece))
            return piece;
        if (Missed.TryAdd(piece, true))
            AOutput.LogError($"Somebody wears equipment {piece}, which does not exist any more");
        return 0;
    })];

    /// <summary>Raises the combat values by their ratio attributes and removes these.</summary>
    public void FoldRatios(OrderedDictionary<HeroAttr, float> attributes)
    {
        foreach (var (ratio, target) in Ratios)
        {
            // The ratio is removed even if its target is absent. With a value of 200, a share of
            // 10 and a NumberScale of 100, the target becomes 220.
            if (!attributes.Remove(ratio, out var share) || !attributes.TryGetValue(target, out var value))
                continue;

            var type = tables.HeroAttrType.GetElement((int)ratio) ?? throw new InvalidDataException($"No attribute type {ratio}");
            attributes[target] = value + value * share / type.NumberScale;
        }
    }

    /// <summary>Rates attributes with one number.</summary>
    public int CalculateFightPoint(OrderedDictionary<HeroAttr, float> attributes)
    {
        var points = 0;
        // Rounds up twice, and values of 0 or less score nothing: 10.2 counts as 11, which at 0.5
        // per point gives 5.5 and so adds 6.
        foreach (var (attribute, value) in attributes)
            if ((int)MathF.Ceiling(value) is >= 1 and var count && tables.HeroAttrType.GetElement((int)attribute) is { } type)
                points += (int)MathF.Ceiling(type.BattleValuePerPoint * count);
        return points;
    }

    /// <summary>Formulas see the attributes of earlier rows; conversions then replace values in the same order.</summary>
    string? AddGrowth(HeroBuild build, OrderedDictionary<HeroAttr, float> values)
    {
        // A monster row replaces the hero lookup, but the star row below is required in either
        // case.
        var growth = (ZOR_Data_Base?)build.Monster ?? tables.HeroBase.GetElement(build.HeroId);
        if (growth is null)
            return $"No hero {build.HeroId}";
        if (tables.HeroStarUp.GetElement(build.Star) is not { } star)
            return $"No star level {build.Star}";

        var variables = new FormulaVariables
        {
            [HeroClassLevel] = build.ClassLevel,
            [HeroLevel] = build.Level,
            [HeroStarLevel] = build.Star,
        };

        // Writes to both places, so that later formulas can read the value by the attribute's enum
        // name.
        void Set(HeroAttr attribute, float value)
        {
            values[attribute] = value;
            variables[attribute.ToString()] = value;
        }

        foreach (var type in tables.HeroAttrType)
        {
            // The 0 gives every row of the table an entry, even without a formula; later steps
            // that only change existing attributes rely on it.
            Set((HeroAttr)type.Id, 0);
            if (growth.GetText(type.AttrName) is { Length: > 0 } formula)
                Set((HeroAttr)type.Id, FormulaStringFx.Get(formula).GetData(variables));
        }

        // Overwrites what the first pass gave for the growths, so only the conversions below see
        // these values; a paramMulti of 150 gives 1.5.
        foreach (var attribute in Growths)
            Set(attribute, star.paramMulti / 100f);

        foreach (var type in tables.HeroAttrType)
            if (type.AttrConversion is not ("" or "0"))
                Set((HeroAttr)type.Id, FormulaStringFx.Get(type.AttrConversion).GetData(variables));
        return null;
    }

    string? AddEquipment(HeroBuild build, OrderedDictionary<HeroAttr, float> bonus)
    {
        for (var slot = 0; slot < build.Equipment.Count; slot++)
        {
            if (build.Equipment[slot] < 1)
                continue;
            if (tables.ItemEquipment.GetElement(build.Equipment[slot]) is not { } item)
                return $"No equipment {build.Equipment[slot]}";

            // Enhancement may be shorter than Equipment; slots beyond its end count as 0 points.
            var points = slot < build.Enhancement.Count ? build.Enhancement[slot] : 0;
            var level = tables.EquipEnhance.GetElement(item._Quality)?.LevelOf(points) ?? 0;
            foreach (var pair in item.BaseAttrs)
            {
                Add(bonus, pair.field1, pair.field2);
                // Enhancement raises only attributes that the item has in BaseAttrs: a base of 30
                // with level 2 and an increment of 5 gives 40.
                if (level > 0)
                    Add(bonus, pair.field1, level * item.UpgradeAttrIncrementsPerLevel.FirstOrDefault(increment => increment.field1 == pair.field1).field2);
            }
        }

        return null;
    }

    /// <summary>A hero keeps what the items of its earlier class levels gave.</summary>
    string? AddClassUpgrades(HeroBuild build, OrderedDictionary<HeroAttr, float> values)
    {
        var items = new List<int>();
        // Hero 12 at class level 3 starts at row 1202 and walks down to 1201, 1200 and so on until
        // a row is missing. If the first row is missing, nothing is added and no fault arises.
        var id = build.HeroId * 100 + build.ClassLevel - 1;
        for (; tables.HeroUpgrade.GetElement(id) is { Equip: var equip }; id--)
            for (var slot = 0; slot < Int6.Length; slot++)
                items.Add(equip[slot]);

        foreach (var item in items)
        {
            if (tables.ItemEquipment.GetElement(item) is not { } equipment)
                return $"找不到 id {item}     {id}";
            foreach (var pair in equipment.BaseAttrs)
                Add(values, pair.field1, pair.field2);
        }

        return null;
    }

    string? AddPassiveSkills(HeroBuild build, OrderedDictionary<HeroAttr, float> values)
    {
        foreach (var (id, level) in build.Skills)
        {
            if (tables.SkillBase.GetElement(id) is not { } skill)
                return $"Cannot find skill data {id}";
            // Each learned skill that is not NORMAL adds its level to Training, whether or not it
            // has passive bonuses.
            if (level > 0 && skill.Type != (int)SKILL_TYPE.NORMAL && values.TryGetValue(HeroAttr.Training, out var training))
                values[HeroAttr.Training] = training + level;
            if (level == 0 || skill.PassiveAttrs.IsEmpty)
                continue;

            // Passive formulas see only these levels, not the attributes worked out so far; a
            // summoned unit's formulas get no hero level.
            var variables = new FormulaVariables { [SkillLevel] = level, [ProfileLevel] = build.AvatarLevel };
            if (!build.Summoned)
                variables[HeroLevel] = build.Level;

            foreach (var text in skill.PassiveAttrs)
            {
                var (attribute, formula) = PassiveBonuses.GetOrAdd(text, ParsePassiveBonus);
                var bonus = formula.GetData(variables);
                // The roundings differ only below 0: -2.5 becomes -2 for a summoned unit and -3
                // otherwise.
                Add(values, (int)attribute, build.Summoned ? MathF.Truncate(bonus) : MathF.Floor(bonus));
            }
        }

        return null;
    }

    void AddStatBoosts(HeroBuild build, OrderedDictionary<HeroAttr, float> values)
    {
        foreach (var row in tables.StatBoost)
        {
            // Every row up to the build's level applies, not just the highest, and the percentages
            // compound: two rows of 10 turn 1000 into 1210. Rows of another type get the lowest
            // possible level, which keeps them out.
            var level = row.Type switch { 1 => build.StatBoost1, 2 => build.StatBoost2, 3 => build.StatBoost3, _ => int.MinValue };
            if (row.Level > level)
                continue;

            Boost(HeroAttr.MaxHp, row.MaxHp);
            Boost(HeroAttr.PhyAtk, row.PhyAtk);
            Boost(HeroAttr.PhyDef, row.PhyDef);
            Boost(HeroAttr.MagicAttack, row.MagicAttack);
            Boost(HeroAttr.MagicDef, row.MagicDef);
        }

        void Boost(HeroAttr attribute, float percent)
        {
            // A percent of float.MaxValue means no boost and must be skipped before it reaches the
            // multiplication.
            if (percent != float.MaxValue && values.TryGetValue(attribute, out var value))
                values[attribute] = value + value * percent * 0.01f;
        }
    }

    /// <summary>
    /// An attribute without an entry starts from 0, so steps may add in any order once growth has
    /// run.
    /// </summary>
    static void Add(OrderedDictionary<HeroAttr, float> values, int attribute, float amount) =>
        values[(HeroAttr)attribute] = values.GetValueOrDefault((HeroAttr)attribute) + amount;

    /// <summary>
    /// Text after a second colon is ignored: "12:X:Y" gives attribute 12 and formula X. Malformed
    /// text throws instead of returning a fault, so CalculateParts can throw as well.
    /// </summary>
    static (HeroAttr, FormulaStringFx) ParsePassiveBonus(string text) =>
        text.Split(':') is [var id, var formula, ..] && int.TryParse(id, CultureInfo.InvariantCulture, out var attribute)
            ? ((HeroAttr)attribute, FormulaStringFx.Get(formula))
            : throw new InvalidDataException($"A passive bonus is an attribute id, a colon and a formula, not {text}");
}
