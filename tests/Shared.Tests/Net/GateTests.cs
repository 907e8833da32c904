using System.Collections.Concurrent;
using System.Net;
using Shared.Net;
using Shared.Net.Packets;
using Xunit;

namespace Shared.Tests.Net;

/// <summary>A whole client against two servers: the front end names the gateway, the gateway carries the requests.</summary>
public sealed class GateTests : IDisposable
{
    readonly Receiver _receiver = new();
    readonly List<string> _lines = [];
    readonly AConnections _client;
    readonly LocalServer _frontEnd;
    readonly LocalServer _gateway;

    public GateTests()
    {
        _gateway = new LocalServer((connection, packet) =>
        {
            switch (packet.m_iPacket)
            {
                case CGHeartBeat.PacketId:
                    LocalServer.Send(connection, eMessageType.PacketID_RpcResult, new CGHeartBeat());
                    return true;
                case CGChangeNameRequest.PacketId:
                    var request = LocalServer.Decode(packet, new CGChangeNameRequest());
                    LocalServer.Send(connection, eMessageType.PacketID_RpcResult, new GCChangeNameResult { NickName = request.NickName });
                    return true;
                default:
                    return false;
            }
        });
        _frontEnd = new LocalServer((connection, packet) =>
        {
            LocalServer.Send(connection, eMessageType.PacketID_RpcResult,
                new MCGateResult { ip = "127.0.0.1", port = _gateway.Port, eResult = MCGateResult.EResult.Success });
            return packet.m_iPacket == CMGateRequest.PacketId;
        });

        _client = new AConnections(LocalServer.Log(_lines));
        _client.InitEngine(_receiver, _ => { });
        _client.FrontEnd.OnGate = () => _client.FrontEnd.RemoteCall(new CMGateRequest(), new CallerClient<MCGateResult>(answer =>
        {
            _client.FrontEnd.OnDisconnect();
            _client.Gateway.EnterGate(answer.ip, answer.port);
            _ = _client.Gateway.OnConnect("", 0);
        }));
    }

    public void Dispose()
    {
        _client.Dispose();
        _frontEnd.Dispose();
        _gateway.Dispose();
    }

    [Fact]
    public async Task TheGatewayIsReachedThroughTheFrontEndUntilTheServerIsLeft()
    {
        await Connect();
        Assert.True(_client.Gateway.connected);

        // The gateway notices a little later than the client that they are connected.
        await Until(() => _gateway.Clients.Any(client => client.IsConnected));

        // A lost link is opened again without asking the front end.
        _gateway.Clients.Single(client => client.IsConnected).CloseConnection();
        await Until(() => !_client.Gateway.connected);
        await _client.Gateway.OnConnect("no such host", 0);
        _receiver.Expect("gateway connected");

        _client.Gateway.OnDisconnect(bClearState: true);
        Assert.False(await _client.Gateway.OnConnect("127.0.0.1", 1));
        Assert.False(_client.Gateway.GateEnterred);
    }

    [Fact]
    public async Task SentIsToldBeforeReceivedAndTheFirstHandlerAnswersAll()
    {
        await Connect();
        var names = new BlockingCollection<string>();
        _client.Gateway.RemoteCall(new CGChangeNameRequest { NickName = "one" }, answer => names.Add("first " + answer.NickName));
        _client.Gateway.RemoteCall(new CGChangeNameRequest { NickName = "two" }, answer => names.Add("second " + answer.NickName));
        string Next() => names.TryTake(out var name, TimeSpan.FromSeconds(20)) ? name : "nothing";
        Assert.Equal(["first one", "first two"], [Next(), Next()]);

        _client.Gateway.RemoteCall(new CGHeartBeat(), _ => throw new InvalidOperationException("broken handler"));
        _receiver.Expect($"sent {CGHeartBeat.PacketId}");
        _receiver.Expect($"received {CGHeartBeat.PacketId}");
        lock (_lines)
            Assert.Contains("Message:broken handler", _lines);
        Assert.True(_client.Gateway.connected);
    }

    [Fact]
    public async Task AddressesThatDoNotAnswerArePassedOver()
    {
        // Nobody listens there, or there is no IPv6 at all. Addresses outside this machine would depend on its network.
        string[] addresses = ["::1", "127.0.0.2", "127.0.0.1"];
        _client.Engine.FindAddresses = (_, _) => Task.FromResult(addresses.Select(IPAddress.Parse).ToArray());
        var isConnected = await _client.FrontEnd.OnConnect("front.end", _frontEnd.Port);
        lock (_lines)
            Assert.True(isConnected, string.Join('\n', _lines));
    }

    [Fact]
    public void RequestsWithoutALinkAreReported()
    {
        _client.Gateway.RemoteCall(new CGHeartBeat());
        Assert.Equal(["server disconnected"], _receiver.News);
    }

    async Task Connect()
    {
        Assert.True(await _client.Gateway.OnConnect("127.0.0.1", _frontEnd.Port));
        _receiver.Expect("gateway connected");
    }

    static async Task Until(Func<bool> condition)
    {
        while (!condition())
            await Task.Delay(1, TestContext.Current.CancellationToken);
    }

    sealed class Receiver : INetReceiver
    {
        public BlockingCollection<string> News { get; } = [];

        public void Expect(string news)
        {
            while (true)
            {
                Assert.True(News.TryTake(out var next, TimeSpan.FromSeconds(20)), $"never heard: {news}");
                if (next == news)
                    return;
            }
        }

        public void tellClientDebugLog(string slog) => News.Add(slog);
        public void receiveSendPacket(int packetID) => News.Add($"sent {packetID}");
        public void receiveSendPacket(PacketBase pkt) { }
        public void receiveReceivePacket(int packetID) => News.Add($"received {packetID}");
        public void receiveGatewayServerConnected() => News.Add("gateway connected");
        public void resultCmdServerDisconnected() => News.Add("server disconnected");
    }
}
