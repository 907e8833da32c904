using Client.Api;
using Client.Ui.Pve;
using Client.Ui.Pve.Map;
using Game.Tests.App;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class SeaTests
{
    [Fact]
    public void The_list_of_stages_hides_no_stage_and_bares_no_edge_of_the_sea()
    {
        const float ListWidth = 482, HalfAScreen = 667;
        using var game = new TestGame().Start();
        game.EnterCity();
        UIManager.Instance.Open<UI_PveMainMap>(UITYPE.UI_PveMainMap, static map => map.SetMapStageType(StageMapType.PveStage, -1, -1, StageType.Explore));
        game.Until(static () => Map.curStageMapType == StageMapType.PveStage && !Map.dragMap.animationMove);

        var (drag, picture) = (Map.dragMap, Map.dragMap.Target);
        drag.Cover = ListWidth;
        foreach (var lantern in Map.world.stageLanterns.Where(static lantern => lantern.Node.ActiveInTree))
        {
            drag.Move(lantern.Node, isclampX: true, offset: 0.35f);
            game.Until(() => !drag.animationMove);
            Assert.InRange(lantern.Node.WorldPosition.X, -HalfAScreen, HalfAScreen - ListWidth);
            Assert.True(picture.Position.X + picture.Rect!.Size.X / 2 >= HalfAScreen - 1, $"{lantern.Row?.ID} bares the edge");
        }
    }

    [Fact]
    public void A_chapter_that_opens_with_a_level_calls_the_player_to_its_sea()
    {
        const int Won = 102107, Next = 103102;
        using var game = new TestGame().Start();
        game.EnterCity();
        var avatar = AClientApis.myAvatar!;
        var past = GameTables.Current.PVEStage.Where(static stage => stage.StageType == (int)StageType.Explore && stage.ID <= Won);
        avatar.OnLevelUpdate([.. past.Select(static stage => new PktLevelInfo { levelID = stage.ID, levelStar = 3 })], GCLevelInfoUpdate.EOp.Update);
        avatar.SetParamValue(ParamNameDefs.Level, 15, false);
        UIManager.Instance.Open<UI_PveMainMap>(UITYPE.UI_PveMainMap, static map => map.SetMapStageType(StageMapType.PveStage, -1, -1, StageType.Explore));
        game.Until(static () => Map.curStageMapType == StageMapType.PveStage && !Map.dragMap.animationMove);
        Assert.True(Map.world.PlaceOf(Won)!.ActiveInTree);

        avatar.SetParamValue(ParamNameDefs.Level, 16, false);
        Map.Refresh();
        Assert.True(Map.world.PlaceOf(Next)!.ActiveInTree);
    }

    static UI_PveMainMap Map => UIManager.Instance.GetUIScript<UI_PveMainMap>(UITYPE.UI_PveMainMap)!;
}
