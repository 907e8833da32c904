using System.Net;
using System.Net.Sockets;

namespace Testing;

/// <summary>
/// Ports for servers that cannot take a free one by themselves. They stay free until the server is there: systems give
/// outgoing links only higher ones, and of the test processes that run side by side each has a range of its own.
/// </summary>
public static class FreePort
{
    const int First = 10_000, End = 32_768, RangeSize = 256;

    /// <summary>Listens at the start of the range for as long as this process lives.</summary>
    static readonly TcpListener claim = Claim();

    static int last;

    public static int Find()
    {
        while (true)
        {
            var port = ((IPEndPoint)claim.LocalEndpoint).Port + 1 + (int)((uint)Interlocked.Increment(ref last) % (RangeSize - 1));
            using var listener = Listen(port);
            if (listener is not null)
                return port;
        }
    }

    static TcpListener Claim()
    {
        while (true)
            if (Listen(First + RangeSize * Random.Shared.Next((End - First) / RangeSize)) is { } listener)
                return listener;
    }

    /// <returns>Null where somebody listens already.</returns>
    static TcpListener? Listen(int port)
    {
        var listener = new TcpListener(IPAddress.Loopback, port);
        try
        {
            listener.Start();
            return listener;
        }
        catch (SocketException)
        {
            listener.Dispose();
            return null;
        }
    }
}
