using Shared.Net.Packets;

namespace Server.World;

/// <summary>What a member may do in a guild.</summary>
enum GuildPost { Ordinary = 0, Leader = 1, Officer = 2 }

/// <summary>A guild in memory. Who belongs to it is known from the links of its members.</summary>
sealed class Guild(string id, StoredGuild state)
{
    public string Id => id;
    public StoredGuild State => state;

    /// <summary>What anybody may read of it.</summary>
    public GCGuildInfo Info => state.info!;

    public Records<StoredGuildDuel> Duels { get; } = new("guildDuel", duel => duel.number);

    public GuildPost PostOf(string member) => member == state.leader ? GuildPost.Leader : state.officers.Contains(member) ? GuildPost.Officer : GuildPost.Ordinary;
}
