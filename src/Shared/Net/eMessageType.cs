namespace Shared.Net;

/// <summary>What a frame carries; one byte on the wire.</summary>
public enum eMessageType
{
    PacketID_RpcRequest = 1,
    PacketID_RpcResult = 2,
    PacketID_PushedMessage = 3,
    PacketID_ServerNotify = 4,
    PacketID_ServerNotifyResult = 5,
    PacketID_ServerPushedMessage = 6,
    MaxPacketID = 255,
}
