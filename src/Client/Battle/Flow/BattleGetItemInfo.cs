namespace Client.Battle.Flow;

public enum ReturntTargetType { HeroInfo = 1, BackPack = 2 }

/// <summary>Where a player was looking for an item before leaving for a stage that drops it.</summary>
public sealed record BattleGetItemInfo
{
    public ReturntTargetType returnPath { get; init; } = ReturntTargetType.HeroInfo;
    public int getItemId { get; init; } = -1;

    // The hero who is to wear it, and the items that it will be made into.
    public int heroid { get; init; } = -1;
    public int slot { get; init; } = -1;
    public IReadOnlyList<int> syntheticPath { get; init; } = [];
}
