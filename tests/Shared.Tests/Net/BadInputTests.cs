/*
 * Feeds broken input to the packet readers, the frame parser and a running server. The first two
 * tests work in memory, where damage must end in InvalidDataException and nothing else. The last
 * one talks to a LocalServer over raw sockets and checks that bad bytes cost no more than the
 * frame or link they came on, and that the log stays bounded.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Shared.Net;
using Shared.Net.Packets;

namespace Shared.Tests.Net;

public class BadInputTests
{
    [Fact]
    public void Damaged_bodies_end_in_an_error_and_take_little_memory()
    {
        // Fixed seeds make a failure repeatable.
        var random = new Random(7);
        var packets = new RandomPackets(7);
        foreach (var info in PacketCatalog.All)
        {
            var body = packets.Create(info).DoWrite();
            for (var round = 0; round < 40; round++)
            {
                // Cut short, and with a few bytes changed to values that make large numbers.
                var damaged = body[..random.Next(body.Length + 1)];
                for (var i = random.Next(4); i > 0 && damaged.Length > 0; i--)
                    damaged[random.Next(damaged.Length)] = (byte)random.Next(256);

                // Counts what this thread allocates during the read, so a length field that asks
                // for a huge array shows up even if the read then fails.
                var before = GC.GetAllocatedBytesForCurrentThread();
                try
                {
                    info.Create().DoRead(damaged, 0, 0);
                }
                catch (InvalidDataException)
                {
                }

                // An empty record takes 8 bytes on the wire and up to a few hundred in memory.
                Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 16384 + 100L * damaged.Length);
            }
        }
    }

    /// <summary>
    /// A frame is the marker BEEF, a little-endian length that includes the type byte, the type and
    /// the payload: BEEF 02000000 03 07 gives type 3 with payload 07. Bytes before a marker are
    /// skipped, even a stray BE directly in front. Lengths of 0 or above the parser's limit break
    /// the stream.
    /// </summary>
    [Theory]
    [InlineData("0041BE42" + "BEEF0200000003" + "07", "3:07")]
    [InlineData("BEEF0100000009" + "BEBEEF" + "BEEF0300000002" + "0102", "9: 2:0102")]
    [InlineData("BEEF0000000003", "broken")]
    [InlineData("BEEFFFFFFFFF03", "broken")]
    [InlineData("BEEFFFFFFF7F03", "broken")]
    public void Frames_are_found_however_the_bytes_are_split(string stream, string expected)
    {
        var bytes = Convert.FromHexString(stream);
        // Each chunk size from one byte to the whole stream must give the same frames, so the
        // parser has to carry marker, length and payload over from piece to piece.
        for (var size = 1; size <= bytes.Length; size++)
        {
            var parser = new FrameParser(1 << 20);
            var found = new List<string>();
            try
            {
                foreach (var piece in bytes.Chunk(size))
                {
                    ReadOnlySpan<byte> rest = piece;
                    // Read moves rest forward, and one piece may hold several frames, so it is
                    // called until no complete frame is left.
                    while (parser.Read(ref rest, out var type, out var payload))
                        found.Add($"{(int)type}:{Convert.ToHexString(payload)}");
                }
            }
            catch (InvalidDataException)
            {
                found.Add("broken");
            }

            Assert.Equal(expected, string.Join(" ", found));
        }
    }

    [Fact]
    public async Task A_peer_with_garbage_loses_its_link_and_nobody_else_does()
    {
        using var server = new LocalServer((connection, _) =>
        {
            // Each request that gets this far is answered with a heartbeat, so an answer proves
            // that the frame was accepted.
            LocalServer.Send(connection, eMessageType.PacketID_PushedMessage, new CGHeartBeat());
            return true;
        });
        server.Engine.PolicyDocument = "<policy/>\0"u8.ToArray();
        var frame = new ByteStream(0, eMessageType.PacketID_RpcRequest);
        frame.WritePacket(new CGHeartBeat());

        // The length is out of range, so the server closes the link without a byte, which Talk
        // returns as "".
        Assert.Equal("", await Talk([0xBE, 0xEF, 0xFF, 0xFF, 0xFF, 0xFF, 1], 1));
        Assert.Equal("<policy/>\0", await Talk("<policy-file-request/>"u8.ToArray(), 10));

        // A payload that is too short for its type costs that frame alone.
        Assert.Equal(15, (await Talk([0xBE, 0xEF, 2, 0, 0, 0, 1, 9, .. Frame.Create(frame)], 15)).Length);

        // Nobody fills the log by coming back again and again.
        for (var i = 0; i < 500; i++)
            await Talk([0xBE, 0xEF, 0xFF, 0xFF, 0xFF, 0xFF, 1], 1);
        // More than 500 links have failed by now: the log must show a good part of them, yet not a
        // line for each.
        Assert.InRange(server.Lines.Count, 100, 300);

        // Opens a new link per call and reads until expectedLength bytes are there or the server
        // closes. A heartbeat frame has 15: marker 2, length 4, type 1, id 4 and index 4.
        async Task<string> Talk(byte[] bytes, int expectedLength)
        {
            using var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
            await socket.ConnectAsync(IPAddress.Loopback, server.Port);
            await socket.SendAsync(bytes);
            using var stream = new NetworkStream(socket);
            using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(20));
            var answer = new byte[expectedLength];
            var length = await stream.ReadAtLeastAsync(answer, expectedLength, throwOnEndOfStream: false, patience.Token);
            return Encoding.Latin1.GetString(answer, 0, length);
        }
    }
}
