/*
 * Sends one random packet of each class in the catalog to a server that decodes it and sends it
 * back, with a relay in between. Half of them travel on one connection; then the relay cuts it and
 * the rest go over a second one. Both sides walk the same array in step, so answers must arrive in
 * the order of the requests.
 */
using System.Collections.Concurrent;
using Shared.Net;
using Shared.Net.Packets;

namespace Shared.Tests.Net;

public class ExchangeTests
{
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    [Fact]
    public async Task Every_class_crosses_a_bad_line_that_breaks_on_the_way()
    {
        // Some classes are only records and share their id with others, so both sides go by the order.
        var random = new RandomPackets(1);
        var packets = PacketCatalog.All.Select(info => (Sent: random.Create(info), Info: info)).ToArray();
        // Counts on across both connections, because it is the server's place in the shared array.
        var served = 0;
        using var server = new LocalServer((connection, packet) =>
        {
            var received = LocalServer.Decode(packet, packets[served++].Info.Create());
            // Already raised by the line above, so the first answer goes out as a pushed message,
            // the second as a result, and so on in turn.
            LocalServer.Send(connection, served % 2 == 0 ? eMessageType.PacketID_RpcResult : eMessageType.PacketID_PushedMessage, received);
            return true;
        });
        using var relay = new Relay(server.Port);

        var answers = new BlockingCollection<Packet>();
        var ends = new BlockingCollection<ClientConnection>();
        using var engine = new NetEngine(LocalServer.Log([])) { ReceivedBytes = answers.Add };
        engine.AddClientDisconnectedEvent(ends.Add);

        var half = packets.Length / 2;
        await Exchange(packets[..half]);
        relay.Cut();
        Assert.True(ends.TryTake(out var lost, Patience));
        Assert.False(lost.IsConnected);
        await Exchange(packets[half..]);
        // One cut must report one lost connection, and the second link must still stand.
        Assert.Empty(ends);

        async Task Exchange((PacketBase Sent, PacketInfo Info)[] part)
        {
            var connection = await engine.Connect("localhost", relay.Port, TestContext.Current.CancellationToken);
            Assert.NotNull(connection);
            connection.Start();
            // All requests go out before the first answer is read, so many frames are under way at
            // once.
            foreach (var (packet, _) in part)
                LocalServer.Send(connection, eMessageType.PacketID_RpcRequest, packet);
            foreach (var (sent, info) in part)
            {
                Assert.True(answers.TryTake(out var answer, Patience), $"{info.Type.Name} did not come back");
                Assert.Equal((info.Id, sent.ToString()), (answer.m_iPacket, LocalServer.Decode(answer, info.Create()).ToString()));
            }
        }
    }
}
