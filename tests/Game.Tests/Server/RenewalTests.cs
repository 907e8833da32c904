/*
 * Checks what the passing of time renews, restores or ends: counters, shop goods, skill points,
 * map events and boosts. Each test prepares the player with World.Change, moves the clock with
 * GoTo and reads the state that is left. Two of them set the clock ahead and then back, since
 * times saved in the future must not block anything afterwards. The calendar matters, because
 * days, weeks and months turn relative to the Wednesday of TestWorld.Start.
 */
using Server.Commands;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Server;

/// <summary>What time brings back. The story starts on Wednesday, 2026-07-15 at 9.</summary>
public sealed class RenewalTests : IDisposable
{
    readonly TestWorld game = new();

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Each row gives a moment and tells which periods have turned by then. 2026-08-01 is a
    /// Saturday, but two Mondays lie between it and the start, so the weekly counts are new as
    /// well.
    /// </summary>
    [Theory]
    [InlineData("2026-07-15 23:59:59", false, false, false)]
    [InlineData("2026-07-16 00:00:00", true, false, false)]
    // Weeks start on Monday, months on their first day, and both may come together or long after.
    [InlineData("2026-07-20 00:00:00", true, true, false)]
    [InlineData("2026-08-01 12:00:00", true, true, true)]
    [InlineData("2027-07-15 09:00:00", true, true, true)]
    public void Counts_start_anew_with_their_day_week_or_month(string time, bool newDay, bool newWeek, bool newMonth)
    {
        game.World.Change(game.Session, player =>
        {
            player.Avatar.DailyExchangeGoldCount = 3;
            player.Avatar.WeeklyTaskCompleteRewardReceived = 1;
            player.Avatar.SetParamValue(ParamNameDefs.TowerFloor, 7, false);
            player.Avatar.AddMonthlyLimit(510, 4);
            player.Stages.Put(new() { levelID = 100100, levelStar = 3, completeCount = 2 });
            // Task 1 is renewed with the day and task 101 with the week.
            foreach (var id in new[] { 1, 101 })
                player.DailyTasks.Put(new() { dailyTaskID = id, dailyTaskArg = 9 });
        });
        game.GoTo(DateTime.Parse(time, System.Globalization.CultureInfo.InvariantCulture));

        var avatar = game.Avatar;
        Assert.Equal((newDay, newDay, newDay), (avatar.DailyExchangeGoldCount == 0, game.Player.Stages[100100]!.completeCount == 0, game.Player.DailyTasks[1]!.dailyTaskArg == 0));
        // A new day clears how often a stage was completed, but not the stars won there.
        Assert.Equal(3, game.Player.Stages[100100]!.levelStar);
        // Whatever the date, the conditions in force come from four different groups.
        Assert.Equal(4, avatar.lConditionIDs.Select(id => game.Tables.ConditionFilters.GetElement(id)!.GroupID).Distinct().Count());
        // The pattern also holds when task 101 is gone altogether, as a new week may bring other
        // tasks.
        Assert.Equal((newWeek, newWeek), (avatar.WeeklyTaskCompleteRewardReceived == 0, game.Player.DailyTasks[101] is not { dailyTaskArg: 9 }));
        Assert.Equal((newMonth, newMonth), (avatar.TowerFloor == 0, avatar.MonthlyLimit.Count == 0));

        // Others read on which day somebody was last seen.
        Assert.Equal(newDay, game.World.Look(game.Player.Id).lastLogin == game.World.Rules.Now);
    }

    [Fact]
    public void Nobody_waits_for_what_was_done_while_the_clock_was_ahead()
    {
        // A function and not a value, so that each call reads the goods of that moment.
        var goods = () => game.Avatar.RandomShopDatas(ERandomShopType.NormalShop);
        game.GoTo(TestWorld.Start.AddDays(30));
        game.World.Change(game.Session, player =>
        {
            player.SetLevel(20);
            // These times lie 30 days ahead of the clock to which the player returns below.
            player.Avatar.ArenaDailyChallengeColdEndTime = player.Avatar.LastQuitGuildTime = player.Avatar.Rules.Now;
            player.Explored.Put(new() { dataID = 5, isThrough = 1, lHeroes = [1], startTime = player.Avatar.Rules.Now });
        });
        game.GoTo(TestWorld.Start);
        var shown = goods();
        game.GoTo(TestWorld.Start.AddHours(4));
        Assert.Equal(0, game.Avatar.ArenaChallengeColdTime);
        // Four hours on there are new goods, although the last ones were drawn at a later date.
        Assert.NotEqual(shown, goods());
        // The start of the expedition was pulled back to the moment the clock returned to, so four
        // hours later exactly 14400 seconds have passed instead of it lying weeks ahead.
        Assert.Equal(game.World.Rules.Now - 4 * 3600, game.Player.Explored[5]!.startTime);
        Assert.All(game.Player.WorldEvents.All, shown => Assert.InRange(shown.StartTime, 0, game.World.Rules.Now));

        // The week after is paid for as always.
        game.Session.Ask(new CGSelectArenaListRequest());
        game.GoTo(TestWorld.Start.AddDays(1));
        // Five days after a Wednesday is a Monday, so the week has turned and the arena pays.
        game.GoTo(TestWorld.Start.AddDays(5));
        Assert.Contains(game.Player.Mails.All, mail => mail.subject.StartsWith("ArenaReward", StringComparison.Ordinal));
    }

    [Fact]
    public void Friends_give_and_talk_goes_on_after_the_clock_was_ahead()
    {
        Neighbours.Settle(game.World);
        game.World.Store.Save(() => FriendCommands.Befriend(game.World, game.Player.Id, Neighbours.Ids(game.World).First()));
        // The second round runs 30 days before the first. Gifts marked as given and received on
        // the later date must not keep the player from getting one again.
        foreach (var day in new[] { 30, 0 })
        {
            game.GoTo(TestWorld.Start.AddDays(day));
            game.Session.Ask(new PktChat { content = "Ahoy" });
            game.Session.Ask(new CGFriendGiftRequest());
            game.Session.Ask(new CGFriendGiftReceiveRequest());
            Assert.Equal(1, game.Session.Last<GCFriendGiftReceiveResult>().giftCount);
        }

        game.GoTo(TestWorld.Start.AddHours(1));
        game.Session.Ask(new CGChatHistoryRequest());
        var times = game.Session.Last<GCChatHistoryResult>().lChat.ConvertAll(static said => said.sendTime);
        // The words of day 30 were said before those of day 0. The history must still be in order
        // of time, so no entry may keep a date from the future in front of newer ones.
        Assert.Equal(times.Order(), times);
    }

    [Theory]
    // Seconds since the points were spent, and how many are back.
    [InlineData(299, 0)]
    [InlineData(300, 1)]
    [InlineData(900, 3)]
    [InlineData(100_000, 6)]
    public void Points_come_back_one_by_one_up_to_their_limit(int seconds, int back)
    {
        game.World.Change(game.Session, player => player.Avatar.SkillPoint -= 6);
        // The points are missing from Start on, so the seconds below count from there. One point
        // returns every 300 seconds: 299 give none and 900 give 3, while 100000 would give 333 but
        // stop at the 6 that are missing.
        game.GoTo(TestWorld.Start);
        game.GoTo(TestWorld.Start.AddSeconds(seconds));
        Assert.Equal(game.Avatar.MaxSkillPoint - 6 + back, game.Avatar.SkillPoint);
    }

    [Fact]
    public void The_map_has_something_new_every_two_hours_and_pays_for_it_once()
    {
        game.World.Change(game.Session, player => player.Avatar.Level = 8);
        for (var hours = 0; hours <= 24; hours += 2)
        {
            game.GoTo(TestWorld.Start.AddHours(hours));
            // At the start the map may still be empty. From the second hour on there is at least
            // one event, and never more than the limit.
            Assert.InRange(game.Player.WorldEvents.All.Count, hours < 2 ? 0 : 1, InitValueDefs.MaxPVEWorldEventCount);
        }

        var shown = game.Session.Last<GCPVEWorldEventInfoUpdate>().lInfo[0].eventID;
        game.Session.Ask(new CGEnterWorldEventRequest { eventID = shown });
        var rewards = game.Session.Last<GCEnterWorldEventResult>().rewards;
        // Entering again must show the same amounts, or a player could leave and return until the
        // rewards are high.
        for (var tries = 0; tries < 5; tries++)
        {
            game.Session.Ask(new CGEnterWorldEventRequest { eventID = shown });
            Assert.Equal(rewards.Select(static item => item.num), game.Session.Last<GCEnterWorldEventResult>().rewards.Select(static item => item.num));
        }

        var before = rewards.ConvertAll(item => game.Count(item.contentID));
        // The end is reported twice, but the rewards come once and the event is gone.
        for (var report = 0; report < 2; report++)
            game.Session.Ask(new CGEndWorldEventRequest { eventID = shown, starCount = 3 });
        // Each reward is compared with its own count from before, which fits as long as no item
        // appears twice in the list.
        Assert.Equal(rewards.Zip(before, (item, count) => count + item.num), rewards.Select(item => game.Count(item.contentID)));
        Assert.Null(game.Player.WorldEvents[shown]);
    }

    [Fact]
    public void Whoever_comes_at_the_same_hour_each_day_meets_all_that_shows_up_on_the_map()
    {
        // A hundred visits at the same time of day: if the hour alone decided which events appear,
        // some types would never be met.
        const int days = 100;
        game.World.Change(game.Session, player => player.Avatar.Level = 8);
        var met = new HashSet<int>();
        for (var day = 1; day <= days; day++)
        {
            game.GoTo(TestWorld.Start.AddDays(day));
            met.UnionWith(game.Player.WorldEvents.All.Select(static shown => shown.eventType));
        }

        Assert.Equal(game.World.Rules.Items.dPVEWorldEvents.Keys.Order(), met.Order());
    }

    /// <summary>
    /// For each level from 8 up, except the last of the table, at least one type of event must
    /// offer something. A level for which all types return null fails the test.
    /// </summary>
    [Fact]
    public void Nobody_outgrows_what_shows_up_on_the_map() => Assert.DoesNotContain(
        game.Tables.ExpData.Select(static row => row.ID).Where(level => level >= 8 && game.Tables.ExpData.Contains(level + 1)),
        level => game.World.Rules.Items.dPVEWorldEvents.Keys.All(type => game.World.Rules.Items.OnGetRandomPVEWorldEvent(type, level) is null));

    [Fact]
    public void A_herring_doubles_the_gold_of_battles_for_a_day()
    {
        const int herring = 110201;
        // A stage without a parent can be entered without winning another one first.
        var stage = game.Tables.PVEStage.First(row => TABLE.IsInvalid(row.ParentStageID));
        game.World.Change(game.Session, player => player.Grant(herring, 1));
        // Owning the herring changes nothing yet; it works once it is used.
        Assert.Equal(stage.SucMoney, Win());
        game.Session.Ask(new CGUsePropRequest { contentID = herring, count = 1 });
        Assert.Equal(2 * stage.SucMoney, Win());
        // One second past the full 24 hours the effect has to be over.
        game.GoTo(TestWorld.Start.AddHours(24).AddSeconds(1));
        Assert.Equal(stage.SucMoney, Win());

        // Plays the stage through and returns the gold it brought, measured as a difference so
        // that earlier wins do not count.
        long Win()
        {
            var gold = game.Avatar.Gold;
            game.Session.Ask(new CGEnterLevelRequest { levelID = stage.ID });
            game.Session.Ask(new CGLevelEndRequest { levelID = stage.ID, star = 3 });
            return game.Avatar.Gold - gold;
        }
    }
}
