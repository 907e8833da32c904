using Shared.Net.Packets;
using Shared.Util;

namespace Shared.Net;

/// <summary>The content of a frame: its message type and payload while written, the payload alone when received.</summary>
public sealed class ByteStream : ByteBuffer
{
    const int REALLOCATE_BUFFER_INC_SIZE = 256;

    readonly bool m_bReadOnly;

    public ByteStream(int iLength, eMessageType PacketType) : base(new byte[iLength + 5], REALLOCATE_BUFFER_INC_SIZE) =>
        WriteByte((byte)PacketType);

    public ByteStream(byte[] received) : base(received, 0) => m_bReadOnly = true;

    public int Position => m_bReadOnly ? ReadPosition : WritePosition;

    /// <summary>The received bytes, or the capacity of a written stream.</summary>
    public int Length => Data.Length;

    public int BytesRead => ReadPosition;

    public bool CanReadBytes(int n) => Length - Position >= n;

    /// <summary>Appends a packet's id and its scrambled body.</summary>
    public void WritePacket(PacketBase packet)
    {
        // The packet may hand out bytes that it keeps, so only the copy is scrambled.
        var body = packet.DoWrite();
        WriteInt(packet.packetDefs);
        var copy = Reserve(body.Length);
        body.CopyTo(copy);
        PacketBase.reorderbytes(copy);
    }

    protected override Span<byte> Reserve(int count) => m_bReadOnly
        ? throw new InvalidOperationException("Read Only ByteStream had a write method called.")
        : base.Reserve(count);
}
