/*
 * Runs a complete client against two local servers. The client first connects to the front end,
 * asks it for a gate, drops that link and connects to the gateway it was told; from then on
 * requests go to the gateway. The constructor wires this path, Connect walks it, and the tests
 * look at reconnecting, the order of events, unreachable addresses and held requests. Events reach
 * the tests through Receiver, whose queue lets them wait for network threads.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using Shared.Net;
using Shared.Net.Packets;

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
        // Created before the front end, whose answer contains this server's port.
        _gateway = new LocalServer((connection, packet) =>
        {
            switch (packet.m_iPacket)
            {
                case CGHeartBeat.PacketId:
                    LocalServer.Send(connection, eMessageType.PacketID_RpcResult, new CGHeartBeat());
                    return true;
                case CGChangeNameRequest.PacketId:
                    var request = LocalServer.Decode(packet, new CGChangeNameRequest());
                    // The nickname comes back unchanged, so a test can tell by the answer which
                    // request was served.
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

        // However busy the machine is, these servers answer.
        _client.Engine.ConnectTimeout = Timeout.InfiniteTimeSpan;
        // The order matters: the front end's link is closed, then EnterGate stores the address,
        // and the connect that follows passes no host or port of its own and relies on what was
        // stored.
        _client.FrontEnd.OnGate = () => _client.FrontEnd.RemoteCall(new CMGateRequest(), new CallerClient<MCGateResult>(answer =>
        {
            _client.FrontEnd.OnDisconnect();
            _client.Gateway.EnterGate(answer.ip, answer.port);
            _ = _client.Gateway.OnConnect("", 0);
        }));
    }

    public void Dispose()
    {
        // The client goes first, so its links are closed before the servers they lead to.
        _client.Dispose();
        _frontEnd.Dispose();
        _gateway.Dispose();
    }

    [Fact]
    public async Task The_gateway_is_reached_through_the_front_end_until_the_server_is_left()
    {
        await Connect();
        Assert.True(_client.Gateway.connected);

        // The gateway notices a little later than the client that they are connected.
        await Until(() => _gateway.Clients.Any(client => client.IsConnected));

        // A lost link is opened again without asking the front end.
        _gateway.Clients.Single(client => client.IsConnected).CloseConnection();
        await Until(() => !_client.Gateway.connected);
        // The host given here cannot be reached, so success proves that the gateway address from
        // the first login was used.
        await _client.Gateway.OnConnect("no such host", 0);
        _receiver.Expect("gateway connected");

        // Clearing the state forgets the gateway. The next connect really goes to the address it
        // is given, where it fails, and that is why false is expected.
        _client.Gateway.OnDisconnect(bClearState: true);
        Assert.False(await _client.Gateway.OnConnect("127.0.0.1", 1));
        Assert.False(_client.Gateway.GateEnterred);
    }

    [Fact]
    public async Task Sent_is_told_before_received_and_the_first_handler_answers_all()
    {
        await Connect();
        var names = new BlockingCollection<string>();
        // Two requests of the same kind are under way with different handlers; both answers must
        // go to the handler given first.
        _client.Gateway.RemoteCall(new CGChangeNameRequest { NickName = "one" }, answer => names.Add("first " + answer.NickName));
        _client.Gateway.RemoteCall(new CGChangeNameRequest { NickName = "two" }, answer => names.Add("second " + answer.NickName));
        string Next() => names.TryTake(out var name, TimeSpan.FromSeconds(20)) ? name : "nothing";
        Assert.Equal(["first one", "first two"], [Next(), Next()]);

        // A handler that throws must not stop the receive report or cost the link; its message
        // ends up in the log.
        _client.Gateway.RemoteCall(new CGHeartBeat(), _ => throw new InvalidOperationException("broken handler"));
        // Expect throws away what it passes over. Had "received" come before "sent", it would be
        // gone here and the next call would fail.
        _receiver.Expect($"sent {CGHeartBeat.PacketId}");
        _receiver.Expect($"received {CGHeartBeat.PacketId}");
        // The log adds lines from other threads under this same lock.
        lock (_lines)
            Assert.Contains("Message:broken handler", _lines);
        Assert.True(_client.Gateway.connected);
    }

    [Fact]
    public async Task Addresses_that_do_not_answer_are_passed_over()
    {
        // With one connection that nobody takes its queue is full, and it is silent to all others.
        const string Silent = "127.0.0.2";
        using var silent = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        // Uses the front end's port on another loopback address, because one port is tried with
        // all the addresses.
        silent.Bind(new IPEndPoint(IPAddress.Parse(Silent), _frontEnd.Port));
        silent.Listen(0);
        using var first = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        first.Connect(silent.LocalEndPoint!);
        // Waits until the first connection sits in the queue, since until then the queue could
        // still take the client's.
        Assert.True(silent.Poll(Timeout.InfiniteTimeSpan, SelectMode.SelectRead));

        // Nobody listens at the first, or there is no IPv6 at all. Only the last may take its time.
        string[] addresses = ["::1", Silent, "127.0.0.1"];
        _client.Engine.FindAddresses = (_, _) => Task.FromResult(addresses.Select(IPAddress.Parse).ToArray());
        // Short enough to give up on the silent address at once. The log hook below lifts the
        // limit as soon as that address has failed, so the last one cannot run out of time on a
        // slow machine.
        _client.Engine.ConnectTimeout = TimeSpan.FromMilliseconds(1);
        _client.Engine.Log.RegistOutputDel((line, _) =>
        {
            if (line.Contains($"{Silent} failed", StringComparison.Ordinal))
                _client.Engine.ConnectTimeout = Timeout.InfiniteTimeSpan;
        });
        Assert.True(await _client.FrontEnd.OnConnect("front.end", _frontEnd.Port));
        // The limit is lifted in the hook alone, so this proves that the silent address was tried
        // and given up.
        Assert.Equal(Timeout.InfiniteTimeSpan, _client.Engine.ConnectTimeout);
    }

    /// <summary>Each once and in their order, also when the link is lost again before anybody has signed in.</summary>
    [Fact]
    public async Task What_is_asked_before_the_login_stands_again_waits_for_it()
    {
        await Connect();
        var names = new BlockingCollection<string>();
        // The predicate names what may pass while the rest is held: the heartbeat, asked after
        // "one", is answered before it.
        _client.Gateway.Hold(request => request is CGHeartBeat);
        Ask("one");
        _client.Gateway.RemoteCall(new CGHeartBeat(), _ => names.Add("heartbeat"));
        Assert.Equal("heartbeat", Next());

        // Without clearing the state, both the held request and the holding itself outlast the
        // lost link, so "two" queues up behind "one".
        _client.Gateway.OnDisconnect(bClearState: false);
        await _client.Gateway.OnConnect("", 0);
        _receiver.Expect("gateway connected");
        Ask("two");
        _client.Gateway.Release();
        // Asked after the release, yet it must not overtake the two that were waiting.
        Ask("three");
        Assert.Equal(["one", "two", "three"], [Next(), Next(), Next()]);

        // Whoever leaves the server has asked nothing of the next one.
        _client.Gateway.Hold(_ => false);
        Ask("four");
        // Clearing the state drops "four"; if it were kept, it would be answered before "five".
        _client.Gateway.OnDisconnect(bClearState: true);
        await Connect();
        _client.Gateway.Release();
        Ask("five");
        Assert.Equal("five", Next());

        void Ask(string name) => _client.Gateway.RemoteCall(new CGChangeNameRequest { NickName = name }, answer => names.Add(answer.NickName));
        string Next() => names.TryTake(out var name, TimeSpan.FromSeconds(20)) ? name : "nothing";
    }

    [Fact]
    public void Requests_without_a_link_are_reported()
    {
        // No test step has connected yet, so the request cannot be sent and the one piece of news
        // is the missing server.
        _client.Gateway.RemoteCall(new CGHeartBeat());
        Assert.Equal(["server disconnected"], _receiver.News);
    }

    /// <summary>
    /// Give it a client without a gateway address: the port is the front end's, and the wait ends
    /// when the handover to the gateway is done.
    /// </summary>
    async Task Connect()
    {
        Assert.True(await _client.Gateway.OnConnect("127.0.0.1", _frontEnd.Port));
        _receiver.Expect("gateway connected");
    }

    /// <summary>
    /// Polls without a time limit of its own; cancelling the test ends it.
    /// </summary>
    static async Task Until(Func<bool> condition)
    {
        while (!condition())
            await Task.Delay(1, TestContext.Current.CancellationToken);
    }

    sealed class Receiver : INetReceiver
    {
        public BlockingCollection<string> News { get; } = [];

        /// <summary>
        /// Waits up to 20 seconds for each next piece of news and discards others on the way, so
        /// calls must follow the order in which things happen.
        /// </summary>
        public void Expect(string news)
        {
            while (true)
            {
                Assert.True(News.TryTake(out var next, TimeSpan.FromSeconds(20)), $"never heard: {news}");
                if (next == news)
                    return;
            }
        }

        /// <summary>
        /// Callbacks become texts that Expect compares whole. The overload that takes the packet
        /// adds nothing, so a send is recorded by its id.
        /// </summary>
        public void tellClientDebugLog(string slog) => News.Add(slog);
        public void receiveSendPacket(int packetID) => News.Add($"sent {packetID}");
        public void receiveSendPacket(PacketBase pkt) { }
        public void receiveReceivePacket(int packetID) => News.Add($"received {packetID}");
        public void receiveGatewayServerConnected() => News.Add("gateway connected");
        public void resultCmdServerDisconnected() => News.Add("server disconnected");
    }
}
