using System.Buffers;
using Server.World;
using Shared.Net;
using Shared.Net.Packets;

namespace Server.Net;

/// <summary>
/// A client over the network. What goes out waits a moment: an answer that overtook the client's own frame
/// would find nobody listening yet.
/// </summary>
public sealed class NetSession(ClientConnection connection, PostOffice post) : Session
{
    // What others cause waits longer: the talk of a crowd then leaves in few writes.
    const int NewsDelay = 5;

    // So much in front of a write that does not leave: the client has stopped to read. Before there is a player, answers are few and short.
    const int MostWaiting = 1000;
    const long MostBytesWaiting = 16 << 20, MostBytesWaitingAtTheDoor = 64 << 10;

    // A slow link takes about a second for so much.
    const int MostNewsWaiting = 64 << 10;

    // In bytes already: what long answers cost counts towards the turn of whoever asks for them.
    readonly Queue<(long Due, byte[] Frame)> outgoing = new();
    readonly CResponser responder = new(connection.ConnectionDesc, connection);
    readonly ArrayBufferWriter<byte> news = new();
    long newsDue;
    long? closing;

    public override string Name => connection.ConnectionDesc;
    public override string Address => connection.Address.ToString();

    public override bool HasRoom => connection.SendingBytes + news.WrittenCount < MostNewsWaiting;

    /// <summary>Milliseconds between a request and its answer, at the least.</summary>
    public static int Delay { get; set; } = 40;

    /// <summary>Whether nothing more is answered. A refusal now would take the place of the answer over the next link.</summary>
    public bool IsClosing => closing is not null;

    /// <summary>The link ends a little later: what was sent last, such as why it ends, has yet to leave.</summary>
    public override void Close()
    {
        if (closing is not null)
            return;
        Flush(long.MaxValue);
        closing = post.Call(this, 200);
    }

    public override void Abort(PacketBase? reason)
    {
        outgoing.Clear();
        news.ResetWrittenCount();
        base.Abort(reason);
    }

    /// <summary>Sends what is due.</summary>
    public void Flush(long now)
    {
        if (closing <= now || connection.SendingPktNum > MostWaiting || connection.SendingBytes > (Player is null ? MostBytesWaitingAtTheDoor : MostBytesWaiting))
        {
            connection.CloseConnection();
            return;
        }

        while (outgoing.TryPeek(out var next) && next.Due <= now)
        {
            outgoing.Dequeue();
            connection.SendByteData(next.Frame);
        }

        if (newsDue > now || news.WrittenCount == 0)
            return;
        connection.SendByteData(news.WrittenSpan);
        news.ResetWrittenCount();
    }

    public override void Stream(PacketBase packet) => outgoing.Enqueue((post.Call(this, 0), post.CreateFrame(packet)));

    protected override void Send(PacketBase packet, bool isAnswer)
    {
        // What others have caused before may hold older values of the same things, so it must not arrive afterwards.
        if (news.WrittenCount > 0)
        {
            outgoing.Enqueue((post.Call(this, Delay), news.WrittenSpan.ToArray()));
            news.ResetWrittenCount();
        }

        outgoing.Enqueue((post.Call(this, Delay), isAnswer ? responder.CreateFrame(packet) : post.CreateFrame(packet)));
    }

    protected override void Hear(PacketBase packet)
    {
        if (news.WrittenCount == 0)
            newsDue = post.Call(this, Delay * NewsDelay);
        news.Write(post.CreateFrame(packet));
    }
}
