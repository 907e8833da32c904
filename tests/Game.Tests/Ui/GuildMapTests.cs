/*
 * Checks what the client shows of a guild: its sea on the map, the question before leaving and the
 * shares in a duel. Each test starts a game of its own, enters the city and writes the guild's
 * state straight into the client's data instead of founding a guild. It then opens a window and
 * reads its texts or nodes. The two map tests reach the window through Map, and they set the
 * guild's id before the map opens on the guild's sea.
 */
using Client.Api;
using Client.Modules;
using Client.Ui.Pve;
using Client.Ui.Pve.Map;
using Client.Ui.Social;
using Game.Tests.App;
using Microsoft.Xna.Framework;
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
        // The guild stands at 500102. Two lanterns count as won, the third is next and the fourth
        // stays dark, and the map must choose 500102 by itself.
        DataManager.Instance.pveStageData.guildLevelInfo = new GCGuildLevelInfo { levelID = 500102 };
        UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.GuildStage, -1, -1, StageType.Explore));
        game.Until(static () => Map.stages.currentSeleciton is not null);
        Assert.Equal(
            [LanternLight.Won, LanternLight.Won, LanternLight.Next, LanternLight.Dark],
            Map.world.stageLanterns.Where(static lantern => lantern.Node.ActiveInTree).Take(4).Select(static lantern => lantern.Light));
        Assert.Equal(500102, Map.stages.currentSeleciton!.cuttentStageId);
        Assert.False(Map.secondaryLineRoot.Node.ActiveInTree);

        Map.Pop();
        // Opened without a stage type this time, so the map must have dropped the guild's sea and
        // shows the story with its secondary line again.
        UIManager.Instance.OpenUIWindow(UITYPE.UI_PveMainMap);
        game.Until(static () => Map.curStageMapType == StageMapType.PveStage);
        Assert.True(Map.secondaryLineRoot.Node.ActiveInTree);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_next_fight_of_a_chapter_can_be_seen_after_the_guilds_sea_which_has_no_chests()
    {
        const int Next = 100105;
        using var game = new TestGame().Start();
        game.EnterCity();
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.CurGuildID, "g1", false);
        // Range starts at 100100 and has five entries, so 100100 to 100104 are won with three
        // stars and 100105 is the next fight.
        AClientApis.myAvatar.OnLevelUpdate([.. Enumerable.Range(100100, Next - 100100).Select(static stage => new PktLevelInfo { levelID = stage, levelStar = 3 })], GCLevelInfoUpdate.EOp.Update);
        // The guild's sea comes first on purpose: the chapter must lay out its list correctly
        // after a map without chests.
        UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.GuildStage, -1, -1, StageType.Explore));
        game.Until(static () => Map.stages.currentSeleciton is not null);
        game.Step(10);
        Map.stages.EnterPveStage(100, StageMapType.PveStage, StageType.Explore);
        game.Step(10);
        Assert.Equal(Next, Map.stages.currentSeleciton!.cuttentStageId);

        // Both corners are brought into the same space by their nodes' World matrices. Y grows
        // upwards here, so the lower edge of the item may not lie under that of the list.
        var (item, list) = (Map.stages.currentSeleciton!.Node.Rect!, Map.stages.scrollView.Node.Rect!);
        Assert.True(Vector2.Transform(item.Min, item.Node.World).Y >= Vector2.Transform(list.Min, list.Node.World).Y, "It lies below the edge of the list");
    }

    [Fact]
    public void Whoever_is_the_last_in_a_guild_hears_before_leaving_that_it_ends()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.CurGuildID, "g1", false);
        AClientApis.myAvatar.myGuildInfo = new() { guildID = "g1" };
        var profile = UIManager.Instance.Open<UI_PersonalInfoProcessors>()!;
        game.Step(2);
        // With two members the plain question comes, with one the question that tells of the
        // guild's end. The window stays open, so it must read the count at the click.
        foreach (var (members, question) in new[] { (2, "QuitGuild"), (1, "QuitGuildLast") })
        {
            AClientApis.myAvatar.myGuildInfo = new() { guildID = "g1", mateCount = members };
            profile.quitGuildButton.Click();
            game.Step(2);
            Assert.Equal(LanguageManager.GetValue(question), UIManager.Instance.GetUIScript<UI_SecondConfirm>()!.Content.Text);
            // Closed so that the next round reads a newly opened question.
            UIManager.Instance.CloseUI(UITYPE.UI_SecondConfirm);
        }
    }

    [Fact]
    public void The_shares_of_both_guilds_in_a_duel_make_a_whole()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        var row = UIManager.Instance.Open<UI_TradeUnionProcessors>()!.Node.AllBelow<UI_GuildActivityPanel>().Single().recordItemPrefab.New();
        // One win in eight is 12.5% and seven losses are 87.5%. They show as 12 and 88, for
        // cutting both down would give 99. A duel without fights shows zero twice instead of
        // dividing by zero.
        foreach (var (won, lost, shares) in new[] { (3, 1, "75% 25%"), (1, 7, "12% 88%"), (5, 3, "62% 38%"), (0, 0, "0% 0%") })
        {
            row.SetData(new() { myWinCount = won, targetWinCount = lost });
            Assert.Equal(shares, $"{row.victory.Text} {row.fail.Text}");
        }
    }

    /// <summary>
    /// Looked up at each use, so it finds the map again after it has been closed and reopened.
    /// </summary>
    static UI_PveMainMap Map => UIManager.Instance.GetUIScript<UI_PveMainMap>()!;
}
