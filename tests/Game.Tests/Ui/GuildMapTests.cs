using Client.Api;
using Client.Modules;
using Client.Ui.Pve;
using Client.Ui.Pve.Map;
using Client.Ui.Social;
using Game.Tests.App;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class GuildMapTests
{
    [Fact]
    public void The_guilds_sea_shows_how_far_its_members_have_come_and_then_makes_room_for_the_story()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.CurGuildID, "g1", false);
        DataManager.Instance.pveStageData.guildLevelInfo = new GCGuildLevelInfo { levelID = 500102 };
        UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.GuildStage, -1, -1, StageType.Explore));
        game.Until(static () => Map.stages.currentSeleciton is not null);
        Assert.Equal(
            [LanternLight.Won, LanternLight.Won, LanternLight.Next, LanternLight.Dark],
            Map.world.stageLanterns.Where(static lantern => lantern.Node.ActiveInTree).Take(4).Select(static lantern => lantern.Light));
        Assert.Equal(500102, Map.stages.currentSeleciton!.cuttentStageId);
        Assert.False(Map.secondaryLineRoot.Node.ActiveInTree);

        Map.Pop();
        UIManager.Instance.OpenUIWindow(UITYPE.UI_PveMainMap);
        game.Until(static () => Map.curStageMapType == StageMapType.PveStage);
        Assert.True(Map.secondaryLineRoot.Node.ActiveInTree);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_shares_of_both_guilds_in_a_duel_make_a_whole()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        var row = UIManager.Instance.Open<UI_TradeUnionProcessors>()!.Node.AllBelow<UI_GuildActivityPanel>().Single().recordItemPrefab.New();
        foreach (var (won, lost, shares) in new[] { (3, 1, "75% 25%"), (1, 7, "12% 88%"), (5, 3, "62% 38%"), (0, 0, "0% 0%") })
        {
            row.SetData(new() { myWinCount = won, targetWinCount = lost });
            Assert.Equal(shares, $"{row.victory.Text} {row.fail.Text}");
        }
    }

    static UI_PveMainMap Map => UIManager.Instance.GetUIScript<UI_PveMainMap>()!;
}
