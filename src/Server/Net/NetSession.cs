using Server.World;
using Shared.Net;
using Shared.Net.Packets;

namespace Server.Net;

/// <summary>
/// A client over the network. What goes out waits a moment: an answer that overtook the client's own frame
/// would find nobody listening yet.
/// </summary>
public sealed class NetSession(ClientConnection connection, Crier crier, TimeProvider time) : Session
{
    // What others cause may wait longer: the talk of a crowd then leaves in few writes.
    const int NewsDelay = 5;

    // So many writes in front of one that does not leave: the client has stopped to read.
    const int MostWaiting = 1000;

    readonly Queue<(long Due, PacketBase Packet, bool IsAnswer)> outgoing = new();
    readonly Queue<byte[]> news = new();
    long newsDue;
    long? closing;

    public override string Name => connection.ConnectionDesc;

    /// <summary>Milliseconds between a request and its answer, at the least.</summary>
    public static int Delay { get; set; } = 40;

    /// <summary>The link ends a little later: what was sent last, such as why it ends, has yet to leave.</summary>
    public override void Close()
    {
        Flush(all: true);
        closing ??= After(200);
    }

    public void Flush(bool all = false)
    {
        var now = time.GetTimestamp();
        if (closing <= now || connection.SendingPktNum > MostWaiting)
            connection.CloseConnection();
        while (outgoing.TryPeek(out var next) && (all || next.Due <= now))
        {
            outgoing.Dequeue();
            if (next.IsAnswer)
                new CResponser(connection.ConnectionDesc, connection).Response(next.Packet);
            else
                ServerUtil.PushMsgToClient(connection, next.Packet);
        }

        if (news.Count > 0 && (all || newsDue <= now))
            while (news.TryDequeue(out var frame))
                connection.SendByteData(frame);
    }

    protected override void Send(PacketBase packet, bool isAnswer) => outgoing.Enqueue((After(Delay), packet, isAnswer));

    protected override void Hear(PacketBase packet)
    {
        if (news.Count == 0)
            newsDue = After(Delay * NewsDelay);
        news.Enqueue(crier.CreateFrame(packet));
    }

    long After(int milliseconds) => time.GetTimestamp() + milliseconds * time.TimestampFrequency / 1000;
}

/// <summary>Encodes news once, however many hear them.</summary>
public sealed class Crier
{
    (PacketBase? Packet, byte[] Frame) last = (null, []);

    public byte[] CreateFrame(PacketBase packet)
    {
        if (last.Packet != packet)
            last = (packet, ServerUtil.CreateFrame(packet));
        return last.Frame;
    }
}
