/*
 * Tests the parts of the server that know nothing of the game: connections, dispatching, settings
 * and the socket policy. The network tests start an EngineServer on a free local port, register
 * handlers on its dispatcher and talk to it through plain sockets with hand-made frames. Handlers
 * run on the server's threads, so these tests learn of results through received frames or a
 * TaskCompletionSource, with time limits against hanging. The settings tests write a temporary
 * file, load it and compare the values, the file or the complaints.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Server;
using Server.Net;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Util;
using Xunit;

namespace Game.Tests.Server;

/// <summary>What the server stands on, whatever game it serves.</summary>
public sealed class EngineServerTests
{
    [Fact]
    public async Task Servers_ask_for_players_and_hear_whom_an_answer_is_for()
    {
        var log = new AOutput();
        log.RegistOutputDel((_, _) => { });
        using var engine = new EngineServer(log, iNumBackThread: 1);
        // An empty nickname makes the handler throw, which gives the test a failing command. Any
        // other name brings two messages, the answer and a push to the server that asked.
        engine.Dispatcher.RegistHandler(new Caller<CGNameCheckRequest>((responder, request) =>
        {
            if (request.nickname.Length == 0)
                throw new InvalidDataException();
            responder.Response(new GCNameCheckResult { nickname = request.nickname });
            ServerUtil.PushMsgToServer(responder.Client, new CGHeartBeat());
        }));
        using var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
        // Port 0 lets the system choose a free one, and ServerStartUp returns the port to connect
        // to. Tests running side by side thus do not collide.
        await socket.ConnectAsync(IPAddress.Loopback, engine.ServerStartUp("localhost", 0, EServerType.EGatewayServer), TestContext.Current.CancellationToken);

        // A command that nobody knows and one that fails cost themselves alone.
        await Send(eMessageType.PacketID_ServerNotify, new CGMonthHeroRequest());
        // No handler is registered for the request before this one, and this one throws on its
        // empty name. Both go over the same link as the good request after them, so that one is
        // answered only if the link survives.
        await Send(eMessageType.PacketID_ServerNotify, new CGNameCheckRequest());
        await Send(eMessageType.PacketID_ServerNotify, new CGNameCheckRequest { nickname = "Ada" });
        var frames = new FrameParser(1000);
        var received = new List<(eMessageType, string, int)>();
        var buffer = new byte[1000];
        // TCP keeps no message borders: one read may bring half a frame or several. The parser
        // keeps what is incomplete, and the loop goes on until two whole messages are there.
        while (received.Count < 2)
            Take(buffer.AsSpan(0, await socket.ReceiveAsync(buffer, TestContext.Current.CancellationToken)));
        // The answer bears the name that the request came with, so the asking server can pass it
        // on to the right player. The pushed message answers nobody and bears "1" instead.
        Assert.Equal([(eMessageType.PacketID_ServerNotifyResult, "player 7", GCNameCheckResult.PacketId), (eMessageType.PacketID_ServerPushedMessage, "1", CGHeartBeat.PacketId)], received);

        async Task Send(eMessageType type, PacketBase packet)
        {
            // The name of the player has to stand before the packet, as the receiver reads them in
            // this order.
            var stream = new ByteStream(64, type);
            stream.WriteString("player 7");
            stream.WritePacket(packet);
            await socket.SendAsync(Frame.Create(stream), TestContext.Current.CancellationToken);
        }

        void Take(ReadOnlySpan<byte> bytes)
        {
            // A read of 0 bytes means that the other side has closed the link. Without this check
            // the loop would spin forever.
            Assert.False(bytes.IsEmpty);
            // Read moves the span past each frame it takes and returns false when no whole frame
            // is left.
            while (frames.Read(ref bytes, out var type, out var payload))
                received.Add((type, Packet.Parse(type, payload)!.playerConnDes, Packet.Parse(type, payload)!.m_iPacket));
        }
    }

    [Fact]
    public async Task Who_takes_nothing_is_cut_however_much_they_say()
    {
        var log = new AOutput();
        log.RegistOutputDel((_, _) => { });
        // A short limit keeps the test quick, as the server cuts a link that has taken nothing for
        // this long.
        using var engine = new EngineServer(log, iNumBackThread: 1) { LongestStall = TimeSpan.FromMilliseconds(200) };
        // TrySetResult in the handler below does no harm when it is called again, where SetResult
        // would throw.
        var isCut = new TaskCompletionSource();
        engine.Network.AddClientDisconnectedEvent(_ => isCut.TrySetResult());

        // More than the buffers between the two take.
        var answered = 0;
        engine.Dispatcher.RegistHandler(new Caller<CGHeartBeat>((responder, _) =>
        {
            // Requests handled after the cut are not counted, since nothing can be sent to them
            // any more.
            answered += responder.Client.IsConnected ? 1 : 0;
            // 16 << 20 is 16 MiB, so answering all 50 requests would pile up 800 MiB.
            responder.Client.SendByteData(new byte[16 << 20]);
        }));
        // This socket never reads, and its small buffer fills at once.
        using var deaf = new Socket(SocketType.Stream, ProtocolType.Tcp) { ReceiveBufferSize = 4096 };
        await deaf.ConnectAsync(IPAddress.Loopback, engine.ServerStartUp("localhost", 0, EServerType.EGatewayServer), TestContext.Current.CancellationToken);
        var stream = new ByteStream(64, eMessageType.PacketID_RpcRequest);
        stream.WritePacket(new CGHeartBeat());
        await deaf.SendAsync(Enumerable.Repeat(Frame.Create(stream), 50).SelectMany(static frame => frame).ToArray(), TestContext.Current.CancellationToken);
        await isCut.Task.WaitAsync(TimeSpan.FromSeconds(20), TestContext.Current.CancellationToken);

        // Nor does it fill the memory until then.
        Assert.InRange(answered, 1, 10);
    }

    [Fact]
    public async Task Who_asks_for_a_lot_lets_others_in_between()
    {
        const int many = 100;
        var log = new AOutput();
        log.RegistOutputDel((_, _) => { });
        // With a single background thread the requests compete for it, so their order shows.
        using var engine = new EngineServer(log, iNumBackThread: 1);
        var (asked, isAnswered) = (0, new TaskCompletionSource<int>());
        engine.Dispatcher.RegistHandler(new Caller<CGHeartBeat>((_, _) =>
        {
            // The first one takes until all the others have arrived.
            if (++asked == 1)
                SpinWait.SpinUntil(() => engine.ClientConnections.Clients.Sum(static link => link.ProcessingPktNum) == many, TimeSpan.FromSeconds(20));
            // Every request costs a little time, so the crowd cannot be done before the other one
            // has its turn.
            Thread.Sleep(1);
        }));
        // Hands over how many of the greedy requests had begun when the modest one was served.
        engine.Dispatcher.RegistHandler(new Caller<CGMonthHeroRequest>((_, _) => isAnswered.TrySetResult(asked)));
        var port = engine.ServerStartUp("localhost", 0, EServerType.EGatewayServer);
        using var greedy = await Ask(new CGHeartBeat(), many);
        using var modest = await Ask(new CGMonthHeroRequest(), 1);
        // Strictly in order of arrival the number would be 100. Taking turns between links must
        // bring it to 25 or less.
        Assert.InRange(await isAnswered.Task.WaitAsync(TimeSpan.FromSeconds(60), TestContext.Current.CancellationToken), 1, many / 4);

        // Sends all the frames at once and returns the open socket, which the caller has to keep
        // and dispose. Closing it here would drop the link before the requests are served.
        async Task<Socket> Ask(PacketBase request, int times)
        {
            var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
            await socket.ConnectAsync(IPAddress.Loopback, port, TestContext.Current.CancellationToken);
            var stream = new ByteStream(64, eMessageType.PacketID_RpcRequest);
            stream.WritePacket(request);
            await socket.SendAsync(Enumerable.Repeat(Frame.Create(stream), times).SelectMany(static frame => frame).ToArray(), TestContext.Current.CancellationToken);
            return socket;
        }
    }

    [Fact]
    public void Settings_are_saved_with_what_was_left_to_its_default()
    {
        var file = Path.GetTempFileName();
        // The last line has two equals signs: only the first one divides, so the value is "a=b".
        File.WriteAllText(file, "# ports\nport=7801\naddress=a=b\n");
        var settings = new AIniLoader();
        settings.OnSetDefaultValue("port", 1);
        settings.OnSetDefaultValue("version", "1.0.0");
        settings.LoadIniFile(file);
        // The file wins over the default for the port, the version keeps its default, and a number
        // that is nowhere comes back as -1.
        Assert.Equal((7801, "a=b", "1.0.0", -1), (settings.OnGetIntValue("port"), settings.OnGetValue("address"), settings.OnGetValue("version"), settings.OnGetIntValue("missing")));

        settings.OnSetValue("port", 7802);
        settings.OnSaveBack();
        // Saving writes the values and not the old text: the comment is gone, and the version,
        // known only as a default, is added at the end.
        Assert.Equal("port=7802\naddress=a=b\nversion=1.0.0\n", File.ReadAllText(file));
        Assert.Contains("no value", Assert.Throws<InvalidDataException>(() => settings.LoadContext("no value")).Message, StringComparison.Ordinal);
        File.Delete(file);
    }

    [Fact]
    public void A_line_that_cannot_be_meant_is_named_and_costs_nothing_else()
    {
        var file = Path.GetTempFileName();
        File.WriteAllText(file, "\n port = 7901 \nport=1\nprot=2\nwebPort=abc\nsecondPort=70000\nhello\n# links=1\nversion=1=2\nlinks=0\n");
        var settings = new AIniLoader();
        foreach (var (name, usual) in new[] { ("port", "7801"), ("webPort", "7802"), ("secondPort", "7803"), ("links", "8000"), ("version", "1.0.0") })
            settings.OnSetDefaultValue(name, usual);
        using var complaints = new StringWriter();
        SettingsFile.Load(settings, file, complaints);
        // Spaces around name and value do not count, the first of two equal names wins, and a bad
        // value leaves the default in place.
        Assert.Equal("7901 7802 7803 8000 1=2", string.Join(' ', new[] { "port", "webPort", "secondPort", "links", "version" }.Select(name => settings.OnGetValue(name))));
        // Cuts the line number out of each complaint, which stands between ", " and " is". The
        // other wording may change freely.
        Assert.Equal(["line 3", "line 4", "line 5", "line 6", "line 7", "line 10"], complaints.ToString().Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(line => line.Split([", ", " is"], StringSplitOptions.None)[1]));
        File.Delete(file);
    }

    /// <summary>
    /// Sites are divided by "|", and a colon parts each from its ports. Only the end of the policy
    /// is compared, including the zero byte that closes it.
    /// </summary>
    [Fact]
    public void The_socket_policy_lists_the_sites_that_may_connect() => Assert.EndsWith(
        "<allow-access-from domain=\"*.example.com\" to-ports=\"7801,7802\" /><allow-access-from domain=\"example.org\" to-ports=\"80\" /></cross-domain-policy>\0",
        Encoding.UTF8.GetString(SocketPolicy.Create("all", "*.example.com:7801,7802|example.org:80")), StringComparison.Ordinal);
}
