/*
 * Listens on a loopback port of its own and links each accepted client to the server by two Pass
 * loops, one for each direction. The open sockets are kept in _sockets, under its lock, so that
 * Cut can break them all at once while the listener goes on taking new clients.
 */
using System.Net;
using System.Net.Sockets;

namespace Shared.Tests.Net;

/// <summary>A bad line to a server: bytes arrive in other pieces than they left, some late, until it is cut.</summary>
sealed class Relay : IDisposable
{
    readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    readonly List<Socket> _sockets = [];

    public Relay(int serverPort)
    {
        _listener.Start();
        _ = Accept(serverPort);
    }

    public int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;

    public void Cut()
    {
        lock (_sockets)
        {
            _sockets.ForEach(socket => socket.Dispose());
            _sockets.Clear();
        }
    }

    public void Dispose()
    {
        _listener.Dispose();
        Cut();
    }

    async Task Accept(int serverPort)
    {
        while (true)
        {
            var client = await _listener.AcceptSocketAsync();
            var server = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
            client.NoDelay = true;
            // Both sockets are listed before the connect, so Cut can also reach a link that is
            // still being made.
            lock (_sockets)
                _sockets.AddRange([client, server]);
            await server.ConnectAsync(IPAddress.Loopback, serverPort);
            _ = Pass(client, server, new Random(1));
            _ = Pass(server, client, new Random(2));
        }
    }

    static async Task Pass(Socket from, Socket to, Random random)
    {
        var buffer = new byte[1 << 16];
        while (true)
        {
            var length = await from.ReceiveAsync(buffer);
            for (var start = 0; start < length;)
            {
                // One piece in three has 1 to 11 bytes, the others up to 32767, capped by what is
                // left.
                var piece = Math.Min(length - start, random.Next(3) == 0 ? random.Next(1, 12) : random.Next(1, 1 << 15));
                start += await to.SendAsync(buffer.AsMemory(start, piece));
                if (random.Next(20) == 0)
                    await Task.Delay(1);
            }

            // Zero bytes mean the sender has closed, so the other side is closed too.
            if (length == 0)
            {
                to.Dispose();
                return;
            }
        }
    }
}
