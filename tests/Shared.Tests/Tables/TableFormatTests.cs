using System.Text;
using Shared.Tables;
using Xunit;

namespace Shared.Tests.Tables;

public class TableFormatTests
{
    /// <summary>Row count, index count, tag, then the rows.</summary>
    static byte[] File(string tag, int rows, string cells) =>
        [.. BitConverter.GetBytes(rows), 0, 0, 0, 0, 32, 0, 0, 0, .. Encoding.ASCII.GetBytes(tag), .. Convert.FromHexString(cells.Replace(" ", ""))];

    [Fact]
    public void Rows_are_read_back_to_back_and_found_by_id()
    {
        var table = ZOR_Table_BattleConfig.Read(File(ZOR_Table_BattleConfig.FILE_MD5_CODE, 2,
            "07000000 01000000 61 03000000 313530 00000000" +
            "01000000 FFFFFFFF 01000000 62 00000000" +
            "AA"));

        Assert.Equal([7, 1], table.Select(row => row.Id));
        Assert.Equal(("a", "150"), (table.GetElement(7)!.Key, table.GetElement(7)!.Value));
        Assert.Null(table.GetElement(2));
    }

    [Fact]
    public void Sets_are_built_from_a_few_rows()
    {
        var tables = new GameTables { HeroBase = [new() { Id = 10001, SkillList = [1, 2], MaxHp = "hero_lv*10" }] };

        Assert.Equal("hero_lv*10", tables.HeroBase.GetElement(10001)!.GetText("MaxHp"));
        Assert.Null(tables.HeroBase.GetElement(10001)!.GetText("maxhp"));
        Assert.Empty(tables.PVEStage);
    }
}
