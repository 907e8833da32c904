using Engine.Scene;
using Shared.Battle;
using Shared.Net.Packets;

namespace Client.Battle.View;

/// <summary>A fighter on the field: figure, health bar, numbers, and whatever he does at the moment.</summary>
public sealed class BattleExCharacter : Component
{
    public int charId { get; init; }

    /// <summary>Whom the fight seated here.</summary>
    public HeroInfo Hero { get; init; } = new();

    public BATTLE_SIDE Side { get; init; }

    /// <summary>Health, skills and buffs as they are to be shown.</summary>
    public BattleDataCharacter mCharaData { get; init; } = new();

    public bool IsDead { get; internal set; }
}
