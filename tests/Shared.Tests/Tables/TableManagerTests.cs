/*
 * Runs TableManager on archives held in memory, once in the background through Start and once
 * directly through Initialize. The manager asks for files by name through a delegate that looks
 * into the files dictionary, so a test spoils or mends a table by changing an entry before the
 * next load.
 */
using Shared.Tables;

namespace Shared.Tests.Tables;

public class TableManagerTests
{
    /// <summary>
    /// The tables are empty but valid. xUnit makes a new instance for each test, so changes here
    /// don't reach the other test.
    /// </summary>
    readonly Dictionary<string, byte[]> files = GameTables.Kinds
        .Where(kind => kind.Schema.LoadedByClient)
        .ToDictionary(kind => $"tables/{kind.Schema.Name}.txt", kind => TableFile.Pack(kind.Schema, []));

    public TableManagerTests() => files["tables/RandomName.txt"] =
        TableFile.Pack(ZOR_Data_RandomName.Schema, [["1", "雷", "小灯", "Lantern", "Pip", "雷", "小燈"]]);

    [Fact]
    public async Task The_frame_loop_waits_until_texts_and_names_are_ready_too()
    {
        // Holds back the step after the tables, so the state must stay Loading however fast they
        // are read.
        using var textsMayGoOn = new ManualResetEventSlim();
        var manager = new TableManager(name => new MemoryStream(files[name]), tables => textsMayGoOn.Wait());

        manager.Start(systemLanguage: 10);
        Assert.Equal(TableLoadState.Loading, manager.State);
        textsMayGoOn.Set();
        while (manager.State == TableLoadState.Loading)
            await Task.Delay(1, TestContext.Current.CancellationToken);

        Assert.Equal(TableLoadState.Ready, manager.State);
        Assert.Equal(("Pip", "Lantern", null), (manager.Names!.GetFirstname(1), manager.Names.GetLastname(1), manager.Names.GetLastname(0)));
        Assert.Equal(82, manager.mDataTables.Count);
        Assert.False(manager.mDataTables.ContainsKey("ZOR_Table_Feast"));
    }

    [Fact]
    public void A_load_that_fails_names_every_table_and_can_be_tried_again()
    {
        var whole = new Dictionary<string, byte[]>(files);
        // Three ways to fail: the columns of another table, bytes that are no archive, and a
        // missing entry that makes the delegate itself throw.
        files["tables/SkillBase.txt"] = TableFile.Pack(ZOR_Data_SkillBuff.Schema, []);
        files["tables/Tower.txt"] = [1, 2, 3];
        files.Remove("tables/RandomName.txt");
        var manager = new TableManager(name => new MemoryStream(files[name]));

        manager.Initialize(systemLanguage: 6);
        Assert.Equal(TableLoadState.Failed, manager.State);
        Assert.Equal(["SkillBase", "RandomName", "Tower"], manager.Faults.Select(fault => fault.Table));
        // The 82 tables of a full load less the three that failed: the others are kept.
        Assert.Equal(79, manager.mDataTables.Count);

        files["tables/SkillBase.txt"] = whole["tables/SkillBase.txt"];
        files["tables/Tower.txt"] = whole["tables/Tower.txt"];
        files["tables/RandomName.txt"] = whole["tables/RandomName.txt"];
        manager.Initialize(systemLanguage: 6);
        Assert.Equal(TableLoadState.Ready, manager.State);
    }
}
