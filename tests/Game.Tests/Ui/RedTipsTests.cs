/*
 * Checks when the red dots that call for the player's attention light up and go out. Most tests
 * change player, mine or guild data, let the states be worked out anew, and read them by key with
 * RefreshTipsState. One follows the states on to a marker on the screen, and one asks the avatar
 * itself for full star boxes. Dots, clock, avatar and tables are static and shared, so what a test
 * leaves behind would reach the next one.
 */
using Client.Api;
using Client.Modules;
using Client.Modules.DailyTask;
using Client.Modules.TradeUnion;
using Game.Tests.Api;
using Game.Tests.Server;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Ui;

public sealed class RedTipsTests : IDisposable
{
    /// <summary>
    /// xUnit builds the class anew for each test, so this clock is in place before each one, and
    /// Dispose returns to system time afterwards.
    /// </summary>
    public RedTipsTests() => ApiDateTime.Clock = StandingTime.Clock();

    public void Dispose() => ApiDateTime.Clock = new(TimeProvider.System);

    [Fact]
    public void A_marker_shows_while_any_of_its_dots_is_on()
    {
        var dots = RedTipsManager.Instance;
        var marker = new TestScreen("<Node><Image name=\"Dot\"><UIRedTipsItem keys=\"RealTime,10002\" /></Image></Node>")["Dot"];
        Assert.False(marker.Active);
        dots.AddTipsTypeState("RealTime", true);
        dots.AddTipsTypeState("10002", true);
        // One of the marker's two keys goes dark, but 10002 still keeps it lit.
        dots.AddTipsTypeState("RealTime", false);
        Assert.True(marker.Active);
        dots.AddTipsTypeState("10002", false);
        Assert.False(marker.Active);

        dots.AddTipsTypeState("10002", false, callone: true);
        // Once a dot was switched off with callone, lighting it with callone has no effect; a
        // plain call still lights it.
        dots.AddTipsTypeState("10002", true, callone: true);
        Assert.False(marker.Active);
        dots.AddTipsTypeState("10002", true);
        Assert.True(marker.Active);

        marker.DestroyNow();
        // The state changes once more after its marker is gone, which must not fail on the
        // destroyed node.
        dots.AddTipsTypeState("10002", false);
        dots.ClearAll();
    }

    [Fact]
    public void Dots_follow_what_the_server_tells_of_the_player()
    {
        const int Reach = 1, ReachMore = 2;
        var before = GameTables.Current;
        var module = new DailyTaskModule();
        // Lets the module hear the event that Tell sends. The finally block takes it out again, or
        // it would go on answering in later tests.
        module.RegisterProcessors();
        GameTables.Publish(new()
        {
            GameConfig = [new() { ID = 13, Value = "7" }],
            LoginTasks =
            [
                new() { ID = Reach, Day = 1, Order = 1, ParamName = ParamNameDefs.Level, ExtraIntArg = int.MaxValue, CompleteCount = 20 },
                new() { ID = ReachMore, Day = 1, Order = 2, ParamName = ParamNameDefs.LoginScore, ExtraIntArg = int.MaxValue, CompleteCount = 0 },
            ],
        });
        try
        {
            AClientApis.SetOffLineAvatarDate();
            var avatar = AClientApis.myAvatar!;
            // Created just now, the avatar is on its first day, the Day 1 to which both tasks
            // belong.
            avatar.SetParamValue(ParamNameDefs.CreateDay, ApiDateTime.SecondsFromBegin(), false);

            // The second task is done, but waits for the first. Nobody has signed in this month.
            Assert.Equal((false, true, true), Tell());
            // Level 20 meets the first task's CompleteCount. After its reward is taken the dot
            // stays lit, because the second task, which needs 0, is next in Order.
            avatar.Level = 20;
            Assert.Equal((true, true, true), Tell());
            avatar.AddLoginTaskRewardReceived(Reach);
            avatar.MonthlyCheckTime = ApiDateTime.SecondsFromBegin();
            Assert.Equal((true, true, false), Tell());

            // Whoever has signed in while the clock was ahead has to wait for the next day, as for the server.
            avatar.MonthlyCheckTime += InitValueDefs.OneDaySeconds;
            Assert.Equal((true, true, false), Tell());
            avatar.AddLoginTaskRewardReceived(ReachMore);
            Assert.Equal((false, false, false), Tell());

            // The first brass boat is free until it has left.
            Assert.Equal([true, false], new[] { 0, 1 }.Select(boats =>
            {
                // Select is lazy, so each count is set, told and read in turn while Assert.Equal
                // walks the sequence: lit at 0 boats, dark at 1.
                avatar.AddToParamDictionary(ParamNameDefs.LRecurithCount, DrawKind.Brass, boats);
                Tell();
                return RedTipsManager.Instance.RefreshTipsState(nameof(RedTipsType.FreeBoat));
            }));

            // The festival's guest leaves with it, whether anybody came to see him or not.
            Assert.Equal([true, false], new[] { 10026, 0 }.Select(guest =>
            {
                avatar.SetParamValue(ParamNameDefs.ServerCouponHeroID, guest, false);
                Tell();
                return RedTipsManager.Instance.RefreshTipsState("10005");
            }));
        }
        finally
        {
            module.RemoveProcessors();
            AClientApis.myAvatar = null;
            GameTables.Publish(before);
            RedTipsManager.Instance.ClearAll();
        }

        static (bool FirstDay, bool Week, bool Events) Tell()
        {
            UEventListener.Instance.DispatchEvent(UEvents.ResourcesUpdateEvent, new List<ParamUpdate>());
            // The tick comes between sending and reading, so that handlers which wait for it have
            // run before the dots are read.
            UEventListener.Instance.OnTick();
            var dots = RedTipsManager.Instance;
            return (dots.RefreshTipsState(nameof(RedTipsType.SevenTaskOne)), dots.RefreshTipsState("10002"), dots.RefreshTipsState(nameof(RedTipsType.Acitivity)));
        }
    }

    [Fact]
    public void A_guest_who_comes_again_is_news_again()
    {
        var (dots, first) = (RedTipsManager.Instance, new DateTime(2026, 8, 13));
        DataManager.Instance.platerData.monthHeroid = 10107;
        AClientApis.SetOffLineAvatarDate();
        Assert.Equal([true, false, true], new[] { 0, 13, 56 }.Select(day =>
        {
            ApiDateTime.Clock.SetTime((int)GameClock.SecondsFromBegin(first.AddDays(day)));
            // Empties the dots first, so that the answer comes from RefreshMonthHero and is not
            // left over from the day before in the list.
            dots.ClearAll();
            dots.RefreshMonthHero();
            var isLit = dots.RefreshTipsState("10004");
            // Puts the dot out with callone after reading it. Day 13 therefore finds it already
            // put out and stays dark, while by day 56 the same hero lights it again.
            dots.AddTipsTypeState("10004", false, callone: true);
            return isLit;
        }));
        dots.ClearAll();
        AClientApis.myAvatar = null;
        DataManager.Instance.platerData.monthHeroid = -1;
    }

    [Fact]
    public void A_full_star_box_lights_the_way_to_the_map()
    {
        // Box needs 5 stars: the 3 of First are too few, and the 2 of Second fill it. Hidden needs
        // only 1 and Feast brings 3, yet it does not count, because chapter 130 is an activity
        // map.
        const int First = 100100, Second = 100101, Box = 10011, Closing = 2, Feast = 130100, Hidden = 13011;
        const int FeastRound = (int)StageType.ActivityExplore;
        var before = GameTables.Current;
        GameTables.Publish(new()
        {
            PVEMap = [new() { ID = 130, Type = (int)StageMapType.ActivityStage }],
            PVEStage =
            [
                .. new[] { First, Second }.Select(static id => new ZOR_Data_PVEStage { ID = id, ChapterI = 100, StageType = 1, StageGroup = Closing }),
                new() { ID = Feast, ChapterI = 130, StageType = FeastRound, StageGroup = Closing },
            ],
            PVEStarRewards = [new() { ID = Box, ChapterId = 100, StageType = 1, starNumber = 5 }, new() { ID = Hidden, ChapterId = 130, StageType = FeastRound, starNumber = 1 }],
        });
        try
        {
            AClientApis.SetOffLineAvatarDate();
            var avatar = AClientApis.myAvatar!;

            // The festival is over, and with it the way to its chests.
            avatar.OnLevelUpdate([new() { levelID = First, levelStar = 3 }, new() { levelID = Feast, levelStar = 3 }], GCLevelInfoUpdate.EOp.Init);
            Assert.False(AClientApis.myAvatar!.HasFullBox());
            avatar.OnLevelUpdate([new() { levelID = Second, levelStar = 2 }], GCLevelInfoUpdate.EOp.Update);
            Assert.True(AClientApis.myAvatar!.HasFullBox());
            // A box whose reward has been received no longer counts as full, though its 5 stars
            // remain.
            avatar.OnPVEStarRewardUpdate([new() { id = Box, receivedRewards = 1 }], GCPVEStarRewardInfoUpdate.EOp.Update);
            Assert.False(AClientApis.myAvatar!.HasFullBox());
        }
        finally
        {
            AClientApis.myAvatar = null;
            GameTables.Publish(before);
        }
    }

    /// <summary>Neighbours come to each new guild. Founders looked for company elsewhere while those stood at the door.</summary>
    [Fact]
    public void Whoever_founds_a_guild_sees_that_somebody_knocks()
    {
        // Disposal runs in reverse order, so the screen closes before the client it plays on.
        using var client = new ApiClient();
        // The neighbours have to be in the world before the guild is founded, since it is they who
        // knock.
        client.Server.Do(() => Neighbours.Settle(client.Server.World));
        using var screen = PanelScreen.Play(client, "Founder", new TradeUnionModule());
        client.OnServer("level 10");
        client.OnServer($"give {InitValueDefs.ID_MONEY} {InitValueDefs.CreateGuildCostMoney}");
        AClientApis.OnCreateGuild("Lamplight", 1, 1, EGuildJoinStyle.Request, "", "");
        client.Expect(UEvents.ViewJoinListEvent);
        Assert.True(IsLit());
        AClientApis.OnJoinListOperation(CGJoinListOperationRequest.EOperation.RefuseAll, "");
        client.Expect(UEvents.JoinListOperationEvent);
        AClientApis.OnViewJoinList();
        // The list was asked for again after the refusal, and the condition accepts only an answer
        // that leaves the dot dark.
        client.Expect(UEvents.ViewJoinListEvent, _ => !IsLit());

        static bool IsLit() => RedTipsManager.Instance.RefreshTipsState(nameof(RedTipsType.GuildDoor));
    }

    [Fact]
    public void A_full_mine_lights_the_memory_space()
    {
        var mines = DataManager.Instance.heroTeamData.soulMineInfos;
        var now = ApiDateTime.SecondsFromBegin();
        // After 60 seconds the mine is not full, after 30 days it is. A start of 0 would be the
        // longest time of the three, yet it lights nothing, so it does not count as a running
        // mine.
        Assert.Equal([false, true, false], new[] { now - 60, now - 30 * 86400, 0 }.Select(start =>
        {
            mines[10106] = new() { dataID = 10106, startTime = start, soulMineMaxCount = 50 };
            RedTipsManager.Instance.RefreshMemorySpace();
            return RedTipsManager.Instance.RefreshTipsState(nameof(RedTipsType.MemorySpace));
        }));
        mines.Clear();
        RedTipsManager.Instance.ClearAll();
    }
}
