using System.Buffers.Binary;
using Shared.Net.Packets;
using Xunit;

namespace Shared.Tests.Net;

public class PacketTests
{
    [Fact]
    public void EveryClassComesBackAsItWasSent()
    {
        for (var seed = 0; seed < 20; seed++)
        {
            var random = new RandomPackets(seed);
            foreach (var info in PacketCatalog.All)
            {
                var sent = random.Create(info);
                var body = sent.DoWrite();

                var received = info.Create();
                Assert.Equal(body.Length, received.DoRead(body, 0, 0));
                Assert.Equal(sent.ToString(), received.ToString());
                Assert.Equal(body, received.DoWrite());
            }
        }
    }

    [Fact]
    public void PacketsThatTravelAloneHaveIdsOfTheirOwn()
    {
        var clashes = PacketCatalog.All
            .Where(packet => packet.Roles != PacketRoles.Record)
            .GroupBy(packet => packet.Id)
            .Where(group => group.Count() > 1)
            .Select(group => string.Join(" and ", group.Select(packet => packet.Type.Name)));
        Assert.Empty(clashes);
    }

    [Fact]
    public void IdsAreTheChecksumsOfTheNames() =>
        Assert.Equal([10812, 42758, 17839, 49330],
            [CMGateRequest.PacketId, MCGateResult.PacketId, new CGHeartBeat().packetDefs, CGPayCouponRequest.PacketId]);

    [Fact]
    public void BodyIsIndexThenTaggedFieldsInDeclaredOrder()
    {
        var packet = new MCGateResult { ip = "a", port = 5, eResult = MCGateResult.EResult.Success, packetIndex = 7 };
        Assert.Equal("07000000" + "7B0000000161" + "4101000005000000" + "DE00000001000000", Convert.ToHexString(packet.DoWrite()));
    }

    [Fact]
    public void DefaultsStayOffTheWireAndPresentRecordsOnIt()
    {
        Assert.Equal(4, new SkillInfo { skillCD = -0f }.DoWrite().Length);
        Assert.Equal(12, new SkillInfo { skillCD = float.NaN }.DoWrite().Length);

        // The lineup of this request exists from the start: tag, length 4 and its index.
        var request = new CGWorldBossChallengeRequest();
        Assert.Equal(16, request.DoWrite().Length);
        Assert.Equal(request.packetIndex + 1, request.heroList!.packetIndex);
    }

    [Fact]
    public void FieldsAreFoundInAnyOrderAndAnEndMarkStops()
    {
        var packet = new LCLoginResult();
        packet.DoRead(Body(9, 5, 77, 2, 3, -2, 1, 1), 0, 0);
        Assert.Equal((9u, 77, 3, LCLoginResult.EResult.Success), (packet.packetIndex, packet.iSessionArg, packet.iPartnerID, packet.eResult));
    }

    static byte[] Body(params int[] numbers)
    {
        var bytes = new byte[4 * numbers.Length];
        for (var i = 0; i < numbers.Length; i++)
            BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(4 * i), numbers[i]);
        return bytes;
    }
}
