using System.Collections.Frozen;

namespace Shared.Net.Packets;

/// <summary>Who sends a packet class on its own; a record only travels inside others.</summary>
[Flags]
public enum PacketRoles { Record = 0, Request = 1, Answer = 2, Push = 4, Server = 8 }

public sealed record PacketInfo(Type Type, int Id, PacketRoles Roles, Type? Answer, Func<PacketBase> Create);

/// <summary>All packet classes. Only those that travel on their own are found by id: a record may share one.</summary>
public static class PacketCatalog
{
    static readonly FrozenDictionary<int, PacketInfo> ById =
        PacketClasses.All.Where(packet => packet.Roles != PacketRoles.Record).ToFrozenDictionary(packet => packet.Id);

    public static IReadOnlyList<PacketInfo> All => PacketClasses.All;

    public static PacketInfo? Find(int id) => ById.GetValueOrDefault(id);
}
