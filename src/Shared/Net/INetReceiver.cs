using Shared.Net.Packets;

namespace Shared.Net;

/// <summary>
/// Hears what happens on the client's links. Called on whatever thread it happens, so it only passes the news on to the
/// main thread.
/// </summary>
public interface INetReceiver
{
    void tellClientDebugLog(string slog);

    /// <summary>A request is about to leave. Told before it does, or its answer could come first.</summary>
    void receiveSendPacket(int packetID);

    void receiveSendPacket(PacketBase pkt);

    /// <summary>An answer or pushed message was dealt with, also when nobody handles it or it was damaged.</summary>
    void receiveReceivePacket(int packetID);

    void receiveGatewayServerConnected();

    void resultCmdServerDisconnected();
}
