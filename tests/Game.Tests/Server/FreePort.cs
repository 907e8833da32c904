using System.Net;
using System.Net.Sockets;

namespace Game.Tests.Server;

/// <summary>Ports for servers that cannot take a free one by themselves.</summary>
static class FreePort
{
    /// <summary>
    /// A port that stays free until the server is there: systems give outgoing links only higher ones, and there are many
    /// such links while tests run side by side.
    /// </summary>
    public static int Find()
    {
        while (true)
        {
            var port = Random.Shared.Next(10_000, 32_768);
            try
            {
                using var listener = new TcpListener(IPAddress.Loopback, port);
                listener.Start();
                return port;
            }
            catch (SocketException)
            {
                // Somebody listens there.
            }
        }
    }
}
