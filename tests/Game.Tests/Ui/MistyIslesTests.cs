using Client.Api;
using Client.Ui.Expedition;
using Engine.Ui;
using Game.Tests.Api;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class MistyIslesTests
{
    [Fact]
    public void A_new_page_is_shown_once_and_then_the_place_that_the_player_looked_at_last()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Explorer");
        var pages = GameTables.Current.ExploreData.ToLookup(static cell => cell.y);
        client.Server.Do(() => client.Server.World.Change(client.Server.World.Online.First(), player =>
        {
            foreach (var cell in pages[1])
                player.Explored.Put(new() { dataID = cell.ID, isThrough = 1 });
        }));
        client.Expect(UEvents.ExploreUpdateInformEvent, _ => AClientApis.myAvatar!.ExploreCanEnterPage(2));
        UI_ExploreGrid.LastSelectGrid = UI_ExploreGrid.LastBattleGrid = pages[1].Last().ID;

        Open();
        Assert.Contains(pages[2], static cell => cell.ID == UI_ExploreGrid.LastSelectGrid);
        var chosen = UI_ExploreGrid.LastSelectGrid = pages[2].Last().ID;
        Open();
        Assert.Equal(chosen, UI_ExploreGrid.LastSelectGrid);

        void Open()
        {
            var target = screen.Windows.Open<UI_ExploreGrid>()!.target;
            screen.Step();
            var first = target.Position;
            screen.Step(2);
            Assert.Equal(first, target.Position);
            screen.Windows.CloseUI(UITYPE.UI_ExploreGrid);
            screen.Step(30);
        }
    }

    [Fact]
    public void A_new_VIP_level_makes_room_for_crews_at_once()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Patron");
        var panel = screen.Windows.Open<UI_ExploreGrid>()!;
        screen.Step(3);
        Assert.Contains(panel.exploreGridInfos, static slot => slot.notUnlockImage.Active);
        Assert.All(panel.exploreGridInfos, AnswersUnlessFree);

        client.Server.Do(() => client.Server.World.Change(client.Server.World.Online.First(), static player => player.AddVipExp(GameTables.Current.VIPData.Max(static row => row.vipExp))));
        client.Expect(UEvents.ResourcesUpdateEvent, static _ => AClientApis.myAvatar!.VipLevel > 0);
        Assert.DoesNotContain(panel.exploreGridInfos, static slot => slot.notUnlockImage.Active);
        Assert.All(panel.exploreGridInfos, AnswersUnlessFree);

        static void AnswersUnlessFree(UI_ExploreGridInfo slot) => Assert.Equal(!slot.openText.Active, slot.Node.Get<Button>()!.Interactable);
    }
}
