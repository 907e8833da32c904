namespace Shared.Net;

/// <summary>
/// A received message before its body is decoded. Results and the messages between servers name the player's connection
/// in front of the packet id.
/// </summary>
public sealed record Packet(eMessageType Type, string playerConnDes, int m_iPacket, byte[] m_bytes)
{
    /// <returns>None when the payload is too short for its type.</returns>
    public static Packet? Parse(eMessageType type, byte[] payload)
    {
        if (type is < eMessageType.PacketID_RpcRequest or > eMessageType.PacketID_ServerPushedMessage)
            return new Packet(type, "", 0, payload);

        var stream = new ByteStream(payload);
        var description = type is eMessageType.PacketID_RpcRequest or eMessageType.PacketID_PushedMessage ? "" : stream.ReadString();
        return stream.CanReadBytes(sizeof(int)) ? new Packet(type, description, stream.ReadInt(), stream.ReadBytesToEnd()) : null;
    }
}
