/*
 * Tests the shops whose goods change with time, the making of things, and what a purchase brings.
 * Each test has its own TestWorld, moves its clock with GoTo and asks through its session.
 * Payments come in through Pay, which hands the product straight to Purchases.Paid, while Order
 * and Check go the client's way; so a test can look at an order before and after its payment.
 */
using Server.Commands;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Xunit;

namespace Game.Tests.Server;

/// <summary>Shops that fill themselves, and what is paid with money.</summary>
public sealed class MarketTests : IDisposable
{
    const int Pouch = 2, FirstParcel = 12, SecondParcel = 13, OilCard = 31, Flask = InitValueDefs.EnergyItem;

    readonly TestWorld game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void New_goods_come_by_themselves_and_at_other_times_for_a_ticket()
    {
        const int ticket = 110128;
        // One request serves for the ticket, for the early question and for Buy, so all of them
        // mean the same shop.
        var refresh = new CGRefreshRandomShopRequest { randomShopType = (int)ERandomShopType.NormalShop };
        foreach (var shop in new[] { ERandomShopType.NormalShop, ERandomShopType.ArenaShop, ERandomShopType.FriendShop, ERandomShopType.GuildShop, ERandomShopType.YuanZhengShop })
            Assert.NotEmpty(game.Avatar.GetShopOffers(shop));

        game.GoTo(TestWorld.Start.AddHours(1));
        game.World.Change(game.Session, player => player.Grant(ticket, 1));
        // Counted after the grant, as the player may have had some already.
        var tickets = game.Count(ticket);
        // Something has to be sold out first, or new goods could not be told from the old.
        Buy();
        game.Session.Ask(refresh);
        Assert.Equal((GCRefreshRandomShopResult.EResult.Success, tickets - 1), (game.Session.Last<GCRefreshRandomShopResult>().eResult, game.Count(ticket)));
        Assert.DoesNotContain(game.Avatar.GetShopOffers(ERandomShopType.NormalShop), game.Avatar.IsSoldOut);

        // A client whose clock is a little ahead asks too early, and pays nothing for that.
        Buy();
        // Two seconds before the shelves turn by themselves the request is answered with Success,
        // but the ticket stays and so does the sold-out offer.
        game.GoTo(TestWorld.Start.AddHours(3).AddSeconds(-2));
        game.Session.Ask(refresh);
        Assert.Equal((GCRefreshRandomShopResult.EResult.Success, tickets - 1), (game.Session.Last<GCRefreshRandomShopResult>().eResult, game.Count(ticket)));
        Assert.Contains(game.Avatar.GetShopOffers(ERandomShopType.NormalShop), game.Avatar.IsSoldOut);
        // Two seconds later the goods are new without any request.
        game.GoTo(TestWorld.Start.AddHours(3));
        Assert.DoesNotContain(game.Avatar.GetShopOffers(ERandomShopType.NormalShop), game.Avatar.IsSoldOut);

        void Buy() => game.Session.Ask(new CGRandomShopBuyRequest { randomShopType = refresh.randomShopType, goodID = game.Avatar.GetShopOffers(ERandomShopType.NormalShop)[0].Goods.ID });
    }

    [Theory, InlineData(1), InlineData(12), InlineData(22), InlineData(40), InlineData(60)]
    public void A_turn_of_the_shelves_changes_most_goods(int level)
    {
        const int ticket = 110128, turns = 10;
        game.GoTo(TestWorld.Start.AddHours(1));
        game.World.Change(game.Session, player =>
        {
            player.SetLevel(level);
            player.Grant(ticket, 100);
        });
        // All shops below SkinShop take part except CouponShop. The hundred tickets granted above
        // are meant to last for ten turns in each.
        foreach (var shop in Enum.GetValues<ERandomShopType>().Where(shop => shop is < ERandomShopType.SkinShop and not ERandomShopType.CouponShop))
            for (var turn = 0; turn < turns; turn++)
            {
                // The ids are copied into a set before the request, since the offers are about to
                // be replaced.
                var before = game.Avatar.GetShopOffers(shop).Select(offer => offer.Goods.itemID).ToHashSet();
                game.Session.Ask(new CGRefreshRandomShopRequest { randomShopType = (int)shop });
                var goods = game.Avatar.GetShopOffers(shop);
                Assert.Equal(goods.Count, goods.DistinctBy(static offer => offer.Goods.itemID).Count());
                // More than half must be new: of eight goods at least five, of seven at least
                // four, as the division rounds down.
                Assert.True(goods.Count(offer => !before.Contains(offer.Goods.itemID)) > goods.Count / 2, $"{shop} at level {level}");
            }
    }

    [Fact]
    public void Prisms_fill_up_what_a_keepsake_is_made_of()
    {
        const int keepsake = 380101, treasure = 110304, prism = InitValueDefs.ID_WANNENG_QUALITY4;
        // Three treasures are too few, and the prisms are to stand in for the rest. The gold is
        // there so that the price cannot be what fails.
        game.World.Change(game.Session, player => player.Grant([new Int2(treasure, 3), new Int2(prism, 3), new Int2(InitValueDefs.ID_GOLD, 100_000)]));
        Assert.Equal((GCCompositeResult.EResult.NotEnoughItem, 0, 3, 3), Make(withPrisms: false));
        // Three treasures and two prisms are used up, five pieces in all, and one craft yields
        // five keepsakes. The failed attempts before and after must take nothing.
        Assert.Equal((GCCompositeResult.EResult.Success, 5, 0, 1), Make(withPrisms: true));
        Assert.Equal((GCCompositeResult.EResult.NotEnoughItem, 5, 0, 1), Make(withPrisms: true));

        (GCCompositeResult.EResult, int, int, int) Make(bool withPrisms)
        {
            game.Session.Ask(new CGCompositeRequest { compositeID = keepsake, count = 1, useWanneng = withPrisms });
            return (game.Session.Last<GCCompositeResult>().eResult, game.Count(keepsake), game.Count(treasure), game.Count(prism));
        }
    }

    [Fact]
    public void What_was_paid_arrives_once_however_often_its_receipt_is_shown()
    {
        var diamonds = game.Avatar.Money;
        var order = Order(Pouch);
        Assert.Equal(GCCreateOrderResult.ECreateOrderResult.Success, order.result);
        // An order that is still open is given out again and no second one is made.
        Assert.Equal(order.orderID, Order(Pouch).orderID);
        Assert.Equal((GCCheckOrderResult.EResult.Paying, diamonds), (Check(order.orderID), game.Avatar.Money));

        Pay(Pouch);
        // Asking twice gives the same answer, and the amounts checked next show that the goods
        // came only once.
        Assert.Equal([GCCheckOrderResult.EResult.Success, GCCheckOrderResult.EResult.Success], [Check(order.orderID), Check(order.orderID)]);
        Assert.Equal((diamonds + 600, 30), (game.Avatar.Money, game.Avatar.VipExp));

        // The bonus was for the first one. Somebody else's order is none of this player's business.
        Pay(Pouch);
        // The second purchase brings 300 and the first brought 600, so half of the first was the
        // bonus.
        Assert.Equal((diamonds + 900, 1), (game.Avatar.Money, game.Avatar.VipLevel));
        Assert.Equal(GCCheckOrderResult.EResult.Failed, Check("somebody-1"));
    }

    [Fact]
    public void Parcels_follow_each_other_and_the_jar_opens_when_it_is_full()
    {
        // The second parcel cannot be ordered until the first is paid for, and the first cannot be
        // ordered again after that.
        Assert.Equal(GCCreateOrderResult.ECreateOrderResult.Fail, Order(SecondParcel).result);
        Pay(FirstParcel);
        Assert.Equal(
            [GCCreateOrderResult.ECreateOrderResult.Success, GCCreateOrderResult.ECreateOrderResult.GiftPackageBought],
            [Order(SecondParcel).result, Order(FirstParcel).result]);

        var jar = game.Tables.Payment.Single(row => row.payType == (int)EPaymentType.Ensurance).ID;
        Assert.Equal(GCCreateOrderResult.ECreateOrderResult.NotEnoughEnsurance, Order(jar).result);
        // The savings are set directly to the full amount, which is what the order waits for;
        // paying then empties the jar.
        game.World.Change(game.Session, player => player.Avatar.PayEnsurance = InitValueDefs.FullSavings);
        Assert.Equal(GCCreateOrderResult.ECreateOrderResult.Success, Order(jar).result);
        Pay(jar);
        Assert.Equal(0, game.Avatar.PayEnsurance);
    }

    [Fact]
    public void A_card_brings_something_for_each_of_its_days_also_to_those_who_were_away()
    {
        Pay(OilCard);
        // The first day's share comes with the payment, which leaves 29 of the 30 days.
        Assert.Equal((1, 29), (Brought(), game.Avatar.OnGetPayCoupon((int)EPaymentType.MonthlyCard2)));
        game.GoTo(TestWorld.Start.AddHours(2));
        Assert.Equal(1, Brought());
        // Days 0 to 4 make five shares, though nobody signed in between. After ninety days the
        // total stops at thirty.
        game.GoTo(TestWorld.Start.AddDays(4));
        Assert.Equal(5, Brought());
        game.GoTo(TestWorld.Start.AddDays(90));
        Assert.Equal((30, 0), (Brought(), game.Avatar.OnGetPayCoupon((int)EPaymentType.MonthlyCard2)));

        // Adds up all the card's mails so far, so the results are totals. An attachment is the
        // flask's id, a comma and a count; without the id and comma only the count is left to
        // parse.
        int Brought() => game.Player.Mails.All.Where(mail => mail.subject == "Card_Oil").Sum(mail => int.Parse(mail.sAttachment.Replace($"{Flask},", ""), System.Globalization.CultureInfo.InvariantCulture));
    }

    [Fact]
    public void A_patron_sees_the_end_of_the_card_come_nearer()
    {
        var card = game.Tables.Payment.Single(static row => row.payType == (int)EPaymentType.MonthlyCard3).ID;
        Pay(card);
        var end = game.Avatar.TempVIPEndTime;
        game.GoTo(TestWorld.Start.AddDays(10));
        Assert.Equal(end, game.Avatar.TempVIPEndTime);
        Pay(card);
        // The second card is added to the old end and not to the present day, so the twenty or so
        // days left are not lost. The assignment also moves end on for the checks below.
        Assert.Equal(end += InitValueDefs.MonthlyCardSeconds, game.Avatar.TempVIPEndTime);
        // The rank holds until one second before the end and is gone at the end itself.
        game.GoTo(GameClock.time_begin.AddSeconds(end - 1));
        Assert.Equal(InitValueDefs.MonthlyCardVIPLevel, game.Avatar.TempVIP);
        game.GoTo(GameClock.time_begin.AddSeconds(end));
        Assert.Equal(0, game.Avatar.TempVIP);
    }

    [Fact]
    public void A_guest_card_brings_the_hero_of_its_month()
    {
        // A hero that the player already has would prove nothing, so the first one still missing
        // is taken.
        var guest = game.Tables.MonthSubscriptionHeroes.First(guest => !game.Player.Heroes.ContainsKey(guest.heroID));
        // The cards follow each other by month: month 1 is HeroMonthlyCard1 itself, month 3 is two
        // further on.
        Pay((int)EPaymentType.HeroMonthlyCard1 + guest.month - 1);
        Assert.Contains(guest.heroID, game.Player.Heroes.Keys);
    }

    GCCreateOrderResult Order(int product)
    {
        game.Session.Ask(new CGCreateOrderRequest { productID = product });
        return game.Session.Last<GCCreateOrderResult>();
    }

    GCCheckOrderResult.EResult Check(string order)
    {
        game.Session.Ask(new CGCheckOrderRequest { orderID = order });
        return game.Session.Last<GCCheckOrderResult>().eResult;
    }

    /// <summary>
    /// No order is needed for this. The product must be in the payment table.
    /// </summary>
    void Pay(int product) => game.World.Change(game.Session, player => Purchases.Paid(player, game.Tables.Payment.GetElement(product)!));
}
