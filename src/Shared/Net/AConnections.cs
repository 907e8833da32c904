using Shared.Util;

namespace Shared.Net;

/// <summary>The client's side of the wire: one engine, the handlers by packet id and the links to the two servers.</summary>
public sealed class AConnections : Singleton<AConnections>, IDisposable
{
    readonly Lock _lock = new();
    bool bInitedEngine;

    public AConnections() : this(AOutput.Instance)
    {
    }

    public AConnections(AOutput log)
    {
        Engine = new NetEngine(log) { ReceivedBytes = ReceivedBytes };
        Handlers = new AFactoryPacket(log);
        FrontEnd = new AFrontEndClient(this);
        Gateway = new AGatewayClient(this);
    }

    public NetEngine Engine { get; }

    public AFactoryPacket Handlers { get; }

    public AFrontEndClient FrontEnd { get; }

    public AGatewayClient Gateway { get; }

    public INetReceiver? netReceiver { get; private set; }

    /// <summary>Installs the receiver and the handlers of pushed messages, once: a restart of the game keeps the first ones.</summary>
    public void InitEngine(INetReceiver receiver, Action<AFactoryPacket> registPushes)
    {
        lock (_lock)
        {
            if (bInitedEngine)
                return;
            registPushes(Handlers);
            netReceiver = receiver;
            bInitedEngine = true;
        }
    }

    public void Dispose()
    {
        FrontEnd.OnDisconnect();
        Gateway.OnDisconnect(false);
        Engine.Dispose();
    }

    void ReceivedBytes(Packet packet)
    {
        Handlers.Call(packet.m_iPacket, packet.m_bytes);
        netReceiver?.receiveReceivePacket(packet.m_iPacket);
    }
}
