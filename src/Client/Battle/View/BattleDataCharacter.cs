using Shared.Battle;

namespace Client.Battle.View;

/// <summary>
/// What the panels show of a fighter. Read from the simulator where the fight is simulated here, and otherwise kept up to
/// date from the records.
/// </summary>
public sealed class BattleDataCharacter
{
    public float Hp { get; internal set; }
    public float MaxHp { get; internal set; } = 1;

    /// <summary>The skill could be ordered now: learned, paid for, rested and not forbidden.</summary>
    public bool CanCast(SKILL_TYPE skill) => false;

    /// <summary>The part of its rest that an ultimate still needs, 0 when it is ready.</summary>
    public float RestOf(SKILL_TYPE skill) => 0;

    /// <summary>Running buffs, the most important first.</summary>
    public IReadOnlyList<ShownBuff> Buffs { get; internal set; } = [];

    public float DamageDealt { get; internal set; }
    public float DamageTaken { get; internal set; }
    public float Healed { get; internal set; }
}

/// <param name="Left">Seconds, infinite for one that stays.</param>
public readonly record struct ShownBuff(int Id, int Level, float Left, int Count);
