/*
 * Claims the rewards of tasks, achievements and chapter stars the way a client does and checks
 * when they are granted and when refused. Each test has its own world, in which it either sends
 * requests through the session or changes the player directly with World.Change, and then reads
 * the latest answer of the expected type. Where the hour or the day matters, GoTo moves the clock
 * and sends the heartbeat that makes the server look at the new time.
 */
using Server.Commands;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;
using Reward = Shared.Net.Packets.GCDailyTaskRewardResult.EDTRewardResult;

namespace Game.Tests.Server;

public sealed class TaskTests : IDisposable
{
    readonly TestWorld game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_task_is_rewarded_once_and_only_when_it_is_done()
    {
        const int market = (int)EDailyTaskType.BuyGoods;
        Assert.Equal(Reward.Failed, Claim(market));
        game.Session.Ask(new CGRefreshRandomShopRequest { randomShopType = (int)ERandomShopType.NormalShop });
        // The cell is read after the refresh request, so the ID bought below is one that the shop
        // holds at that moment.
        var goods = game.Avatar.randomShopComponent.OnGetShopCellsByShopType(ERandomShopType.NormalShop)[0];
        game.Session.Ask(new CGRandomShopBuyRequest { randomShopType = (int)ERandomShopType.NormalShop, goodID = goods.goodID });
        Assert.Equal(1, game.Session.Last<GCDailyTasksInform>().lDailyTasks.Single(task => task.dailyTaskID == market).dailyTaskArg);
        // Gold is noted only after the purchase, so the price of the goods stays out of the sum
        // below.
        var gold = game.Avatar.Gold;
        Assert.Equal(Reward.Success, Claim(market));
        Assert.Equal(gold + game.Tables.DailyTask.GetElement(market)!.coins, game.Avatar.Gold);
        Assert.Equal(Reward.Failed, Claim(market));
    }

    [Fact]
    public void What_was_done_on_a_low_level_counts_once_its_task_is_offered()
    {
        // A weekly task has the ID of its daily kind moved up by Weekly. Progress is still counted
        // under the plain WinStage, as the call to Count below shows.
        const int weeklyStages = (int)(EDailyTaskType.Weekly + (int)EDailyTaskType.WinStage);
        var task = game.Tables.DailyTask.GetElement(weeklyStages)!;
        game.World.Change(game.Session, player => player.Count(EDailyTaskType.WinStage, task.count));
        // The count is already complete here, so only the level can be the reason for the refusal.
        // Raising it, without any further win, has to be enough.
        Assert.Equal(Reward.Failed, Claim(task.ID));
        game.World.Change(game.Session, player => player.SetLevel(task.validLevel));
        Assert.Equal(Reward.Success, Claim(task.ID));
    }

    [Fact]
    public void Oil_waits_three_times_a_day_and_tickets_once()
    {
        const int oil = (int)EDailyTaskType.EnergyBottle, tickets = (int)EDailyTaskType.RaidTickets;
        var energy = game.Avatar.Energy;
        // The elements of a list are evaluated from left to right, so the first claim gets the
        // bottle and the second finds it gone.
        Assert.Equal([Reward.Success, Reward.Failed], [Claim(oil), Claim(oil)]);
        Assert.Equal(energy + 60, game.Avatar.Energy);
        // The start is 09:00, so this is noon, still too early for the second bottle. The later
        // steps are 15:59:59 and 17:00.
        game.GoTo(TestWorld.Start.AddHours(3));
        Assert.Equal(Reward.Failed, Claim(oil));

        // The last second before the next one is no zero.
        game.GoTo(TestWorld.Start.AddHours(7).AddSeconds(-1));
        game.Device.Milliseconds += 20;
        Assert.Equal(Reward.Failed, Claim(oil));
        game.GoTo(TestWorld.Start.AddHours(8));
        Assert.Equal(Reward.Success, Claim(oil));

        Assert.Equal([Reward.Success, Reward.Failed], [Claim(tickets), Claim(tickets)]);
        Assert.Equal(game.Avatar.vipData.raidTickets, game.Count(InitValueDefs.RushLevelItem));

        // The client offers tickets while it has no record of them, so it has to forget the old one.
        game.GoTo(TestWorld.Start.AddDays(1));
        var tasks = game.Session.Last<GCDailyTasksInform>();
        // The new day has to bring a complete list (Set) without the ticket task. A record left
        // over from yesterday would keep the client from offering it.
        Assert.Equal((GCDailyTasksInform.EOp.Set, false), (tasks.eOp, tasks.lDailyTasks.Exists(task => task.dailyTaskID == tickets)));
        Assert.Equal(Reward.Success, Claim(tickets));
    }

    [Fact]
    public void Ten_tasks_open_the_box_of_the_day()
    {
        game.World.Change(game.Session, player =>
        {
            // Experience comes before the loop, because the level decides which tasks are valid
            // and thus which ones get counted.
            player.AddExp(1000);
            foreach (var task in player.Avatar.OnGetValidDailyTasks().Where(task => task.TaskType == 0))
                player.Count((EDailyTaskType)task.ID, task.count);
        });
        // The list is cut to the number the box asks for. Open is tried before each claim, so the
        // box must stay shut with one claim missing and open after the last.
        var tasks = game.Avatar.OnGetValidDailyTasks().Where(task => task.TaskType == 0).Take(InitValueDefs.CompleteDailyTaskCount).ToList();
        for (var i = 0; i < tasks.Count; i++)
        {
            Assert.Equal(GCReceiveDailyTasksRewardResult.EResult.Failed, Open());
            Assert.Equal(Reward.Success, Claim(tasks[i].ID));
        }

        Assert.Equal(GCReceiveDailyTasksRewardResult.EResult.Success, Open());
        Assert.Equal(GCReceiveDailyTasksRewardResult.EResult.Failed, Open());

        GCReceiveDailyTasksRewardResult.EResult Open()
        {
            game.Session.Ask(new CGReceiveDailyTasksRewardRequest());
            return game.Session.Last<GCReceiveDailyTasksRewardResult>().eResult;
        }
    }

    [Fact]
    public void Great_feats_bring_frames_also_to_those_who_did_them_long_ago()
    {
        // Values holds assignment IDs and strValues the frames that go with them: claiming
        // Values[0] brings strValues[0].
        var row = game.Tables.CommonArguments.GetElement(1)!;
        Assert.Empty(row.strValues.Intersect(game.Avatar.lUnlockedBorders));
        game.World.Change(game.Session, player =>
        {
            player.Count(EDailyTaskType.WinStage, game.Tables.Assignment.GetElement(row.Values[0])!.argumentCount);
            // This puts the second feat into the state of a player who was rewarded earlier, so no
            // claim is left that could bring its frame. The heartbeat of the next day has to do
            // it.
            player.Assignments.Put(new() { assignmentID = row.Values[1], receivedRewards = true });
        });
        game.Session.Ask(new CGAssignmentReceiveRewardsRequest { assignmentID = row.Values[0] });
        Assert.Contains(row.strValues[0], game.Avatar.lUnlockedBorders);
        game.GoTo(TestWorld.Start.AddDays(1));
        // Intersect keeps the order of its first sequence, so the comparison holds only if the
        // player has all frames of the row, in whatever order they were unlocked.
        Assert.Equal(row.strValues, row.strValues.Intersect(game.Avatar.lUnlockedBorders));
    }

    /// <summary>Nobody is left whom keepsakes could call.</summary>
    [Fact]
    public void Whoever_has_all_heroes_can_finish_the_feats_of_calling_them()
    {
        var feats = game.Tables.Assignment.Where(static row => row.AssignmentType == (int)(EDailyTaskType.Weekly + (int)EDailyTaskType.CallHero)).ToList();
        var heroes = game.Tables.HeroBase.Where(static hero => hero.Enable == 1).ToList();
        // One hero is held back, so that the feats are seen to stay closed while somebody can
        // still be called.
        Welcome(heroes.SkipLast(1));
        // Select is lazy, and the claims are sent while the assertion walks through it. It looks
        // at all feats as long as none of them succeeds.
        Assert.DoesNotContain(true, feats.Select(Claim));
        Welcome(heroes.TakeLast(1));
        Assert.DoesNotContain(false, feats.Select(Claim));

        void Welcome(IEnumerable<ZOR_Data_HeroBase> guests)
        {
            game.World.Change(game.Session, player => player.Grant(guests.Select(static hero => new Int2(hero.Id, 1))));
            // The day is added to the present time and not to Start, because Welcome runs twice
            // and the clock has to move on both times.
            game.GoTo(game.World.Rules.Clock.Now.AddDays(1));
        }

        bool Claim(ZOR_Data_Assignment feat)
        {
            game.Session.Ask(new CGAssignmentReceiveRewardsRequest { assignmentID = feat.ID });
            return game.Session.Last<GCAssignmentReceiveRewardsResult>().bSuccess;
        }
    }

    [Fact]
    public void Achievements_and_stars_of_a_chapter_are_rewarded_once()
    {
        var feat = game.Tables.Assignment.First(row => row.AssignmentType == (int)(EDailyTaskType.Weekly + (int)EDailyTaskType.WinStage));
        var stars = game.Tables.PVEStarRewards.First();
        // Only stages of the chapter that the reward belongs to can add to its stars.
        var stages = game.Tables.PVEStage.Where(stage => stage.ChapterI == stars.ChapterId).ToList();
        Assert.Equal((false, false), (ClaimFeat(), ClaimStars()));
        game.World.Change(game.Session, player =>
        {
            player.Count(EDailyTaskType.WinStage, feat.argumentCount);
            // Each stage gives three stars, so the division rounds up: 9 stars need (9 + 2) / 3 =
            // 3 stages, 10 need 4.
            foreach (var stage in stages.Take((stars.starNumber + 2) / 3))
                player.Stages.Put(new() { levelID = stage.ID, levelStar = 3 });
        });
        Assert.Equal((true, true), (ClaimFeat(), ClaimStars()));
        Assert.Equal((false, false), (ClaimFeat(), ClaimStars()));

        bool ClaimFeat()
        {
            game.Session.Ask(new CGAssignmentReceiveRewardsRequest { assignmentID = feat.ID });
            return game.Session.Last<GCAssignmentReceiveRewardsResult>().bSuccess;
        }

        bool ClaimStars()
        {
            game.Session.Ask(new CGReceivePVEStarRewardRequest { id = stars.ID });
            return game.Session.Last<GCReceivePVEStarRewardResult>().bSuccess;
        }
    }

    /// <summary>
    /// Expects the answer to be in Sent when Ask returns. If the server kept silent, Last would
    /// show the result of an earlier claim.
    /// </summary>
    Reward Claim(int task)
    {
        game.Session.Ask(new CGDailyTaskRewardRequest { iRewardID = task });
        return game.Session.Last<GCDailyTaskRewardResult>().eResult;
    }
}
