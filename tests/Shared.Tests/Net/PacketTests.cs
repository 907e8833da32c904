/*
 * Pins the wire format of packets. Round trips with random content run over each class in the
 * catalog, while small hand-made bodies and exact hex strings fix the layout: an index, then
 * fields marked by a tag. Further tests cover relayed packets, ids, defaults and unknown tags.
 * RandomPackets takes a seed, so failures can be repeated.
 */
using System.Buffers.Binary;
using Shared.Net;
using Shared.Net.Packets;

namespace Shared.Tests.Net;

public class PacketTests
{
    [Fact]
    public void Every_class_comes_back_as_it_was_sent()
    {
        for (var seed = 0; seed < 20; seed++)
        {
            var random = new RandomPackets(seed);
            foreach (var info in PacketCatalog.All)
            {
                var sent = random.Create(info);
                var body = sent.DoWrite();

                var received = info.Create();
                // DoRead returns how many bytes it used, so this also shows that nothing is left
                // unread. Writing again must give the same bytes.
                Assert.Equal(body.Length, received.DoRead(body, 0, 0));
                Assert.Equal(sent.ToString(), received.ToString());
                Assert.Equal(body, received.DoWrite());
            }
        }
    }

    [Fact]
    public void Fields_are_found_in_any_order()
    {
        var random = new Random(3);
        foreach (var info in PacketCatalog.All)
        {
            var sent = new RandomPackets(3).Create(info);
            // Four bytes for the index, then the fields are appended one at a time in shuffled
            // order.
            byte[] body = [0, 0, 0, 0];
            var properties = info.Type.GetProperties().Where(p => p.IsDefined(typeof(ProtoMemberAttribute), false)).ToArray();
            random.Shuffle(properties);
            foreach (var property in properties)
            {
                // A packet with this field alone gives the field's bytes, behind the index.
                var single = info.Create();
                // Some packets create their records on construction, and those would be written
                // into each single packet; they are cleared before the one wanted field is set.
                foreach (var record in properties.Where(p => p.PropertyType.IsAssignableTo(typeof(PacketBase))))
                    record.SetValue(single, null);
                property.SetValue(single, property.GetValue(sent));
                // Skips the single packet's own index, since the body already has one at its
                // start.
                body = [.. body, .. single.DoWrite().AsSpan(4)];
            }

            var received = info.Create();
            received.DoRead(body, 0, 0);
            Assert.Equal(sent.ToString(), received.ToString());
        }
    }

    [Fact]
    public void A_relayed_packet_leaves_as_it_came_every_time()
    {
        var body = new CGChangeNameRequest { NickName = "as long as the scramble needs" }.DoWrite();
        var relayed = new CGChangeNameRequest();
        relayed.DoRead(body, 0, 0);
        (relayed.useBuffer, relayed.NickName) = (true, "changed on the way");

        // The same packet is written twice, because a scramble applied to its kept buffer would
        // spoil the second copy. The changed name must not show: with useBuffer the received bytes
        // are sent.
        var streams = new[] { new ByteStream(64, eMessageType.PacketID_PushedMessage), new ByteStream(64, eMessageType.PacketID_PushedMessage) };
        foreach (var stream in streams)
        {
            stream.WritePacket(relayed);
            // The body starts at 5, behind one byte of type and four of id. It is copied so that
            // unscrambling leaves the stream alone.
            var sent = stream.Data.AsSpan(5, stream.Position - 5).ToArray();
            PacketBase.reorderbytes(sent);
            Assert.Equal(body, sent);
        }
    }

    [Fact]
    public void Packets_that_travel_alone_have_ids_of_their_own()
    {
        // Plain records are left out because they may share ids; whatever remains must be told
        // apart by its id.
        var clashes = PacketCatalog.All
            .Where(packet => packet.Roles != PacketRoles.Record)
            .GroupBy(packet => packet.Id)
            .Where(group => group.Count() > 1)
            .Select(group => string.Join(" and ", group.Select(packet => packet.Type.Name)));
        Assert.Empty(clashes);
    }

    [Fact]
    public void Body_is_index_then_tagged_fields_in_declared_order()
    {
        var packet = new MCGateResult { ip = "a", port = 5, eResult = MCGateResult.EResult.Success, packetIndex = 7 };
        // Read in pieces: index 7; tag 0x7B, a length byte of 1 and the letter a; tag 0x141 with
        // port 5; tag 0xDE with 1 for success. Numbers are little-endian.
        Assert.Equal("07000000" + "7B0000000161" + "4101000005000000" + "DE00000001000000", Convert.ToHexString(packet.DoWrite()));
    }

    [Fact]
    public void A_request_frame_is_markers_length_type_id_and_body()
    {
        var stream = new ByteStream(1024, eMessageType.PacketID_RpcRequest);
        stream.WritePacket(new CGHeartBeat { packetIndex = 1 });
        // The length 9 covers type 1, id 4 and body 4, but not the marker or itself.
        Assert.Equal("BEEF" + "09000000" + "01" + "AF450000" + "01000000", Convert.ToHexString(Frame.Create(stream)));
    }

    [Fact]
    public void Defaults_stay_off_the_wire_and_present_records_on_it()
    {
        // Negative zero equals the default, so just the 4-byte index is written. NaN equals
        // nothing, so it adds a tag and a value of 4 bytes each, 12 in all.
        Assert.Equal(4, new SkillInfo { skillCD = -0f }.DoWrite().Length);
        Assert.Equal(12, new SkillInfo { skillCD = float.NaN }.DoWrite().Length);

        // The lineup of this request exists from the start: tag, length 4 and its index.
        var request = new CGWorldBossChallengeRequest();
        Assert.Equal(16, request.DoWrite().Length);
        // The request takes its index before its lineup is created, so the lineup has the next
        // number.
        Assert.Equal(request.packetIndex + 1, request.heroList!.packetIndex);
    }

    [Fact]
    public void An_unknown_tag_is_skipped_alone_and_an_end_mark_stops()
    {
        var packet = new LCLoginResult();
        // Behind index 9, tag 99 is unknown and skipped without a value, so 5 is the next tag and
        // takes 77, then 2 takes 3. The -2 ends the reading, and the last pair is not looked at.
        packet.DoRead(Body(9, 99, 5, 77, 2, 3, -2, 1, 1), 0, 0);
        Assert.Equal((9u, 77, 3, LCLoginResult.EResult.Success), (packet.packetIndex, packet.iSessionArg, packet.iPartnerID, packet.eResult));
    }

    [Fact]
    public void A_card_stored_with_a_duel_bracket_can_be_read()
    {
        // Tag 9 has to take its value 3 along. If it were skipped alone, 3 would be read as a tag
        // and the fields behind it would shift.
        var card = CaptainCard.Decode(Body(1, 5, 40, 9, 3, 10, 500, 11, 7));
        Assert.Equal((40, 500, 7), (card.level, card.towerTime, card.arenaWins));
    }

    /// <summary>
    /// Builds a body from whole numbers, index first and then tags and values, each as four
    /// little-endian bytes.
    /// </summary>
    static byte[] Body(params int[] numbers)
    {
        var bytes = new byte[4 * numbers.Length];
        for (var i = 0; i < numbers.Length; i++)
            BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(4 * i), numbers[i]);
        return bytes;
    }
}
