using System.Collections.Frozen;
using System.Globalization;
using System.Runtime.CompilerServices;
using Shared.Battle.Buffs;
using Shared.Battle.Characters;
using Shared.Battle.Skills;
using Shared.Tables;
using Shared.Util;

namespace Shared.Battle;

/// <summary>
/// The tables as a battle needs them: formulas parsed, references followed, limits folded into bit sets. Made once for each
/// set of tables and shared by all battles on all threads.
/// </summary>
public sealed class BattleTables
{
    static readonly ConditionalWeakTable<GameTables, BattleTables> Cache = [];

    readonly FrozenDictionary<int, SkillRow> skills;
    readonly FrozenDictionary<int, EffectRow> effects;
    readonly FrozenDictionary<int, BuffRow> buffs;
    readonly float[] numberScales = [.. Enumerable.Repeat(float.PositiveInfinity, HeroAttrs.Count)];

    BattleTables(GameTables tables)
    {
        Game = tables;
        buffs = tables.SkillBuff.ToFrozenDictionary(row => row.ID, row => new BuffRow(row));
        effects = tables.SkillEffect.ToFrozenDictionary(row => row.ID, row => new EffectRow(row, FindBuff));
        skills = tables.SkillBase.ToFrozenDictionary(row => row.ID, row => new SkillRow(row, FindEffect));
        foreach (var row in tables.HeroAttrType)
            if (HeroAttrs.IndexOf((Model.HeroAttr)row.ID) is >= 0 and var index)
                numberScales[index] = Math.Max(row.NumberScale, 1);
    }

    public GameTables Game { get; }

    public static BattleTables Of(GameTables tables) => Cache.GetValue(tables, static key => new(key));

    public SkillRow? FindSkill(int id) => skills.GetValueOrDefault(id);

    public EffectRow? FindEffect(int id) => effects.GetValueOrDefault(id);

    public BuffRow? FindBuff(int id) => buffs.GetValueOrDefault(id);

    /// <summary>Table units per unit of an attribute; infinite for one without a row, which thus reads 0.</summary>
    internal float NumberScale(int attributeIndex) => numberScales[attributeIndex];

    internal int Int(int setting) => int.Parse(Text(setting), NumberStyles.Integer, CultureInfo.InvariantCulture);

    public float Float(int setting) => float.Parse(Text(setting), NumberStyles.Float, CultureInfo.InvariantCulture);

    internal Int2 Pair(int setting) =>
        Int2.TryParse(Text(setting), out var pair) ? pair : throw new InvalidDataException($"BattleConfig {setting} is no pair: {Text(setting)}");

    internal int[] List(int setting) =>
        [.. Text(setting).Split(',', StringSplitOptions.RemoveEmptyEntries).Select(part => int.Parse(part, NumberStyles.Integer, CultureInfo.InvariantCulture))];

    string Text(int setting) =>
        Game.BattleConfig.GetElement(setting)?.Value ?? throw new InvalidDataException($"BattleConfig has no row {setting}");
}
