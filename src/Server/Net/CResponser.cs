using Server.DataAccess;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Util;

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

    /// <summary>Writes the size of everything that is sent to the log.</summary>
    public static bool bShowPktSize { get; set; }

    protected virtual eMessageType eMsgType => eMessageType.PacketID_RpcResult;

    public void Response(PacketBase message) => client.SendByteData(CreateFrame(message));

    /// <summary>The bytes of an answer, for whoever sends them later.</summary>
    internal byte[] CreateFrame(PacketBase message)
    {
        var stream = new ByteStream(256, eMsgType);
        stream.WriteString(sPlayerConnDesc);
        Write(stream, message);
        return Frame.Create(stream);
    }

    internal static void Write(ByteStream stream, PacketBase message)
    {
        var start = stream.Position + sizeof(int);
        stream.WritePacket(message);
        if (bShowPktSize)
            AOutput.Log($"{message.GetType().FullName} packet size {stream.Position - start}");
    }
}

/// <summary>Answers a server that asked for a player.</summary>
public sealed class CServerNotifyResponser(string playerConnDesc, ClientConnection client) : CResponser(playerConnDesc, client)
{
    protected override eMessageType eMsgType => eMessageType.PacketID_ServerNotifyResult;
}

/// <summary>Lets a data request know whom to answer.</summary>
public sealed class CRpcTag(IResponer responser) : CTagBase
{
    public IResponer Responser => responser;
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
        CResponser.Write(stream, message);
        return Frame.Create(stream);
    }
}
