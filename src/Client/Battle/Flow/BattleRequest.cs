using Shared.Net.Packets;

namespace Client.Battle.Flow;

/// <summary>
/// All that one battle is held with. Each kind has its record in the folder Modes, made by whoever begins the battle and never
/// changed: what is asked for or answered later cannot reach a battle that goes on.
/// </summary>
public abstract record BattleRequest
{
    /// <summary>How the battle goes; null when it cannot be held.</summary>
    public abstract BattlePlan? Plan();
}

/// <summary>A team as the player has put it together.</summary>
/// <param name="Heroes">By their places; 0 for an empty one.</param>
public sealed record ChosenTeam(IReadOnlyList<int> Heroes, List<HeroSkillQueue> Skills, bool UsesQueue, int TeamSkill);
