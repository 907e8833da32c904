/*
 * Checks that a table which fails to load leaves the good one in use: a single manager reads
 * through a delegate that the test switches from built files to three stray bytes.
 */
using Game.Tests.App;
using Server;
using Shared.Util;
using Testing;
using Xunit;

namespace Game.Tests.Server;

public sealed class TableReloadTests
{
    [Fact]
    public void A_damaged_table_does_not_take_the_place_of_a_good_one()
    {
        var log = new AOutput();
        log.RegistOutputDel((_, _) => { });
        var isDamaged = false;
        var tables = new ADataTableManager(file => isDamaged ? new MemoryStream([1, 2, 3]) : BuiltPackage.Open(file), log);
        Assert.True(tables.OnInit());
        Assert.True(tables.OnReloadDataTable("HeroBase"));

        isDamaged = true;
        Assert.False(tables.OnReloadDataTable("HeroBase"));
        Assert.False(tables.OnReloadDataTable("Treasures"));
        // HeroBase was refused a moment ago, so these rows can only come from the earlier load.
        Assert.NotEmpty(tables.Tables.HeroBase);
    }
}
