using Shared.Net;
using Shared.Net.Packets;

namespace Server.Net;

/// <summary>Knows where the answer to a request goes.</summary>
public interface IResponer
{
    ClientConnection Client { get; }

    void Response(PacketBase message);

    /// <summary>Names the player's connection, which may be one to another server.</summary>
    string playerConnDesc { get; }
}

public class CResponser(string sPlayerConnDesc, ClientConnection client) : IResponer
{
    public ClientConnection Client => client;

    public string playerConnDesc => sPlayerConnDesc;

    protected virtual eMessageType eMsgType => eMessageType.PacketID_RpcResult;

    public void Response(PacketBase message)
    {
        var stream = new ByteStream(1024, eMsgType);
        stream.WriteString(sPlayerConnDesc);
        stream.WritePacket(message);
        client.SendPacket(stream);
    }
}

/// <summary>Answers a server that asked for a player.</summary>
public sealed class CServerNotifyResponser(string playerConnDesc, ClientConnection client) : CResponser(playerConnDesc, client)
{
    protected override eMessageType eMsgType => eMessageType.PacketID_ServerNotifyResult;
}

/// <summary>Sends what nobody asked for.</summary>
public static class ServerUtil
{
    public static void PushMsgToClient(ClientConnection client, PacketBase message) => PushMsg(client, message, "");

    public static void PushMsgToServer(ClientConnection client, PacketBase message) => PushMsg(client, message, "1");

    public static void PushMsg(ClientConnection client, PacketBase message, string playerConnDesc) => client.SendByteData(CreateFrame(message, playerConnDesc));

    /// <summary>The bytes of a pushed message, which may go to any number of clients.</summary>
    public static byte[] CreateFrame(PacketBase message, string playerConnDesc = "")
    {
        var stream = new ByteStream(256, playerConnDesc.Length == 0 ? eMessageType.PacketID_PushedMessage : eMessageType.PacketID_ServerPushedMessage);
        if (playerConnDesc.Length > 0)
            stream.WriteString(playerConnDesc);
        stream.WritePacket(message);
        return Frame.Create(stream);
    }
}
