using System.Net;
using System.Net.Sockets;
using System.Text;
using Shared.Util;

namespace Server.Net;

/// <summary>One socket for datagrams beside the links of the players.</summary>
public sealed class AUDPSocket : Singleton<AUDPSocket>, IDisposable
{
    readonly Lock gate = new();
    UdpClient? udpClient;

    /// <summary>
    /// Opens the socket once; a later start changes nothing. The handler runs on two threads, possibly at the same moment;
    /// without one the socket only sends.
    /// </summary>
    public void Start(int port, Action<IPEndPoint, byte[]>? bytesReceiveHandler)
    {
        UdpClient socket;
        lock (gate)
        {
            if (udpClient is not null)
                return;
            socket = udpClient = new UdpClient(port, AddressFamily.InterNetwork);
        }

        var addresses = Dns.GetHostAddresses(Dns.GetHostName());
        AOutput.Log($"Listening UDP {addresses.Length} addresses");
        foreach (var address in addresses)
            AOutput.Log($"\t{address}");

        if (bytesReceiveHandler is null)
            return;
        for (var i = 0; i < 2; i++)
            new Thread(() => Receive(socket, bytesReceiveHandler)) { IsBackground = true, Name = "UDP" }.Start();
    }

    public void Dispose() => udpClient?.Dispose();

    public void SendTo(IPEndPoint iep, byte[] datas) => SendTo(iep.Address.ToString(), iep.Port, datas);

    public void SendTo(string ip, int port, string sContent) => SendTo(ip, port, Encoding.UTF8.GetBytes(sContent));

    /// <summary>Datagrams may get lost anyway, so a send that fails is no error.</summary>
    public void SendTo(string ip, int port, byte[] datas)
    {
        try
        {
            udpClient?.Send(datas, datas.Length, ip, port);
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException)
        {
        }
    }

    static void Receive(UdpClient socket, Action<IPEndPoint, byte[]> handler)
    {
        while (true)
        {
            try
            {
                var sender = new IPEndPoint(IPAddress.Any, 0);
                var datas = socket.Receive(ref sender);
                handler(sender, datas);
            }
            catch (SocketException error) when (error.SocketErrorCode == SocketError.ConnectionReset)
            {
                // Somebody whom we had sent to is gone; that says nothing of the others.
            }
            catch (Exception error)
            {
                if (error is not (SocketException or ObjectDisposedException))
                    AOutput.LogError(error.ToString());
                return;
            }
        }
    }
}
