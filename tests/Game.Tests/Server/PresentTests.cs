/*
 * Checks gifts, passes, tasks and letters that pay a player, above all that each pays once and at
 * the right time. Every test starts from its own TestWorld and mostly claims through a local
 * function that sends the request and reads success from the last answer. Progress is set directly
 * with World.Change, and GoTo moves the clock past the day, week or month on which a reward opens
 * or lapses. Where rewards were earned but not taken, the tests look for them in the player's
 * mails.
 */
using Server.Commands;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Server;

public sealed class PresentTests : IDisposable
{
    readonly TestWorld game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Seven_evenings_bring_one_gift_each()
    {
        var gold = game.Avatar.Gold;
        // The parts of a tuple are evaluated from left to right: the gift is open, the first check
        // takes it, and the second on the same day is refused.
        Assert.Equal((true, true, false), (game.Avatar.CanSevenDayCheck, Check(), Check()));
        Assert.Equal(gold + 20_000, game.Avatar.Gold);

        // Whoever stays away for a while goes on where they left off.
        for (var day = 2; day <= 7; day++)
        {
            // The visits fall on days 4, 6 and so on up to 14 after the start, so a day is missed
            // before each one and the row of gifts must not break or skip.
            game.GoTo(TestWorld.Start.AddDays(day * 2));
            Assert.Equal((true, true, false), (game.Avatar.CanSevenDayCheck, Check(), game.Avatar.CanSevenDayCheck));
        }

        // The hero is among what the seven gifts have brought by now.
        Assert.Contains(10103, game.Player.Heroes.Keys);
        // After the seventh gift the row is over and does not begin again.
        game.GoTo(TestWorld.Start.AddDays(20));
        Assert.Equal((false, false), (game.Avatar.CanSevenDayCheck, Check()));

        bool Check()
        {
            game.Session.Ask(new CGSevenDayCheckRequest());
            return game.Session.Last<GCSevenDayCheckResult>().eResult == GCSevenDayCheckResult.EResult.Success;
        }
    }

    [Fact]
    public void The_first_week_pays_for_what_was_done_and_sends_what_was_left()
    {
        const int firstSummon = 101, secondDay = 201, hero = 806;
        // Nothing has been done yet, so neither task pays.
        Assert.Equal((false, false), (Claim(firstSummon), Claim(secondDay)));
        game.World.Change(game.Session, player =>
        {
            player.Count(EDailyTaskType.DrawHero);
            // Twenty wins fulfil the task of the second day already on the first, where the claim
            // below is still refused because its day has not come.
            player.Count(EDailyTaskType.WinStage, 20);
        });
        Assert.Equal((true, false, false), (Claim(firstSummon), Claim(firstSummon), Claim(secondDay)));
        // Task 101 brought 10 points once; the two refused claims added nothing.
        Assert.Equal(10, game.Avatar.LoginScore);

        // With 290 points the hero is still out of reach. The second day's task, done but not
        // claimed, has to close the gap when the week is settled.
        game.World.Change(game.Session, player => player.Avatar.LoginScore = 290);
        game.Session.Ask(new CGRefreshSevenDayHeroRequest());
        var chosen = game.Session.Last<GCRefreshSevenDayHeroResult>().heroid;
        Assert.False(Claim(hero));

        // The task of the second day is done and brings the last points.
        game.GoTo(TestWorld.Start.AddDays(9));
        var mail = Assert.Single(game.Player.Mails.All, mail => mail.subject == "Mail_Week_Subject");
        // An attachment is a row of "id,count" parts split by '|', so the hero the player chose
        // must be there as one such part.
        Assert.Contains($"{chosen},1", mail.sAttachment.Split('|'));
        // What the letter has paid can no longer be claimed by hand.
        Assert.False(Claim(secondDay));
        game.GoTo(TestWorld.Start.AddDays(10));
        // Another day must not settle the same week a second time.
        Assert.Single(game.Player.Mails.All, mail => mail.subject == "Mail_Week_Subject");

        bool Claim(int task)
        {
            game.Session.Ask(new CGReceiveLoginTaskRewardRequest { id = task });
            return game.Session.Last<GCReceiveLoginTaskRewardResult>().bSuccess;
        }
    }

    [Fact]
    public void Whoever_joins_before_the_road_ends_leaves_the_place_to_somebody_new()
    {
        game.Session.Ask(new CGHeartBeat());
        // Both places offer the same hero at first, so the one grant below puts both to the test.
        Assert.Equal(game.Avatar.SevenDayHero, game.Avatar.DoubleTaskHero);
        game.World.Change(game.Session, static player => player.Grant(player.Avatar.SevenDayHero, 1));
        Assert.All([game.Avatar.SevenDayHero, game.Avatar.DoubleTaskHero], hero => Assert.DoesNotContain(hero, game.Player.Heroes.Keys));

        // Nor does anybody who is there come when the player asks for somebody else, and everybody else does.
        var asked = new HashSet<int>();
        // Add returns false as soon as a hero is offered again, which ends the loop. With offers
        // A, B, C, A it stops after three heroes, so a repeat that comes too early leaves the set
        // short and fails the comparison below.
        while (asked.Add(game.Avatar.SevenDayHero))
            game.Session.Ask(new CGRefreshSevenDayHeroRequest());
        // The expected heroes are enabled, start with three stars and are not owned yet. They are
        // read in table order and compared with sorted ids, so the table has to be in ascending
        // order of id.
        Assert.Equal(game.Tables.HeroBase.Where(hero => hero is { Enable: 1, InitHero_star_lv: 3 } && !game.Player.Heroes.ContainsKey(hero.Id)).Select(static hero => hero.Id), asked.Order());
    }

    [Fact]
    public void Passes_pay_by_their_points_and_the_last_one_opens_after_the_others()
    {
        var others = game.Tables.DoubleTaskRewards.Where(step => step.PayType != (int)EPaymentType.DoubleTask5).ToList();
        // Steps of DoubleTask5 are kept apart because they open when all the other steps have been
        // taken.
        var crown = game.Tables.DoubleTaskRewards.Where(step => step.PayType == (int)EPaymentType.DoubleTask5).ToList();
        Assert.False(Claim(others[0]));
        game.World.Change(game.Session, player =>
        {
            // Steps share their score items, so each kind of score is set once, to 6000, through
            // the parameter name of its item.
            foreach (var score in game.Tables.DoubleTaskRewards.Select(step => step.NeedScoreType).Distinct())
                player.Avatar.SetParamValue(game.Tables.ItemParams.GetElement(score)!.ParamDBName, 6000, false);
        });
        // The first step pays once. The last pass stays shut although its points are there, since
        // other steps are still open.
        Assert.Equal((true, false, false), (Claim(others[0]), Claim(others[0]), Claim(crown[0])));
        // The first step is left out because it was claimed above.
        Assert.All(others.Skip(1), step => Assert.True(Claim(step)));
        Assert.All(crown, step => Assert.True(Claim(step)));
        game.Session.Ask(new CGRefreshDoubleTaskHeroRequest());
        // With all steps taken, the hero on offer has joined the player, and asking for another
        // one does not change that.
        Assert.Contains(game.Avatar.DoubleTaskHero, game.Player.Heroes.Keys);

        game.GoTo(TestWorld.Start.AddMonths(1));
        // In a new month the old points open nothing, and the hero on offer is again one the
        // player lacks.
        Assert.False(Claim(others[0]));
        Assert.DoesNotContain(game.Avatar.DoubleTaskHero, game.Player.Heroes.Keys);

        bool Claim(ZOR_Data_DoubleTaskRewards step)
        {
            game.Session.Ask(new CGReceiveDoubleRewardsRequest { ID = step.ID });
            return game.Session.Last<GCReceiveDoubleRewardsResult>().bSuccess;
        }
    }

    [Fact]
    public void What_was_earned_in_a_pass_and_not_taken_comes_by_letter()
    {
        var steps = game.Tables.DoubleTaskRewards.Where(static step => step.PayType == (int)EPaymentType.DoubleTask2).Take(2).ToList();
        game.World.Change(game.Session, player =>
        {
            // The points reach the second step, which covers the first as well.
            player.AddPassPoints(steps[0].NeedScoreType, steps[1].NeedScoreCount);
            Purchases.Paid(player, player.Tables.Payment.Single(static product => product.payType == (int)EPaymentType.DoubleTask2));
        });
        // A claim takes one side of a step. This one takes the free rewards of the first, which
        // leaves its golden side and both sides of the second for the letter.
        game.Session.Ask(new CGReceiveDoubleRewardsRequest { ID = steps[0].ID });
        game.GoTo(TestWorld.Start.AddMonths(1));
        var letter = Assert.Single(game.Player.Mails.All, static mail => mail.subject == "Mail_Pass_Subject");
        // Rewards with the same id are added up in the order in which each id first appears:
        // (7,2), (9,1), (7,3) would give "7,5" and "9,1". The letter must have the same sums in
        // the same order.
        Assert.Equal(steps[0].PayRewards.Concat(steps[1].Rewards).Concat(steps[1].PayRewards).GroupBy(static part => part.field1).Select(static parts => $"{parts.Key},{parts.Sum(static part => part.field2)}"),
            letter.sAttachment.Split('|'));
    }

    [Fact]
    public void A_pass_that_is_bought_opens_its_golden_side_until_the_month_ends()
    {
        var step = game.Tables.DoubleTaskRewards.First(static step => step.PayType == (int)EPaymentType.DoubleTask2);
        var pass = game.Tables.Payment.Single(static product => product.payType == (int)EPaymentType.DoubleTask2);
        game.World.Change(game.Session, player => player.AddPassPoints(step.NeedScoreType, step.NeedScoreCount));
        // Without the pass a step pays its free side once.
        Assert.Equal((true, false), (Claim(), Claim()));

        // Worlds from before the golden side hold such marks.
        game.Avatar.AddPaiedDoubleTaskRewardReceived(step.ID);
        game.World.Change(game.Session, player => Purchases.Paid(player, pass));
        // Counted after the purchase, so that the difference shows what the claim brings and not
        // what buying the pass may have given.
        var had = game.Count(step.PayRewards[1].field1);
        // The golden side pays once despite the mark set before the purchase.
        Assert.Equal((true, false), (Claim(), Claim()));
        Assert.Equal(had + step.PayRewards[1].field2, game.Count(step.PayRewards[1].field1));
        Assert.Equal(PurchaseObstacle.Owned, game.Avatar.GetPurchaseObstacle(pass));

        // Its tasks count from the first of the month on, and pay once.
        var summons = game.Tables.DoubleTasks.First(static task => task.ParamName == ParamNameDefs.DoubleTaskPullNumber);
        var (points, crown) = (game.Avatar.GetPassScore(step.NeedScoreType), game.Avatar.GetPassScore(InitValueDefs.ID_DoubleTaskScore5));
        game.World.Change(game.Session, player => player.Count(EDailyTaskType.DrawHero, summons.Count));
        // One summon beyond the required count must not pay the task again.
        game.World.Change(game.Session, static player => player.Count(EDailyTaskType.DrawHero));
        var brought = summons.Rewards[0].field2;
        // The task's points go to this pass and in equal number to the score of the fifth one.
        Assert.Equal((points + brought, crown + brought), (game.Avatar.GetPassScore(step.NeedScoreType), game.Avatar.GetPassScore(InitValueDefs.ID_DoubleTaskScore5)));

        game.GoTo(TestWorld.Start.AddMonths(1));
        // With the new month the step is closed and the pass may be bought again.
        Assert.Equal((false, PurchaseObstacle.None), (Claim(), game.Avatar.GetPurchaseObstacle(pass)));

        bool Claim()
        {
            game.Session.Ask(new CGReceiveDoubleRewardsRequest { ID = step.ID });
            return game.Session.Last<GCReceiveDoubleRewardsResult>().bSuccess;
        }
    }

    [Fact]
    public void Feats_of_patrons_wait_for_the_first_purchase()
    {
        const int levelTen = 20201;
        game.World.Change(game.Session, static player => player.SetLevel(10));
        // The level is reached, but without a purchase the feat does not pay.
        Assert.False(Claim());
        game.World.Change(game.Session, player => Purchases.Paid(player, game.Tables.Payment.First()));
        Assert.Equal((true, false), (Claim(), Claim()));

        bool Claim()
        {
            game.Session.Ask(new CGAssignmentReceiveRewardsRequest { assignmentID = levelTen });
            return game.Session.Last<GCAssignmentReceiveRewardsResult>().bSuccess;
        }
    }

    [Fact]
    public void A_weekday_has_its_gift_each_week()
    {
        // It is Wednesday.
        Assert.Equal([false, true, false], new[] { Claim(2), Claim(3), Claim(3) });
        // Seven days later it is Wednesday again, so gift 3 is open once more.
        game.GoTo(TestWorld.Start.AddDays(7));
        Assert.True(Claim(3));

        bool Claim(int gift)
        {
            game.Session.Ask(new CGReceiveActivityRewardRequest { activityID = gift });
            return game.Session.Last<GCReceiveActivityRewardResult>().eResult == GCReceiveActivityRewardResult.EResult.Success;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_letter_that_goes_leaves_what_was_in_it(bool byAge)
    {
        var diamonds = game.Avatar.Money;
        // Single also makes sure that a new player has exactly one letter with 50 of item 1002, or
        // the sum below would prove nothing.
        var letter = game.Player.Mails.All.Single(mail => mail.sAttachment.Contains("1002,50"));
        if (byAge)
            game.GoTo(TestWorld.Start.AddDays(31));
        // An old letter goes when the list is asked for after 31 days, a younger one when the
        // player deletes it. Either way its 50 diamonds must arrive.
        game.Session.Ask(byAge ? new CGSelectMailListRequest() : new CGDeleteMailRequest { mailID = letter.mailID });
        Assert.Equal(diamonds + 50, game.Avatar.Money);
        Assert.DoesNotContain(game.Player.Mails.All, mail => mail.mailID == letter.mailID);

        // Whoever deletes a letter has it in view.
        Assert.Equal(byAge, game.Session.Sent.OfType<GCReceiveItemNotify>().Any(static news => news.items.Exists(static item => item is { contentID: 1002, num: 50 })));
    }

    [Fact]
    public void News_that_clients_ask_for_with_each_login_come_once_a_week()
    {
        // Reminders from the start of the world would otherwise be mixed up with the one under
        // test.
        game.Player.Reminders.Clear();
        Assert.Equal((int)ETriggers.FirstOpenIAPStore, LogIn());
        Assert.Equal(0, LogIn());
        game.GoTo(TestWorld.Start.AddDays(7));
        Assert.Equal((int)ETriggers.FirstOpenIAPStore, LogIn());

        // Does what a client does at login: it asks for the news and then fetches what is due,
        // where 0 means nothing.
        int LogIn()
        {
            game.Session.Ask(new CGSetTriggerRequest { eTrigger = (int)ETriggers.FirstOpenIAPStore });
            game.Session.Ask(new CGGetTriggerRequest());
            return game.Session.Last<GCGetTriggerResult>().eTrigger;
        }
    }
}
