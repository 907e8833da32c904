using Client.Api;
using Game.Tests.Server;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Tools.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class ItemSourceTests : IDisposable
{
    const int Ticket = 110128;

    readonly string content = Directory.CreateTempSubdirectory("sources").FullName;
    readonly GameTables before = GameTables.Current;
    readonly PanelScreen screen = new();

    public ItemSourceTests()
    {
        ApiDateTime.Clock = StandingTime.Clock();
        foreach (var file in new[] { "tables", "texts" }.SelectMany(folder => Directory.GetFiles(Path.Combine(TestContent.Project, "content", folder), "*.tsv", SearchOption.AllDirectories)))
        {
            var copy = Path.Combine(content, Path.GetRelativePath(Path.Combine(TestContent.Project, "content"), file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }

        // The real farms and shops bring the same item, on other days.
        foreach (var source in new[] { "PVEStageFarm*.tsv", "RandomShop.tsv" }.SelectMany(files => Directory.GetFiles(Path.Combine(content, "tables"), files)))
            File.WriteAllLines(source, [.. File.ReadLines(source).SkipWhile(static line => line.StartsWith('#')).Take(2)]);

        // So do the real harder stages.
        var stages = Path.Combine(content, "tables", "PVEStage.tsv");
        File.WriteAllLines(stages, [.. File.ReadLines(stages).Where(static line => line[0] is not ('2' or '3'))]);
    }

    /// <summary>Adds a row with these cells, as COLUMN=VALUE.</summary>
    void Add(string table, params string[] cells)
    {
        var path = Path.Combine(content, "tables", $"{table}.tsv");
        var columns = File.ReadLines(path).First().Split('\t');
        File.AppendAllText(path, '\n' + string.Join('\t', columns.Select(column => cells.FirstOrDefault(cell => cell.StartsWith(column + '='))?[(column.Length + 1)..])));
    }

    [Fact]
    public void Leads_first_to_what_is_open()
    {
        var today = ApiDateTime.NowDayOfWeek;
        var otherDays = string.Join(',', Enumerable.Range(1, 7).Where(day => day != today));
        Add("PVEStage", "ID=200100", "ChapterI=100", "StageType=2", "StageId=1", "StageGroup=1", $"DropItem={Ticket}:1:0:0");
        Add("PVEStage", "ID=200101", "ChapterI=100", "StageType=2", "StageId=2", "StageGroup=2", $"DropItem={Ticket}:1:0:0");
        Add("PVEStageFarm", "ID=1", "farmType=1", "difficulty=1", $"validTimes={otherDays}", $"reward={Ticket}");
        Add("PVEStageFarm", "ID=2", "farmType=1", "difficulty=1", $"validTimes={today}", $"reward={Ticket}");
        Add("PVEStageFarm", "ID=3", "farmType=2", "difficulty=1", $"validTimes={otherDays}", $"extraRewards={Ticket}:1");
        Add("PVEStageFarm", "ID=4", "farmType=2", "difficulty=50", $"validTimes={today}", $"reward={Ticket}");
        Add("PVEStageFarmEndless", "ID=1", "farmType=3", "difficulty=50", $"validTimes={today}", $"reward={Ticket}");
        Add("RandomShop", "ID=99999", $"itemID={Ticket}", "sellCount=1", "shopType=1");
        Add("RandomShop", "ID=99997", $"itemID={Ticket}", "sellCount=1", "sellVipLevel=4", "shopType=3");
        Add("RandomShop", "ID=99998", $"itemID={Ticket}", "sellCount=1", "sellLevel=50", "shopType=5");
        LookUp();
        const string Closed = " (Not open yet)";
        Assert.Equal(["Farm", "Quay shop", "Quests", $"Adventure 1-2, hard{Closed}", "Farm (Not open today)", $"Farm{Closed}", $"Heart shop{Closed}", $"Supply shop{Closed}", $"Arena{Closed}"], Shown());

        // The harder stages open with all stars of the chapter.
        var chapter = GameTables.Current.PVEStage.Where(static stage => stage.ChapterI == 100 && stage.StageType == 1).Select(static stage => stage.ID).ToArray();
        Win(chapter[1..]);
        Assert.Equal("Farm", Shown()[0]);
        Win(chapter);
        Assert.Equal(["Adventure 1-2, hard", "Farm", "Quay shop"], Shown()[..3]);

        // What was bought is on no shelf any more.
        AClientApis.myAvatar!.randomShopComponent.OnSave(ERandomShopType.NormalShop, [new(99999, 1, true)]);
        Panel.Refresh();
        Assert.Equal(["Adventure 1-2, hard", "Farm", "Quests", "Quay shop"], Shown()[..4]);
    }

    [Fact]
    public void Forgets_a_patch_that_has_grown_other_goods()
    {
        var today = $"validTimes={ApiDateTime.NowDayOfWeek}";
        Add("PVEStageFarm", "ID=1", "farmType=2", "difficulty=1", today, $"reward={Ticket}");
        Add("PVEStageFarm", "ID=2", "farmType=2", "difficulty=2", today, "ParentStageID=1", "reward=100001");
        Add("PVEStageFarm", "ID=3", "farmType=2", "difficulty=3", today, "ParentStageID=2", "reward=100001");
        LookUp();
        Win(1);
        Assert.Contains("Farm", Shown());

        // It shows the level to win next, and only the one before.
        Win(2);
        Assert.DoesNotContain("Farm", Shown());
    }

    UI_CommonItemDetails Panel => screen.Windows.GetUIScript<UI_CommonItemDetails>()!;

    void LookUp()
    {
        GameTables.Publish(TableContent.Load(content));
        LanguageManager.ChangeLanguage(LanguageManager.English);
        AClientApis.SetOffLineAvatarDate();
        AClientApis.myAvatar!.Level = 9;
        AClientApis.myAvatar.randomShopComponent.OnSave(ERandomShopType.NormalShop, [new(99999, 1, false)]);
        GameCommon.OpenItemDetails(Ticket);
        screen.Step(2);
    }

    void Win(params int[] levels)
    {
        AClientApis.myAvatar!.OnLevelUpdate(levels.Select(static level => new PktLevelInfo { levelID = level, levelStar = 3 }), GCLevelInfoUpdate.EOp.Update);
        Panel.Refresh();
    }

    string[] Shown() => [.. Panel.Node.AllBelow<UI_ItemGetPath>(inactiveToo: false).Select(static way => way.tiptext.Text + (way.notopenTip.Node.Active ? $" ({way.notopenTipText.Text})" : ""))];

    public void Dispose()
    {
        screen.Dispose();
        ApiDateTime.Clock = new(TimeProvider.System);
        AClientApis.myAvatar = null;
        LanguageManager.ClearAll();
        GameTables.Publish(before);
        Directory.Delete(content, recursive: true);
    }
}
