/*
 * Builds a packet from its PacketInfo and fills the properties marked with ProtoMemberAttribute by
 * reflection. Fill picks which properties to set, Value makes one value for a type and calls Fill
 * again for nested records, one level deeper. All draws come from the one seeded Random, so the
 * same seed and the same order of draws give the same packet.
 */
using System.Collections;
using System.Reflection;
using Shared.Net.Packets;

namespace Shared.Tests.Net;

/// <summary>Fills packets of any class with seeded random values, most of them awkward.</summary>
sealed class RandomPackets(int seed)
{
    static readonly string[] Texts =
        ["", "a", "Müller", "英雄收集", "😀 smile", new string('x', 127), new string('é', 64), new string('字', 6000), "\0,:"];

    readonly Random _random = new(seed);

    public PacketBase Create(PacketInfo info) => Fill(info.Create(), 0);

    PacketBase Fill(PacketBase packet, int depth)
    {
        // A property is skipped in (depth + 1) of (depth + 4) cases: 1 in 4 at the top, 2 in 5 one
        // level down.
        foreach (var property in packet.GetType().GetProperties().Where(p => p.IsDefined(typeof(ProtoMemberAttribute))))
        {
            // Deep records stay thin, or a guild with all its battles would fill the memory.
            if (_random.Next(depth + 4) > 2)
                continue;
            var type = property.PropertyType;
            if (!type.IsGenericType)
            {
                property.SetValue(packet, Value(type, depth));
                continue;
            }

            // Lists are filled in place with 0 to 3 items, so the packet must have created them
            // itself.
            var list = (IList)property.GetValue(packet)!;
            for (var count = _random.Next(4); count > 0; count--)
                list.Add(Value(type.GenericTypeArguments[0], depth));
        }

        return packet;
    }

    object Value(Type type, int depth) => type switch
    {
        _ when type == typeof(int) => Pick(0, 1, -1, -2, int.MinValue, int.MaxValue, _random.Next()),
        _ when type == typeof(long) => Pick(0, -1, long.MaxValue, long.MinValue, _random.NextInt64()),
        _ when type == typeof(float) => Pick(1.5f, float.NaN, -0.1f, float.MaxValue, _random.NextSingle()),
        _ when type == typeof(bool) => _random.Next(2) == 1,
        _ when type == typeof(string) => Pick(Texts),
        _ when type.IsEnum => Enum.ToObject(type, _random.Next(-1, 12)),
        _ => Fill((PacketBase)Activator.CreateInstance(type)!, depth + 1),
    };

    T Pick<T>(params T[] values) => values[_random.Next(values.Length)];
}
