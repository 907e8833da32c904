using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules;

/// <summary>What the client knows of stages and rankings.</summary>
public sealed class PveStageData
{
    /// <summary>The first of the ranking of all players; the city's arena honours them.</summary>
    public RankInfo? pktArenaInfo { get; set; }

    /// <summary>Where the guild stands on its own map.</summary>
    public GCGuildLevelInfo? guildLevelInfo { get; set; }

    /// <summary>The guild that was challenged last, and the old duel that is seen again.</summary>
    public GCGuildInfo? LastguildBattleInfo { get; set; }
    public GCGuildChallengeHistory? lastGuildChallengeHistory { get; set; }

    /// <summary>The map that was shown last, and the rounds that were.</summary>
    public StageMapType lastStageMapType { get; set; }
    public StageType lastStageType { get; set; } = StageType.Explore;
    public StageType lastReplicaStageType { get; set; } = StageType.Explore;

    /// <summary>The player's bonus stands beside what was swept last. Elsewhere the experience is told with it.</summary>
    public bool SweepHasBonus { get; set; }

    /// <summary>The stars by stage that the player has seen on the map, so that it celebrates each only once. Null before it was shown.</summary>
    public Dictionary<int, int>? SeenStars { get; set; }

    /// <summary>What was told in battles, and by which window, as each counts its own. Whoever tries one again does not hear it again.</summary>
    public HashSet<(UITYPE Window, int Story)> HeardStories { get; } = [];

    /// <summary>Chapters whose mist the player has seen draw away.</summary>
    public HashSet<int> SeenChapters { get; } = [];
}
