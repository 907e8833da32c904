/*
 * Gives the network tests a server inside the test process. The constructor starts listening and
 * accepting; each accepted socket becomes a ClientConnection, whose requests the engine hands to
 * the serve function. That function uses Decode to read a request and Send to answer it.
 */
using System.Net;
using System.Net.Sockets;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Util;

namespace Shared.Tests.Net;

/// <summary>Serves requests on a loopback port with the same engine and connections as the client.</summary>
sealed class LocalServer : IDisposable
{
    /// <summary>
    /// Port 0 lets the system pick a free one, which Port reports, so servers can run side by side.
    /// </summary>
    readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    readonly ClientList _clients = new();

    public LocalServer(Func<ClientConnection, Packet, bool> serve)
    {
        Engine = new NetEngine(Log(Lines)) { Requested = serve };
        _listener.Start();
        _ = Accept();
    }

    public NetEngine Engine { get; }

    public List<string> Lines { get; } = [];

    public int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;

    public ClientConnection[] Clients => _clients.Clients;

    public static AOutput Log(List<string> lines)
    {
        var log = new AOutput();
        log.RegistOutputDel((line, _) =>
        {
            // Connections log from several threads; whoever reads the list meanwhile should take
            // the same lock.
            lock (lines)
                lines.Add(line);
        });
        return log;
    }

    public static void Send(ClientConnection connection, eMessageType type, PacketBase packet)
    {
        var stream = new ByteStream(64, type);
        // A result carries the connection's description ahead of the packet; other types start
        // with the packet itself.
        if (type == eMessageType.PacketID_RpcResult)
            stream.WriteString(connection.ConnectionDesc);
        stream.WritePacket(packet);
        connection.SendPacket(stream);
    }

    public static T Decode<T>(Packet packet, T into) where T : PacketBase
    {
        // Undoes the scramble in the packet's own array, so decode a packet once.
        PacketBase.reorderbytes(packet.m_bytes);
        into.DoRead(packet.m_bytes, 0, 0);
        return into;
    }

    public void Dispose()
    {
        _listener.Dispose();
        _clients.Dispose();
        Engine.Dispose();
    }

    async Task Accept()
    {
        // Runs until Dispose closes the listener, which makes the waiting accept throw.
        while (true)
        {
            var connection = new ClientConnection(await _listener.AcceptSocketAsync(), Engine);
            _clients.Add(connection);
            connection.Start();
        }
    }
}
