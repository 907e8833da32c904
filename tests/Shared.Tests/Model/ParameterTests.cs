/*
 * Checks an avatar's parameter set and bag: which keys exist, how values convert and add up, and
 * how changes travel. A write on a server avatar is queued twice, for the client and for the
 * database, and each Take call hands over its queue and empties it. The tests carry those updates
 * by hand to a second avatar and compare both ends. Random sequences of changes cover the
 * transfer, fixed rows the limits of the number types.
 */
using CsCheck;
using Shared.Model;
using Shared.Net.Packets;

namespace Shared.Tests.Model;

public class ParameterTests
{
    [Theory]
    [InlineData("hs_16_5", 0x8E2F)]
    [InlineData("hsq_0", 0x05B2)]
    [InlineData("sskid_0", 0xE760)]
    [InlineData("hsqe_0", 0xCD86)]
    [InlineData("Rs0rc", 0x7F43)]
    [InlineData("msbr3", 0x7C0F)]
    [InlineData("cpped_212", 0x476A)]
    [InlineData("ptp_101", 0xAA7D)]
    [InlineData("frc_1", 0x818C)]
    [InlineData("mdscore", 0xD491)]
    [InlineData("pgp_7", null)]
    [InlineData("Medals", null)]
    public void The_avatar_knows_the_keys_of_the_wire(string name, int? key)
    {
        // Some parameters come from the tables: payment 7 brings pgp_7 while payment 8, with
        // another payType, brings none, and item 1099 brings Medals.
        var avatar = new Game(new()
        {
            Payment = [new() { id = 7, payType = 2 }, new() { id = 8, payType = 1 }],
            ItemParams = [new() { id = 1001, ParamDBName = "Gold" }, new() { id = 1099, ParamDBName = "Medals" }],
        }).Avatar();

        // Without a key in the row the lookup uses the index computed from the name; a given key
        // must lead to the same name by itself.
        Assert.Equal(name, avatar.mParamSet.GetParam(key ?? ParamNameDefs.GetIndex(name))?.m_name);
        // Item 1001 also names Gold, which must not change its 64-bit type.
        Assert.Equal(EParamType.ParamType_Int64, avatar.mParamSet.GetParam("Gold")?.m_type);
        Assert.False(avatar.IsParamRegisterred("pgp_8"));
    }

    /// <summary>"pvec" shares its key with a parameter of heroes; slot names occur in updates before any hero object exists.</summary>
    [Theory]
    [InlineData("pvec")]
    [InlineData("wp_5")]
    [InlineData("emp_0")]
    public void Pushed_keys_can_be_named(string name) => Assert.Equal(name, ParamNameDefs.GetDef(ParamNameDefs.GetIndex(name)));

    /// <summary>
    /// Several rounds of random writes go to one avatar, and after each round its queues are
    /// carried to a client and to a dictionary that plays the database. At the end all copies must
    /// agree.
    /// </summary>
    [Fact]
    public void Server_changes_reach_the_client_and_the_database()
    {
        var game = new Game();
        var names = game.Avatar().mParamSet.Parameters.Select(parameter => parameter.m_name).ToArray();
        // The fixed 0, "" and "5" come up often enough to hit defaults, resets and repeated
        // values, which wide random ranges would rarely do.
        var value = Gen.OneOf(Gen.Int.Select(number => (object)number), Gen.Long.Select(number => (object)number), Gen.String.Select(text => (object)text), Gen.OneOf<object>(0, "", "5"));

        Gen.Select(Gen.OneOf(names), value).List[1, 30].List[1, 4].Sample(rounds =>
        {
            var (server, client, restored) = (game.Avatar(), game.Avatar(), game.Avatar());
            // Kept across rounds, because TakeUnsaved gives just what changed since the last call;
            // a later text replaces the earlier one.
            var database = new Dictionary<string, string>();
            foreach (var round in rounds)
            {
                foreach (var (name, written) in round)
                    server.SetParamValue(name, written, false);
                foreach (var update in server.mParamSet.TakeClientUpdates())
                    client.SetParamValue(update.paramHash, update.paramValue, true);
                foreach (var (name, text) in server.mParamSet.TakeUnsaved())
                    database[name] = text;
            }

            restored.mParamSet.Load(database);
            // Taking must have emptied both queues, and loading from the database must not count
            // as a change to be saved again.
            Assert.Empty(server.mParamSet.TakeClientUpdates());
            Assert.Empty(server.mParamSet.TakeUnsaved());
            Assert.Empty(restored.mParamSet.TakeUnsaved());
            foreach (var parameter in server.mParamSet.Parameters)
            {
                // A parameter that is not synced must have stayed at its default on the client, so
                // it is compared with a fresh one of the same type.
                Assert.Equal(parameter.m_bNeedSyncToClient ? Typed(parameter) : Typed(new("", parameter.m_type, true, true)), Typed(client.mParamSet.GetParam(parameter.nameHash)!));
                if (parameter.m_bDBData)
                    Assert.Equal(Typed(parameter), Typed(restored.mParamSet.GetParam(parameter.nameHash)!));
            }
        }, iter: 200);
    }

    /// <summary>
    /// Compares by declared type, so two texts that stand for the same number count as equal.
    /// </summary>
    static object Typed(CParamBase parameter) => parameter.m_type switch
    {
        EParamType.ParamType_Int => parameter.getIntValue(),
        EParamType.ParamType_Int64 => parameter.getInt64Value(),
        _ => parameter.getStringValue(),
    };

    /// <summary>
    /// Level goes out although it is 0, the login name stays behind, and the order is not that of
    /// the writes. The full list also uses up the pending updates, so nothing is sent twice.
    /// </summary>
    [Fact]
    public void A_new_client_is_told_everything_once()
    {
        var server = new Game().Avatar();
        server.Level = 0;
        server.AvatarName = "Ann";
        server.SetParamValue("un", "login name", false);

        Assert.Equal(["Ann", "0"], server.mParamSet.TakeAllForClient().Select(update => update.paramValue));
        Assert.Empty(server.mParamSet.TakeClientUpdates());
    }

    [Fact]
    public void A_hook_hears_of_changes_to_save()
    {
        var avatar = new Game().Avatar();
        var log = new List<string>();
        // The hook receives the key, not the name, and must be registered before the writes it is
        // to report.
        avatar.mParamSet.RegistSaveFunc(key => log.Add(ParamNameDefs.GetDef(key)));

        avatar.Level = 2;
        avatar.realtimeScore = 5;
        avatar.DeviceToken = "token";
        Assert.Equal(["Lv", "sc", "dt"], log);
    }

    /// <summary>
    /// Sums stop at the type's limit: Energy 2,147,483,000 + 1,000 would pass int.MaxValue and ends
    /// there. With zeroProtect 5 - 7 gives 0, without it -2. Adding int.MaxValue to 7 Gold leaves
    /// 7.
    /// </summary>
    [Theory]
    [InlineData("Gold", 3_000_000_000, 5, false, 3_000_000_005)]
    [InlineData("Gold", 3_000_000_000, -3_000_000_001, true, 0)]
    [InlineData("Gold", long.MaxValue, 5, true, long.MaxValue)]
    [InlineData("Gold", 7, int.MaxValue, true, 7)]
    [InlineData("Energy", 2_147_483_000, 1000, true, int.MaxValue)]
    [InlineData("Energy", 5, -7, true, 0)]
    [InlineData("Energy", 5, -7, false, -2)]
    public void Amounts_neither_wrap_nor_shrink(string name, long held, long added, bool zeroProtect, long expected)
    {
        var avatar = new Game().Avatar();
        avatar.SetParamValue(name, held, false);
        avatar.AddParamValue(name, added, zeroProtect);

        Assert.Equal(expected, avatar.GetInt64ParamValue(name));
        // Reading a 64-bit amount as int clamps it, so 3,000,000,005 reads as 2,147,483,647 and
        // does not wrap to a negative number.
        Assert.Equal((int)Math.Clamp(expected, int.MinValue, int.MaxValue), avatar.GetIntParamValue(name));
    }

    /// <summary>
    /// Text that is no whole number is kept as written but reads as 0 through int and -1 through
    /// long, while empty text gives -1 for both. An unknown name ignores the write and reads as 0,
    /// 0 and "Invalid Param".
    /// </summary>
    [Theory]
    [InlineData("Lv", "12", 12, 12, "12")]
    [InlineData("Lv", "1.5", 0, -1, "1.5")]
    [InlineData("a", "", -1, -1, "")]
    [InlineData("a", "x", 0, -1, "x")]
    [InlineData("unknown", "5", 0, 0, "Invalid Param")]
    public void Reads_convert_and_never_fail(string name, string text, int asInt, long asLong, string asText)
    {
        var avatar = new Game().Avatar();
        avatar.SetParamValue(name, text, false);
        Assert.Equal((asInt, asLong, asText), (avatar.GetIntParamValue(name), avatar.GetInt64ParamValue(name), avatar.GetStringParamValue(name)));
    }

    /// <summary>
    /// A dictionary models the bag. Updates are sent after some changes and not after others, so
    /// one update often has to carry several changes to the same item.
    /// </summary>
    [Fact]
    public void Bag_changes_reach_the_client()
    {
        var game = new Game();
        Gen.Select(Gen.Int[1, 4], Gen.Int[-3, 5], Gen.Bool).List[0, 30].Sample(changes =>
        {
            var (server, client) = (game.Avatar().BagComponent, game.Avatar().BagComponent);
            var expected = new Dictionary<int, int>();
            foreach (var (item, count, send) in changes)
            {
                var held = expected.GetValueOrDefault(item);
                // A removal beyond what is held must return false and leave the count alone: with
                // 2 held, -3 is refused and 2 remain. A count of 0 goes through AddItemByNum and
                // succeeds.
                Assert.Equal(held + count >= 0, count < 0 ? server.RemoveItemByNum(item, -count) : server.AddItemByNum(item, count));
                expected[item] = held + count >= 0 ? held + count : held;
                if (send)
                    client.OnReceiveBagUpdateNotify(server.TakeClientUpdates());
            }

            client.OnReceiveBagUpdateNotify(server.TakeClientUpdates());
            // An item used up to 0 must have no cell on the client. Both sides are sorted because
            // the order of cells is not under test.
            Assert.Equal(expected.Where(item => item.Value > 0).OrderBy(item => item.Key), client.AllCells().ToDictionary(cell => cell.ContentID, cell => cell.ItemCount).OrderBy(item => item.Key));
            Assert.Empty(server.TakeClientUpdates().bags);
        }, iter: 300);
    }

    /// <summary>
    /// Item 5 arrives without a count, which leaves it at the default 0, so the client must not
    /// show it.
    /// </summary>
    [Fact]
    public void A_bag_record_without_items_makes_no_cell()
    {
        var bag = new Game().Avatar().BagComponent;
        bag.OnReceiveBagUpdateNotify(new() { bags = [new BagItemInfo { itemID = "5" }, new BagItemInfo { itemID = "6", itemCount = 2 }] });
        Assert.Equal("6", Assert.Single(bag.AllCells()).ItemID);
    }
}
