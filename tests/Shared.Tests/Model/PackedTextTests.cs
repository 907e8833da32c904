/*
 * Checks how an avatar reads and rewrites parameters that pack a whole list into one text. Each
 * test stores text through SetParamValue or the avatar's own writers, then compares the typed
 * readers or the stored text. A table of damaged texts fixes exact results, random texts look for
 * exceptions, and the last test follows lists and dictionaries through repeated changes. Avatars
 * are made anew for each case; the game tables are shared.
 */
using System.Collections;
using System.Globalization;
using CsCheck;
using Shared.Model;
using Shared.Tables;

namespace Shared.Tests.Model;

public class PackedTextTests
{
    /// <summary>
    /// The ddata row leans on these two ids: its piece 9,1,1 has three fields, but there is no
    /// dungeon 9 here, and just 3,7,1 comes out.
    /// </summary>
    static readonly Game Game = new(new() { EndlessDoungon = [new() { id = 3 }, new() { id = 4 }] });

    /// <summary>What each reader makes of a text, damaged pieces included.</summary>
    public static TheoryData<string, string, Func<AAvatarClient, object>, string> Texts => new()
    {
        { "hsq_0", "101:5,,102:6:1:2,103", avatar => avatar.GetHeroesSkillsQueue(0).Select(AAvatarCommon.HeroSkillQueueToString), "101:5:0:0 102:6:1:2" },
        { "hsq_0", "1", avatar => avatar.GetHeroesSkillsQueue(0), "" },
        { "pls", "7:1000:2,x,,8:1,9:1:1:1,7:2000:3", avatar => avatar.OnGetPayLimits(), "[7, (2000, 3)]" },
        { "mlmt", "7:1,8:2,7:3,9", avatar => avatar.MonthlyLimit, "[7, 4] [8, 2]" },
        { "thlh", "7=100,7=50,8=-3,9", avatar => avatar.dYuanZhengHeroLastHps, "[7, 100] [8, 0]" },
        { "thlcd", "7:1-5|2-x|3,0:1-1,8", avatar => avatar.dYuanZhengHeroLastCds[7], "[1, 5] [2, 0]" },
        { "yzpaths", "1:2,3|5|13:4|20:5", avatar => avatar.lYuanzhengPath, "1 13" },
        { "yzpaths", "1:2,3|13:4", avatar => avatar.dYuanzhengPaths[1], "2 3" },
        { "yzce", "5,,6", avatar => avatar.lYuanzhengClearedEnemies, "5 6" },
        { "ddata", "3,7,1::2|4,7|9,1,1", avatar => avatar.dDungeonDatas.Values, "3,7,1" },
        { "aact", "3-a:1|4-kills:-3,x|5", avatar => avatar.GetActivity4Param("kills"), "-3" },
        { "tms", "", avatar => avatar.lTowerMonsters, "" },
        { "smrs", "", avatar => avatar.lSoulMineRewards, "-1" },
        { "ugct", "03,12", avatar => new[] { 3, 12, 2, 0 }.Select(avatar.OnDetectedGiftCodeType), "True True False True" },
        { "Rs0", "101:5:0,102:1,103:1:2,104:1:1", avatar => avatar.randomShopComponent.OnGetShopCellsByShopType(ERandomShopType.NormalShop).Select(cell => (cell.goodID, cell.bSellOut)), "(101, False) (103, False) (104, True)" },
    };

    /// <summary>
    /// The rows pin what each format does with gaps and duplicates. hsq_0 fills missing trailing
    /// fields with 0 but drops a lone 103, mlmt adds duplicates up (7:1 and 7:3 give 4), pls keeps
    /// the later 7:2000:3, and thlh keeps 100 over the later 50 and lifts -3 to 0.
    /// </summary>
    [Theory]
    [MemberData(nameof(Texts))]
    public void Readers_skip_what_is_damaged(string name, string text, Func<AAvatarClient, object> read, string expected)
    {
        var avatar = Game.Avatar();
        avatar.SetParamValue(name, text, false);
        var result = read(avatar);
        // Sequences are joined with one space, so an empty one equals ""; a single value is
        // formatted without regard to the machine's culture.
        Assert.Equal(expected, result is IEnumerable items ? string.Join(' ', items.Cast<object>()) : Convert.ToString(result, CultureInfo.InvariantCulture));
    }

    /// <summary>
    /// The letters are digits, separators of the formats and x as junk, so many samples come close
    /// to valid text. An exception in any call below fails the sample.
    /// </summary>
    [Fact]
    public void No_text_stops_a_reader_or_writer() =>
        Gen.Select(Gen.Char["0123456789-,:|=x "].Array[0, 25], Gen.Int).Sample((letters, id) =>
        {
            var avatar = Game.Avatar();
            foreach (var name in new[] { "hsq_0", "pls", "mlmt", "thlh", "thlcd", "yzpaths", "yzce", "ddata", "aact", "ldebt", "ldr", "getitemc", "rltr", "Rs0" })
                avatar.SetParamValue(name, new string(letters), false);

            // The writers run on top of the damaged text, so each has to cope with what is already
            // there before its own entry can be read back.
            avatar.OnAddPayLimits(id);
            avatar.AddMonthlyLimit(id, 1);
            avatar.SetYuanZhengHeroLastHp([new(id, 5)]);
            avatar.OnSetYuanzhengLastCds(avatar.dYuanZhengHeroLastCds);
            avatar.SaveDungeonDatas(avatar.dDungeonDatas);
            avatar.SetActivity4Param("kills", id);
            avatar.OnAddLoginDailyRecords(5);
            avatar.AddToParamDictionary("getitemc", id, 2);
            avatar.AddLoginTaskRewardReceived(id);
            avatar.randomShopComponent.OnSetShopCellSellOut(ERandomShopType.NormalShop, id);
            _ = (avatar.GetHeroesSkillsQueue(0), avatar.lYuanzhengPath, avatar.lYuanzhengClearedEnemies, avatar.LastDailyEnergyBottleSecond);

            Assert.Equal((id, 5, true), (avatar.GetActivity4Param("kills"), avatar.dYuanZhengHeroLastHps[id], avatar.CheckLoginTaskRewardReceived(id)));
            Assert.True(avatar.OnGetPayLimits().ContainsKey(id) && avatar.MonthlyLimit.ContainsKey(id));
        });

    /// <summary>
    /// 7 and 1 are also digits of 17, so a search by substring would take them for present too
    /// early, or cut 17 apart on deletion.
    /// </summary>
    [Fact]
    public void Lists_change_by_whole_ids()
    {
        var avatar = Game.Avatar();
        foreach (var id in new[] { 17, 7, 7, 1 })
            avatar.OnAddBoughtMontlyCards(id);
        // The second 7 is not stored, and the empty piece before the leading comma is not counted.
        Assert.Equal((",17,7,1", 3), (avatar.GetStringParamValue("bmc"), avatar.GetAllBoughtMonthlyCardsCount()));

        avatar.DeleteToParamList("bmc", 7);
        Assert.Equal([true, false, true], new[] { 17, 7, 1 }.Select(id => avatar.CheckParamList("bmc", id)));

        avatar.AddSoulMineReward(5);
        avatar.AddSoulMineReward(5);
        avatar.OnUnlockHeadBorder("Gold");
        avatar.OnUnlockHeadBorder("Gold");
        Assert.Equal(("5", "Gold"), (avatar.GetStringParamValue("smrs"), avatar.GetStringParamValue("ubs")));

        // The second amount for 9 is added in place, 1 + 4 = 5, and 9 stays ahead of 8; a missing
        // key reads 0.
        avatar.AddToParamDictionary("getitemc", 9, 1);
        avatar.AddToParamDictionary("getitemc", 8, 2);
        avatar.AddToParamDictionary("getitemc", 9, 4);
        Assert.Equal(("9=5,8=2", 5, 0), (avatar.GetStringParamValue("getitemc"), avatar.GetParamDictionaryValue("getitemc", 9), avatar.GetParamDictionaryValue("getitemc", 1)));
    }
}
