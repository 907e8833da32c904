using Shared.Net.Packets;

namespace Client.Modules;

/// <summary>What the client knows of stages and rankings.</summary>
public sealed class PveStageData
{
    /// <summary>The first of the ranking of all players; the city's arena honours them.</summary>
    public RankInfo? pktArenaInfo { get; set; }
}
