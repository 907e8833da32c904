using Client.Battle.Flow;

namespace Client.Modules;

public sealed class ForMationData
{
    /// <summary>Where the battle leads back to; null for the map.</summary>
    public BattleGetItemInfo? battleReturnInfo { get; set; }
}
