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

    /// <summary>The last ones. Only the store knows what they were fought with, as that of all guilds would fill the memory.</summary>
    public Records<StoredGuildDuel> Duels { get; } = new(DuelKind, duel => duel.number);

    public const string DuelKind = "guildDuel";

    /// <summary>How others see it, and on which day it was looked at; null when that may have changed.</summary>
    public (int Day, GCGuildInfo Info)? Summary { get; set; }

    public GuildPost PostOf(string member) => member == State.leader ? GuildPost.Leader : State.officers.Contains(member) ? GuildPost.Officer : GuildPost.Ordinary;

    public static Guild Load(Store store, string id, byte[] body)
    {
        var guild = new Guild(id) { stored = body, State = StoredGuild.Decode(body) };
        foreach (var record in store.LoadRecords(id).Where(static record => record.Kind == DuelKind))
            guild.Duels.Load(record);
        guild.ForgetBouts();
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
        if (duels.Count > 0)
            ForgetBouts();
        return isChanged;
    }

    void ForgetBouts() => Duels.Shorten(static duel => new() { number = duel.number, entry = duel.entry });
}
