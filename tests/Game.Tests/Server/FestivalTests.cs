/*
 * Moves the clock in and around the monthly festival and checks what it opens, pays and takes
 * back. Enter tries a stage of its tale, and the tests add draws, chests, letters and reminders.
 * The fixed dates lie in 2026, and the tests go forward from one to the next, since what a
 * festival leaves behind shows only on a later day. Each test case has a world of its own.
 */
using Server.Commands;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Server;

public sealed class FestivalTests : IDisposable
{
    const int FirstStage = 130100, FirstChest = 13011;

    // The third Monday of July and of August.
    static readonly DateTime Monday = new(2026, 7, 20), Next = new(2026, 8, 17);

    readonly TestWorld game = new();

    public FestivalTests() => game.World.Change(game.Session, static player =>
    {
        player.SetLevel(30);
        player.Grant(InitValueDefs.FocusedTickPullID, 5);
    });

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(6, 15)] // The earliest day that it can be, and the latest.
    [InlineData(9, 21)]
    public void It_lasts_a_week_from_the_third_Monday_on(int month, int day)
    {
        var begins = new DateTime(2026, month, day);
        // Where is lazy, so the clock is set day by day only while Assert.Equal reads the
        // sequence. Each day is tried a minute before midnight; for June the days 15 to 21 must
        // remain.
        var on = Enumerable.Range(1, DateTime.DaysInMonth(2026, month)).Where(date =>
        {
            game.SetTime(new(2026, month, date, 23, 59, 0));
            return game.Avatar.IsFestivalOn;
        });
        Assert.Equal(Enumerable.Range(begins.Day, 7), on);
        // The first minute of the Monday counts as well, which the late hour above does not show.
        game.SetTime(begins);
        Assert.True(game.Avatar.IsFestivalOn);
    }

    [Fact]
    public void Its_tale_and_its_boats_come_and_go_with_it()
    {
        Assert.Equal((false, false), (Enter(), Summon()));
        game.GoTo(Monday);
        Assert.Equal((true, true), (Enter(), Summon()));
        Assert.Equal(3, game.Tables.HeroBase.GetElement(game.Avatar.ServerCouponHeroID)?.InitHero_star_lv);
        game.GoTo(Monday.AddDays(7));
        Assert.Equal((false, false, 0), (Enter(), Summon(), game.Avatar.ServerCouponHeroID));

        bool Summon()
        {
            game.Session.Ask(new CGCouponRequest { couponID = DrawKind.Festival, count = 1 });
            return game.Session.Last<GCCouponResult>().eResult == GCCouponResult.EResult.Success;
        }
    }

    [Fact]
    public void Each_month_tells_its_tale_anew_and_pays_for_it_again()
    {
        foreach (var day in new[] { Monday, Next })
        {
            game.GoTo(day);
            // In August this shows that the record of July is gone, and that the fight left open
            // then has written none.
            Assert.Null(game.Player.Stages[FirstStage]);
            var stars = game.Avatar.TotalStar;
            foreach (var stage in game.Tables.PVEStage.Where(static stage => stage.ChapterI == 130))
            {
                // Filled up before each stage, so that no entry fails for want of energy.
                game.Avatar.Energy = 100;
                Assert.True(Enter(stage.ID));
                game.Session.Ask(new CGLevelEndRequest { levelID = stage.ID, star = 3 });
            }

            // They would count again each month.
            Assert.Equal(stars, game.Avatar.TotalStar);
            game.Session.Ask(new CGReceivePVEStarRewardRequest { id = FirstChest });
            Assert.True(game.Session.Last<GCReceivePVEStarRewardResult>().bSuccess);

            // Nobody keeps a fight for the next one.
            Assert.True(Enter());
            // Two weeks later the festival is over, so the end of the fight comes too late. For
            // July this is the 3rd of August, and the next round looks for traces of it.
            game.GoTo(day.AddDays(14));
            game.Session.Ask(new CGLevelEndRequest { levelID = FirstStage, star = 3 });
        }
    }

    [Theory]
    [InlineData(7)]
    [InlineData(28)] // The next festival.
    public void Chests_that_were_left_full_come_by_letter(int daysLater)
    {
        game.GoTo(Monday);
        game.World.Change(game.Session, static player =>
        {
            // Three stars on each stage fill the chests without a fight. Only the first chest is
            // then opened by hand.
            foreach (var stage in player.Tables.PVEStage.Where(static stage => stage.ChapterI == 130))
                player.Stages.Put(new() { levelID = stage.ID, levelStar = 3 });
        });
        game.Session.Ask(new CGReceivePVEStarRewardRequest { id = FirstChest });
        game.GoTo(Monday.AddDays(6));
        Assert.DoesNotContain(game.Player.Mails.All, IsLetter);
        game.GoTo(Monday.AddDays(daysLater));
        // Coming back on the next day must not bring the letter a second time, which Assert.Single
        // checks below.
        game.GoTo(Monday.AddDays(daysLater + 1));
        // The letter joins its parts by '|', each as "field1,field2", in the order of the table.
        // The opened chest must be missing, or it would be paid twice.
        Assert.Equal(game.Tables.PVEStarRewards.Where(static chest => chest.ChapterId == 130 && chest.ID != FirstChest).SelectMany(static chest => chest.rewards).Select(static part => $"{part.field1},{part.field2}"),
            Assert.Single(game.Player.Mails.All, IsLetter).sAttachment.Split('|'));

        static bool IsLetter(MailItemInfo mail) => mail.subject == "Mail_Festival_Subject";
    }

    [Fact]
    public void Whoever_comes_within_the_week_hears_of_it_first_and_once()
    {
        game.Player.Reminders.Clear();
        // This reminder is older than the festival's and is never told: the answers are the
        // festival, the duel reminder and then nothing.
        game.Player.Remind((int)ETriggers.MonthlyFirstDay);
        game.Player.Remind((int)ETriggers.UnlockPVPAndNotEntry);
        game.GoTo(Monday.AddDays(3));
        Assert.Equal((int)ETriggers.MonthlyThirdMonday, News());
        Assert.Equal((int)ETriggers.UnlockPVPAndNotEntry, News());
        game.GoTo(Monday.AddDays(4));
        Assert.Equal(0, News());

        // Nobody is sent to a festival that is over.
        game.GoTo(Next);
        // Nobody asks during the August week, so its reminder is still waiting when the festival
        // ends and has to be dropped.
        game.GoTo(Next.AddDays(7));
        Assert.Equal(0, News());

        int News()
        {
            game.Session.Ask(new CGGetTriggerRequest());
            return game.Session.Last<GCGetTriggerResult>().eTrigger;
        }
    }

    /// <summary>
    /// Asks for the stage and tells whether it was opened. A success leaves a fight begun, which
    /// only CGLevelEndRequest ends.
    /// </summary>
    bool Enter(int stage = FirstStage)
    {
        game.Session.Ask(new CGEnterLevelRequest { levelID = stage });
        return game.Session.Last<GCEnterLevelResult>().eResult == GCEnterLevelResult.EResult.Success;
    }
}
