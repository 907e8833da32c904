/*
 * Feeds an avatar on the client with the updates a server would send and checks the state it keeps
 * from them. The tests cover levels, events, chat, chests, stages, exploring, the map and the
 * shops, and share nothing, since each builds its own Game and avatar. Most go through several
 * updates in a row, where a later expectation depends on what the earlier calls left behind, so
 * their order matters.
 */
using Shared.Net.Packets;
using Shared.Tables;

namespace Shared.Tests.Model;

public class AvatarClientTests
{
    [Fact]
    public void Lists_replace_update_or_delete_records()
    {
        var avatar = new Game().Avatar();
        // Level 3 must vanish with the Init that follows, which replaces the list instead of
        // adding to it.
        avatar.OnLevelUpdate([new() { levelID = 3 }], GCLevelInfoUpdate.EOp.Update);
        // Level 1 comes twice, and the later record with 2 stars wins.
        avatar.OnLevelUpdate([new() { levelID = 1, levelStar = 1 }, new() { levelID = 2 }, new() { levelID = 1, levelStar = 2 }], GCLevelInfoUpdate.EOp.Init);
        avatar.OnLevelUpdate([new() { levelID = 2, levelStar = 3 }], GCLevelInfoUpdate.EOp.Update);
        // Level 1 is still expected afterwards: for levels, Remove leaves the record in place,
        // unlike Delete for the events below.
        avatar.OnLevelUpdate([new() { levelID = 1 }], GCLevelInfoUpdate.EOp.Remove);
        Assert.Equal([(1, 2), (2, 3)], avatar.AllLevelInfo.Select(info => (info.levelID, info.levelStar)));

        avatar.OnPVEWorldEventUpdate([new() { eventID = 5 }, new() { eventID = 6 }], GCPVEWorldEventInfoUpdate.EOp.Init);
        // Event 7 is unknown, and deleting it must do no harm.
        avatar.OnPVEWorldEventUpdate([new() { eventID = 5 }, new() { eventID = 7 }], GCPVEWorldEventInfoUpdate.EOp.Delete);
        Assert.Equal(6, Assert.Single(avatar.AllPVEWorldEventInfo).eventID);
    }

    [Fact]
    public void Chat_is_sorted_by_time_and_its_history_known_once_received()
    {
        var avatar = new Game().Avatar();
        // A single message does not make the history known: the getter returns null until a whole
        // history has been received, so a caller can tell "not loaded" from "empty".
        avatar.OnAddChatHistory(Said(5, "late"));
        Assert.Null(avatar.OnGetChatHistory(PktChat.EChannel.EWorld));

        // "late" arrives a second time and is kept once. The two messages with time 4 stay in the
        // order they were received.
        avatar.OnReceiveChatHistory([Said(3, "first"), Said(4, "question"), Said(4, "answer"), Said(5, "late")], PktChat.EChannel.EWorld);
        Assert.False(avatar.OnAddChatHistory(Said(4, "answer")));
        Assert.Equal(["first", "question", "answer", "late"], avatar.OnGetChatHistory(PktChat.EChannel.EWorld)!.Select(message => message.content));
        avatar.reinit("1", "Ada", 1);
        // After reinit the history counts as not received, yet the messages are kept: the next one
        // adds only "later" to the four, which makes 5.
        Assert.Null(avatar.OnGetChatHistory(PktChat.EChannel.EWorld));
        avatar.OnReceiveChatHistory([Said(5, "late"), Said(6, "later")], PktChat.EChannel.EWorld);
        Assert.Equal(5, avatar.OnGetChatHistory(PktChat.EChannel.EWorld)!.Count);
        // Removes by sender, and as all messages come from "7" the list is empty, but not null.
        avatar.OnRemoveChatHistory("7");
        Assert.Empty(avatar.OnGetChatHistory(PktChat.EChannel.EWorld)!);

        static PktChat Said(int time, string text) => new() { sendTime = time, senderAvartarID = "7", content = text };
    }

    /// <summary>
    /// The stage has StageType 4, and the reward row may name its round as 1 or as 4: both must
    /// lead to the same stage.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void A_chest_beside_the_story_names_its_round_with_or_without_the_line(int round)
    {
        var avatar = new Game(new()
        {
            PVEMap = [new() { ID = 120, Type = (int)StageMapType.SecondaryLineOne }],
            PVEStage = [new() { ID = 120101, ChapterI = 120, StageType = 4, StageGroup = 2 }],
            PVEStarRewards = [new() { ID = 1, ChapterId = 120, StageType = round, starNumber = 3 }],
        }).Avatar();
        Assert.False(avatar.HasFullBox());
        // Three stars are just what starNumber asks for, so the chest is full from here on.
        avatar.OnLevelUpdate([new() { levelID = 120101, levelStar = 3 }], GCLevelInfoUpdate.EOp.Init);
        Assert.True(avatar.HasFullBox());
    }

    [Theory]
    [InlineData(new int[0], 101)]
    [InlineData(new[] { 101 }, 102)]
    [InlineData(new[] { 101, 102, 103 }, 103)]
    public void The_next_stage_is_the_first_open_one_or_the_last(int[] done, int next)
    {
        // int.MaxValue stands for no parent or no next stage. Stage 900 is of another type and
        // must not be chosen, though it has no parent and is not done.
        var avatar = new Game(new()
        {
            PVEStage =
            [
                new() { Id = 101, StageType = 1, ParentStageID = int.MaxValue, NextStageId = 102 },
                new() { Id = 102, StageType = 1, ParentStageID = 101, NextStageId = 103 },
                new() { Id = 900, StageType = 2, ParentStageID = int.MaxValue, NextStageId = int.MaxValue },
                new() { Id = 103, StageType = 1, ParentStageID = 102, NextStageId = int.MaxValue },
            ],
        }).Avatar();
        avatar.OnLevelUpdate(done.Select(id => new PktLevelInfo { levelID = id }), GCLevelInfoUpdate.EOp.Init);
        Assert.Equal(next, avatar.OnGetLastPveStage(1)?.Id);
    }

    [Fact]
    public void An_explore_page_opens_once_the_one_before_is_cleared()
    {
        // Page 1 is open through accessable, page 2 only through page 1 being marked isThrough.
        var avatar = new Game(new() { ExploreData = [new() { Id = 1, x = 140, y = 1, accessable = 1 }, new() { Id = 2, x = 2, y = 1 }] }).Avatar();
        Assert.Equal((true, false), (avatar.ExploreCanEnterPage(1), avatar.ExploreCanEnterPage(2)));

        avatar.OnReceiveExploreUpdate(GCExploreUpdateInform.EOp.Update, [new() { dataID = 1, isThrough = 1 }]);
        Assert.True(avatar.ExploreCanEnterPage(2));
    }

    [Fact]
    public void Moves_keep_the_avatars_in_sight()
    {
        var me = new Game().Avatar();
        // The id "me" lets the map tell the player's own moves from those of others.
        me.reinit("me", "Me", 1);
        var map = me.mapManagerClient;
        static MoveAvatarInfo At(string id, float x, int level = 1) => new() { avatarID = id, nickName = id, avatarContent = 5, avatarLevel = level, targetX = x };

        // An own move brings the list of those nearby. The entry with an empty id is dropped, so 2
        // of 3 remain.
        map.ReceivedMoveData(new() { mapID = 2, movingAvatar = At("me", 1), moveInfo = [At("ann", 3), At("bob", 4), At("", 9)] });
        var ann = map.OnGetAvatar("ann")!;
        Assert.Equal(("2:1,0,0", 2), (me.mapData.ToString(), map.avatarsInSight.Count));

        // A known avatar is updated in place, so references to it stay valid. Its former x of 3 is
        // kept in orignalMapData, and the distance to "me" is 6 - 1 = 5.
        map.ReceivedMoveData(new() { mapID = 2, movingAvatar = At("ann", 6, 7) });
        Assert.Same(ann, map.OnGetAvatar("ann"));
        Assert.Equal((7, 6, 3, 5), (ann.Level, ann.mapData.mx, ann.orignalMapData.mx, me.mapData.Distance(ann.mapData)));

        // Bob is in sight, so he is taken out and the list with eve is not used. The same packet
        // again, with bob gone, leaves two in sight instead of one.
        map.ReceivedMoveData(new() { mapID = 2, bOut = 1, movingAvatar = At("bob", 0), moveInfo = [At("eve", 1)] });
        Assert.Equal("ann", Assert.Single(map.avatarsInSight).AvatarName);
        map.ReceivedMoveData(new() { mapID = 2, bOut = 1, movingAvatar = At("bob", 0), moveInfo = [At("eve", 1)] });
        Assert.Equal(2, map.avatarsInSight.Count);

        // Changing the map clears all in sight. Ann's object still says map 2, and between maps
        // the distance is double.MaxValue.
        map.ReceivedMoveData(new() { mapID = 3, movingAvatar = At("me", 1) });
        Assert.Empty(map.avatarsInSight);
        Assert.Equal(double.MaxValue, me.mapData.Distance(ann.mapData));
    }

    [Fact]
    public void A_sold_out_good_stays_on_the_shelf()
    {
        var avatar = new Game().Avatar();
        var shops = avatar.randomShopComponent;
        // Both shops get the same goods and the same call, but only one keeps the sold-out mark:
        // the coupon shop's cell 102 stays for sale.
        foreach (var shop in new[] { ERandomShopType.SkinShop, ERandomShopType.CouponShop })
        {
            shops.OnSave(shop, [new(101, 5, false), new(102, 1, false)]);
            shops.OnSetShopCellSellOut(shop, 102);
        }

        // Cells are stored as the three constructor values joined by colons, with the flag as 0 or
        // 1.
        Assert.Equal("101:5:0,102:1:1", avatar.GetStringParamValue("Rs7"));
        Assert.False(shops.OnGetShopCell(ERandomShopType.CouponShop, 102)!.bSellOut);
    }
}
