using Server.World;
using Shared.Net;
using Shared.Net.Packets;

namespace Server.Net;

/// <summary>
/// A client over the network. What goes out waits a moment: an answer that overtook the client's own frame
/// would find nobody listening yet.
/// </summary>
public sealed class NetSession(ClientConnection connection, TimeProvider time) : Session
{
    readonly Queue<(long Due, PacketBase Packet, bool IsAnswer)> outgoing = new();

    long? closing;

    public override string Name => connection.ConnectionDesc;

    public bool IsOpen => connection.IsConnected;

    /// <summary>Milliseconds between a request and its answer, at the least.</summary>
    public static int Delay { get; set; } = 40;

    /// <summary>The link ends a little later: what was sent last, such as why it ends, has yet to leave.</summary>
    public override void Close()
    {
        Flush(all: true);
        closing ??= time.GetTimestamp() + time.TimestampFrequency / 5;
    }

    public void Flush(bool all = false)
    {
        if (closing <= time.GetTimestamp())
            connection.CloseConnection();
        while (outgoing.TryPeek(out var next) && (all || next.Due <= time.GetTimestamp()))
        {
            outgoing.Dequeue();
            if (next.IsAnswer)
                new CResponser(connection.ConnectionDesc, connection).Response(next.Packet);
            else
                ServerUtil.PushMsgToClient(connection, next.Packet);
        }
    }

    protected override void Send(PacketBase packet, bool isAnswer) =>
        outgoing.Enqueue((time.GetTimestamp() + Delay * time.TimestampFrequency / 1000, packet, isAnswer));
}
