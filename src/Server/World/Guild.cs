using Server.Storage;
using Shared.Net.Packets;

namespace Server.World;

/// <summary>What a member may do in a guild.</summary>
enum GuildPost { Ordinary = 0, Leader = 1, Officer = 2 }

/// <summary>A guild in memory. Who belongs to it is known from the links of its members.</summary>
sealed class Guild(string id)
{
    byte[] stored = [];

    public string Id => id;
    public StoredGuild State { get; init; } = new();

    /// <summary>What anybody may read of it.</summary>
    public GCGuildInfo Info => State.info!;

    public Records<StoredGuildDuel> Duels { get; } = new("guildDuel", duel => duel.number);

    /// <summary>How others see it, and on which day it was looked at; null when that may have changed.</summary>
    public (int Day, GCGuildInfo Info)? Summary { get; set; }

    public GuildPost PostOf(string member) => member == State.leader ? GuildPost.Leader : State.officers.Contains(member) ? GuildPost.Officer : GuildPost.Ordinary;

    public static Guild Load(Store store, string id, byte[] body)
    {
        var guild = new Guild(id) { stored = body, State = StoredGuild.Decode(body) };
        foreach (var record in store.LoadRecords(id).Where(record => record.Kind == guild.Duels.Kind))
            guild.Duels.Load(record);
        return guild;
    }

    /// <summary>Writes what has changed.</summary>
    /// <returns>Whether anything has.</returns>
    public bool Save(Store store)
    {
        var body = State.DoWrite();
        var duels = Duels.TakeUnsaved();
        var isChanged = !body.AsSpan().SequenceEqual(stored);
        if (isChanged)
            store.SaveGuild(id, Info.guildName, stored = body);
        foreach (var duel in duels)
            store.SaveRecord(id, duel);
        return isChanged;
    }
}
