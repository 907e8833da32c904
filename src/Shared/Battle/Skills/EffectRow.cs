/*
 * Turns one row of the skill effect table into typed values, once, in the constructor, so that
 * effects in a battle need not deal with absent numbers, raw formulas or buff ids. The two Present
 * overloads settle what an absent or negative number becomes, and buff ids are resolved through
 * the function passed in. Values that need no such care are read from Data on access. Nothing here
 * changes after construction, so whatever belongs to a single cast, such as a running countdown,
 * has to live in the effect that uses the row.
 */
using System.Collections.Immutable;
using Shared.Battle.Buffs;
using Shared.Tables;
using Shared.Util;

namespace Shared.Battle.Skills;

/// <summary>A skill effect of the tables, ready for use.</summary>
public sealed class EffectRow
{
    /// <summary>
    /// In seconds. It caps only flights worked out from a speed: 12 cells at 3 cells per second
    /// would take 4 seconds and are cut to 3. A flight that falls back to LifeTime is not capped.
    /// </summary>
    const float LongestFlight = 3;

    public EffectRow(ZOR_Data_SkillEffect data, Func<int, BuffRow?> findBuff)
    {
        Data = data;
        // The cast accepts any number. SkillRow.Steps later drops effects whose type is not
        // defined.
        Type = (SKILLEFFECT_TYPE)data.EffectType;
        Filter = (FilterTargetType)Present(data.FilterTargetType, 0);
        Sort = (SKILL_TARGET_SORT_TYPE)Present(data.SortRule, 0);
        HitReaction = Present(data.HitEffectType, 0);
        TargetCount = new(data.ScopeCount);
        FilterParameter = new(data.FilterTargetType42Param);
        SummonCount = new(data.SummonNum);
        SummonPercent = new(data.SummonPercnt);
        PhysicalDamage = new(data.Damage1);
        MagicDamage = new(data.Damage2);
        SacredDamage = new(data.Damage3);
        LifeTime = Present(data.FromEffectLifeTime);
        DestroyTime = Present(data.ToExistTime);
        LaunchDelay = Present(data.PassEffectResourceDelay);
        // Absent, zero and negative counts all become 1. CreateProjectiles divides by this number,
        // so it must not be 0.
        ProjectileCount = Math.Max(Present(data.PassEffectCount, 1), 1);
        ProjectileGap = Present(data.PassEffectSpace);
        ProjectileSpeed = data.PassSpeed.field1 > 0 ? data.PassSpeed.field1 : 0;
        MoveTime = Float2.Parse(data.EffectTypeParameter).field1;
        // Ids for which findBuff returns null drop out, so positions here need not match those in
        // the table.
        RandomBuffs = [.. data.ToBuffID.Select(findBuff).OfType<BuffRow>()];
        FixedBuffs = [.. data.FixedToBuffID.Select(findBuff).OfType<BuffRow>()];
    }

    public ZOR_Data_SkillEffect Data { get; }
    public int Id => Data.ID;
    public SKILLEFFECT_TYPE Type { get; }
    public SKILL_TARGET_TYPE Target => (SKILL_TARGET_TYPE)Data.TargetType;
    public SKILLSCOPE_TYPE Scope => (SKILLSCOPE_TYPE)Data.ScopeType;
    public FilterTargetType Filter { get; }
    public SKILL_TARGET_SORT_TYPE Sort { get; }

    /// <summary>A HitShowType, 0 for none.</summary>
    public int HitReaction { get; }

    public BattleFormula TargetCount { get; }
    public BattleFormula FilterParameter { get; }
    public BattleFormula SummonCount { get; }
    public BattleFormula SummonPercent { get; }
    public BattleFormula PhysicalDamage { get; }
    public BattleFormula MagicDamage { get; }
    public BattleFormula SacredDamage { get; }

    public bool DealsDamage => PhysicalDamage.IsSet || MagicDamage.IsSet || SacredDamage.IsSet;
    public bool HasProjectiles => Data.PassEffectResource.Length > 0;

    public float LifeTime { get; }
    public float DestroyTime { get; }
    public float LaunchDelay { get; }
    public int ProjectileCount { get; }
    public float ProjectileGap { get; }

    /// <summary>Cells per second; 0 leaves the flight at the effect's own life time.</summary>
    public float ProjectileSpeed { get; }

    public float MoveTime { get; }

    /// <summary>Seconds from one cell to another, the same for who simulates and who shows it. A slow projectile may not hold up the end of a battle.</summary>
    public float FlightTime(Int2 start, Int2 end) => ProjectileSpeed > 0 ? Math.Min(Int2.GetDistance(start, end) / ProjectileSpeed, LongestFlight) : LifeTime;

    /// <summary>Each target gets one of these.</summary>
    public ImmutableArray<BuffRow> RandomBuffs { get; }

    /// <summary>Each target gets all of these.</summary>
    public ImmutableArray<BuffRow> FixedBuffs { get; }

    /// <summary>
    /// Only int.MaxValue counts as absent; zero and negative values pass through unchanged.
    /// </summary>
    static int Present(int value, int otherwise) => value == int.MaxValue ? otherwise : value;

    static float Present(float value) => Math.Max(value, 0);
}
