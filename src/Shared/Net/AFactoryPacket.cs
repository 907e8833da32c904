using System.Collections.Concurrent;
using Shared.Net.Packets;
using Shared.Util;

namespace Shared.Net;

/// <summary>
/// The handlers of answers and pushed messages by packet id. The first one for an id stays, so a handler must not depend
/// on the single request that it was made for.
/// </summary>
public sealed class AFactoryPacket(AOutput log)
{
    readonly ConcurrentDictionary<int, CallBase> dCallers = new();

    public void RegistPackets(CallBase caller) => dCallers.TryAdd(caller.GetSign(), caller);

    /// <summary>Decodes a scrambled body and hands it to its handler. A damaged one or a failing handler costs only that packet.</summary>
    public void Call(int packetType, Span<byte> bytes)
    {
        if (!dCallers.TryGetValue(packetType, out var caller))
        {
            log.log($"Not registed caller {packetType}");
            return;
        }

        try
        {
            PacketBase.reorderbytes(bytes);
            var reader = new PacketReader(bytes);
            caller.Call(ref reader);
            if (reader.UnknownTags > 0)
                log.log($"Packet {packetType} came with {reader.UnknownTags} unknown tags.", ELogLevel.Warning);
        }
        catch (Exception error)
        {
            log.log($"Stack trace:{error.StackTrace}", ELogLevel.Error);
            log.log($"Message:{error.Message}", ELogLevel.Error);
        }
    }
}

public abstract class CallBase
{
    /// <summary>The packet id that it handles.</summary>
    public abstract int GetSign();

    public abstract void Call(ref PacketReader reader);
}

/// <summary>Decodes packets of one class for a callback, which runs on the network's process worker.</summary>
/// <param name="packetId">For an answer that comes under another id than that of its class.</param>
public sealed class CallerClient<T>(Action<T> delc, int? packetId = null) : CallBase where T : PacketBase, new()
{
    static readonly int Sign = new T().packetDefs;

    public override int GetSign() => packetId ?? Sign;

    public override void Call(ref PacketReader reader)
    {
        var packet = new T();
        reader.ReadBody(packet);
        delc(packet);
    }
}
