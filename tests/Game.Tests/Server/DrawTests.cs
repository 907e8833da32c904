/*
 * Runs draws against a test world and checks what comes out of them. Some tests send coupon
 * requests through a session and read the last result, so tickets, money and the player's heroes
 * take part. The others call Boats.Next directly with a fixed random seed, which leaves the player
 * out and allows many thousands of draws. Those pass a counter by reference, and its return to 0
 * marks that one of the best has just come. A constructor-built TestWorld is shared by the steps
 * of one test only, since xUnit creates a new instance for each case.
 */
using Server.Commands;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;
using EResult = Shared.Net.Packets.GCCouponResult.EResult;

namespace Game.Tests.Server;

public sealed class DrawTests : IDisposable
{
    readonly TestWorld game = new();

    public void Dispose() => game.Dispose();

    [Theory]
    // Draw, its ticket, and the setting that says after how many the best is sure.
    [InlineData(1, InitValueDefs.BaseTickPullID, 7, 1)]
    [InlineData(3, InitValueDefs.AdvanceTickPullID, 8, 2)]
    [InlineData(5, InitValueDefs.FocusedTickPullID, 9, 3)]
    public void The_best_comes_at_the_latest_when_it_is_sure(int draw, int ticket, int setting, int stars)
    {
        // Forty requests of ten make 400 draws, enough for the promise to be put to the test again
        // and again.
        const int rounds = 40;
        // Tops the tickets up to exactly 400 whatever the player starts with, so the count left at
        // the end tells how many were paid.
        game.World.Change(game.Session, player => player.Grant(ticket, 10 * rounds - game.Count(ticket)));
        var drawn = new List<int>();
        for (var round = 0; round < rounds; round++)
        {
            game.Session.Ask(new CGCouponRequest { couponID = draw, count = 10 });
            drawn.AddRange(game.Session.Last<GCCouponResult>().lItems1.Select(item => item.contentID));
        }

        // The very first brass boat is free.
        Assert.Equal((10 * rounds, draw == DrawKind.Brass ? 1 : 0), (drawn.Count, game.Count(ticket)));
        // The limit comes from the same table that the game uses, so a changed setting does not
        // break the test.
        var sure = PackedText.Int(game.Tables.GameConfig.GetElement(setting)!.Value);
        // Keeps the places of the best heroes in the row of draws. A drawn item that is no hero
        // has no row in HeroBase, gives null and fails the comparison.
        var best = drawn.Index().Where(item => game.Tables.HeroBase.GetElement(item.Item)?.InitHero_star_lv >= stars).Select(item => item.Index).ToList();
        // Pairs each place with the one before it. The leading -1 stands before the first draw:
        // with a limit of 10, a first best hero at place 9 gives 9 - (-1) = 10 and just passes.
        Assert.All(best.Prepend(-1).Zip(best), pair => Assert.InRange(pair.Second - pair.First, 1, sure));
        Assert.All(drawn.Where(item => game.Tables.HeroBase.Contains(item)), hero => Assert.Contains(hero, game.Player.Heroes.Keys));
    }

    [Theory]
    [InlineData(DrawKind.Paper)]
    [InlineData(DrawKind.Brass)]
    [InlineData(DrawKind.Golden)]
    [InlineData(DrawKind.Black)]
    public void The_chances_that_players_read_hold(int draw)
    {
        const int boats = 250_000;
        var (rules, kind) = (game.World.Rules, DrawKind.Of(draw)!);
        var (drawn, since, free) = (new Dictionary<int, int>(), 0, 0);
        // The guest 0 favours no hero, and the fixed seed gives the same draws in every run.
        var (fleet, random) = (new Boats(rules, kind, guest: 0), new Random(7));
        for (var i = 0; i < boats; i++)
        {
            // A promised hero is no matter of chance.
            var isPromised = since == kind.Sure(rules.Tables) - 1;
            // Next also moves the counter on, which is why the promise is worked out before this
            // call. Whatever is no hero counts as 0 stars.
            var stars = rules.Tables.HeroBase.GetElement(fleet.Next(random, ref since).contentID)?.InitHero_star_lv ?? 0;
            if (isPromised)
            {
                Assert.True(stars >= kind.Best);
                continue;
            }

            // Only draws left to chance are counted, since promised ones would lift the share of
            // the best above the table's.
            free++;
            drawn[stars] = drawn.GetValueOrDefault(stars) + 1;
        }

        var chances = kind.Chances(rules.Items);
        Assert.All(chances, chance =>
        {
            // field1 holds the stars and field2 the weight, so a weight of 5 among a sum of 100 is
            // a share of 0.05.
            var share = chance.field2 / (double)chances.Sum(other => other.field2);
            // The tolerance is about five standard deviations and shrinks with more draws. For a
            // share of 0.01 and 250,000 draws it is 5 * sqrt(0.01 / 250,000) = 0.001, so 0.009 to
            // 0.011 passes. Stars that never came up have no entry, and the lookup throws.
            Assert.InRange(drawn[chance.field1] / (double)free, share - 5 * Math.Sqrt(share / free), share + 5 * Math.Sqrt(share / free));
        });
    }

    [Fact]
    public void The_guest_of_golden_boats_is_among_the_best_and_as_likely_as_all_others_of_them()
    {
        for (var fortnight = 0; fortnight < 26; fortnight++)
        {
            game.SetTime(new DateTime(2026, 1, 5).AddDays(14 * fortnight));
            var (kind, guest) = (DrawKind.Of(DrawKind.Golden)!, Rewards.MonthHero(game.World.Rules));
            Assert.Contains(guest, DrawKind.Born(game.Tables, kind.Best));
            // The guest is checked for every fortnight, but the costly count of draws is made for
            // the first alone.
            if (fortnight > 0)
                continue;
            var (fleet, random, since) = (new Boats(game.World.Rules, kind, guest), new Random(7), 0);
            // LINQ takes the draws one by one, so Where sees the counter as that very draw left
            // it. Putting a ToList between the two would compare each draw with the final counter.
            var best = Enumerable.Range(0, 50_000).Select(_ => fleet.Next(random, ref since).contentID).Where(_ => since == 0).ToList();
            Assert.InRange(best.Count(hero => hero == guest) / (double)best.Count, 0.45, 0.55);
        }

        // Nobody comes for the last day of a year alone.
        for (var newYear = new DateTime(2027, 1, 1); newYear.Year < 2033; newYear = newYear.AddYears(1))
            Assert.Single(new[] { newYear.AddDays(DateTime.IsLeapYear(newYear.Year - 1) ? -2 : -1), newYear }.Select(day =>
            {
                // 26 fortnights make 364 days, so day 365 would begin another one. That day is 31
                // December, or 30 December in a leap year, and it must have the same guest as New
                // Year's Day.
                game.SetTime(day);
                return Rewards.MonthHero(game.World.Rules);
            }).Distinct());

        // The table names the fortnight beside the row's own number.
        game.SetTime(new(2026, 1, 5));
        // The ids and months are crossed on purpose: a search by id 1 would find 10107, and only a
        // search by month 1 finds 10109.
        var guests = new GameTables { TrailHero = [new() { id = 1, month = 2, heroID = 10107 }, new() { id = 2, month = 1, heroID = 10109 }] };
        Assert.Equal(10109, Rewards.MonthHero(new(new(guests), game.World.Rules.Clock)));
    }

    [Fact]
    public void Black_and_festive_boats_find_whom_they_look_for()
    {
        foreach (var (kind, guest) in new[] { (DrawKind.Of(DrawKind.Black)!, 10107), (DrawKind.Of(DrawKind.Festival)!, 10003) })
        {
            var (fleet, random, since) = (new Boats(game.World.Rules, kind, guest), new Random(7), 0);
            var best = new List<int>();
            // The pattern "is var hero" matches whatever comes and only names it. The counter is
            // read after the draw because && evaluates its left side first.
            for (var i = 0; i < 2000; i++)
                if (fleet.Next(random, ref since).contentID is var hero && since == 0)
                    best.Add(hero);
            // Assert.All passes on an empty list, so this makes sure that there was something to
            // check.
            Assert.NotEmpty(best);
            Assert.All(best, hero => Assert.Equal(guest, hero));
        }
    }

    [Fact]
    public void The_first_brass_boat_is_free_and_what_it_brought_stays_when_its_answer_is_lost()
    {
        var before = game.Count(InitValueDefs.AdvanceTickPullID);
        game.Session.Ask(new CGCouponRequest { couponID = DrawKind.Brass, count = 1 });

        // The link breaks before anybody reads the answer.
        var avatar = game.Player.Id;
        // The draw is already booked when the link goes, so the new session below must find the
        // hero without having seen the result.
        game.World.Disconnected(game.Session);
        var next = new TestSession(game.World);
        next.SignIn("4711", "device");
        next.Ask(new CGSelectAvatarRequest { avatarID = avatar });
        Assert.Contains(DrawKind.FirstGuest, next.Player!.Heroes.Keys);
        Assert.Equal(before, next.Player.Avatar.BagComponent.GetItemCountsByContentID(InitValueDefs.AdvanceTickPullID));
        // The free boat is used up too, otherwise a broken link would bring another one.
        Assert.False(DrawKind.Of(DrawKind.Brass)!.IsFirst(next.Player.Avatar));
    }

    [Fact]
    public void Nothing_comes_without_a_ticket_or_the_diamonds()
    {
        game.World.Change(game.Session, player => player.Avatar.VipLevel = 4);
        Assert.Equal(EResult.NotEnoughCount, Draw(new() { couponID = DrawKind.Golden, count = 1 }));
        // A negative count is refused like a missing ticket.
        Assert.Equal(EResult.NotEnoughCount, Draw(new() { couponID = DrawKind.Paper, count = -1 }));
        Assert.Equal(EResult.NotEnoughCount, Draw(new() { couponID = DrawKind.Festival, count = 1 }));
        Assert.Equal(EResult.NotEnoughMoney, Draw(new() { couponID = DrawKind.Wish, count = 1, useMoney = true }));
        // The same request that failed a line before now succeeds, so the money alone makes the
        // difference.
        game.World.Change(game.Session, player => player.Grant(InitValueDefs.ID_MONEY, 500));
        Assert.Equal(EResult.Success, Draw(new() { couponID = DrawKind.Wish, count = 1, useMoney = true }));

        EResult Draw(CGCouponRequest request)
        {
            game.Session.Ask(request);
            return game.Session.Last<GCCouponResult>().eResult;
        }
    }
}
