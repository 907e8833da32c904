using Shared.Net.Packets;

namespace Server.Net;

/// <summary>Calls sessions when something of theirs is due, so that nobody has to ask thousands of them in every turn.</summary>
public sealed class PostOffice(TimeProvider time)
{
    readonly PriorityQueue<NetSession, long> calls = new();
    (PacketBase? Packet, byte[] Frame) last = (null, []);

    /// <returns>When it will be.</returns>
    public long Call(NetSession session, int milliseconds)
    {
        var due = time.GetTimestamp() + milliseconds * time.TimestampFrequency / 1000;
        calls.Enqueue(session, due);
        return due;
    }

    public bool HasDue => calls.TryPeek(out _, out var due) && due <= time.GetTimestamp();

    public void Deliver()
    {
        var now = time.GetTimestamp();
        while (calls.TryPeek(out var session, out var due) && due <= now)
        {
            calls.Dequeue();
            session.Flush(now);
        }
    }

    /// <summary>Encodes a pushed message once, however many hear it one after the other.</summary>
    public byte[] CreateFrame(PacketBase packet)
    {
        if (last.Packet != packet)
            last = (packet, ServerUtil.CreateFrame(packet));
        return last.Frame;
    }
}
