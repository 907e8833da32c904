using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Server.Commands;

/// <summary>Hands over what was paid for.</summary>
public static class Purchases
{
    /// <summary>An order for the product. One that nobody has paid is used again.</summary>
    public static PurchaseOrder Order(Player player, int product)
    {
        if (player.Orders.All.FirstOrDefault(order => order.productID == product && !order.hasArrived) is { } open)
            return open;
        var order = new PurchaseOrder { number = player.Orders.All.Select(order => order.number).DefaultIfEmpty().Max() + 1, productID = product };
        player.Orders.Put(order);
        return order;
    }

    /// <summary>The money for a product has come. The order is closed together with what it brings, so it brings that once.</summary>
    public static void Paid(Player player, ZOR_Data_Payment product)
    {
        var order = Order(player, product.id);
        order.hasArrived = true;
        player.Orders.Put(order);
        Deliver(player, product);
    }

    static void Deliver(Player player, ZOR_Data_Payment product)
    {
        var (avatar, type) = (player.Avatar, (EPaymentType)product.payType);
        List<Int2> goods = [new(InitValueDefs.ID_MONEY, product.gainMoney)];
        if (player.Once(ParamNameDefs.PayIDs, product.id))
            goods.AddRange(product.FirstBonus);
        if (AAvatarCommon.IsHeroCard(type))
            goods.AddRange(player.Tables.MonthSubscriptionHeroes.Where(guest => guest.month == type - EPaymentType.HeroMonthlyCard1 + 1).Select(guest => new Int2(guest.heroID, 1)));
        if (!IsDaily(type))
            goods.AddRange(product.gainItems);
        foreach (var (item, count) in goods.Where(part => part.field2 > 0).GroupBy(part => part.field1).Select(parts => (parts.Key, parts.Sum(part => part.field2))))
        {
            player.Grant(item, count);
            player.Announce(Rewards.Meant(player, item), count);
        }

        player.AddVipExp(product.gainVIPExp);
        avatar.TotalPayScore += product.price;
        if (product.TimeLimit is >= 1 and <= 3)
            avatar.OnAddPayLimits(product.id);
        if (type == EPaymentType.GiftPackage)
            avatar.SetParamValue($"{ParamNameDefs.PayGiftPackagePre}{product.id}", 1, false);
        else if (type == EPaymentType.Ensurance)
            avatar.PayEnsurance = 0;
        else if (type is >= EPaymentType.DoubleTask1 and <= EPaymentType.DoubleTask6)
            OpenPass(player, type);
        else if (InitValueDefs.NeedReceiptPayments.Contains(type))
            StartCard(player, product);
    }

    static void OpenPass(Player player, EPaymentType pass)
    {
        player.Avatar.SetParamValue($"{ParamNameDefs.PayTypePre}{(int)pass}", 1, false);

        // Steps once counted as over where they had no golden side; nothing of it can have been taken before now.
        foreach (var step in player.Tables.DoubleTaskRewards.Where(step => step.PayType == (int)pass))
            player.Avatar.DeletePaiedDoubleTaskRewardReceived(step.ID);
        player.PayGoldenTasks();
    }

    /// <summary>These cards bring their items each day, the others at once.</summary>
    static bool IsDaily(EPaymentType type) => InitValueDefs.NeedReceiptPayments.Contains(type) && !AAvatarCommon.IsHeroCard(type);

    static void StartCard(Player player, ZOR_Data_Payment product)
    {
        var (avatar, type) = (player.Avatar, product.payType);
        var name = $"{ParamNameDefs.PayCouponPre}{type}";

        // One that still runs gets longer, and has brought what is due today.
        if (avatar.OnGetPayCoupon(type) == 0)
            avatar.SetParamValue($"{ParamNameDefs.PayCouponReceivePre}{type}", avatar.Rules.Now - InitValueDefs.OneDaySeconds, false);
        avatar.AddParamValue(name, InitValueDefs.PayCouponCount, true);
        avatar.OnSetPayCouponID(type, product.id);
        if (AAvatarCommon.IsHeroCard((EPaymentType)type))
            avatar.LastHeroCardBoughtMonth = avatar.Rules.Clock.MonthFromBegin;
        BringCards(player);
    }

    /// <summary>Sends what the cards bring each day, also for days on which the player was away.</summary>
    public static void BringCards(Player player)
    {
        var avatar = player.Avatar;
        foreach (int type in InitValueDefs.NeedReceiptPayments)
        {
            if (avatar.OnGetPayCoupon(type) is not (> 0 and var left) || player.Tables.Payment.GetElement(avatar.OnGetPayCouponID(type)) is not { } card)
                continue;
            var received = $"{ParamNameDefs.PayCouponReceivePre}{type}";
            var last = GameClock.time_begin.AddSeconds(avatar.GetInt64ParamValue(received)).Date;
            var days = Math.Clamp((avatar.Rules.Clock.Now.Date - last).Days, 0, left);

            // Clients count a month from here on. The card ends with the day on which nothing is left of it.
            avatar.SetMonthSubscriptionReceiptCheckTime(type, GameClock.SecondsFromBegin(avatar.Rules.Clock.Now.Date.AddDays(left - days)) - InitValueDefs.MonthlyCardSeconds);
            if (days == 0)
                continue;
            avatar.SetParamValue($"{ParamNameDefs.PayCouponPre}{type}", left - days, false);
            avatar.SetParamValue(received, avatar.Rules.Now, false);
            avatar.OnSetPayCouponExpireDate(type, avatar.Rules.Clock.SecondsFrom19700101ms() + (left - days) * 1000L * InitValueDefs.OneDaySeconds);
            var goods = Enumerable.Range(1, days).SelectMany(day => IsDaily((EPaymentType)type)
                ? card.gainItems
                : avatar.Rules.Items.OnGetMonthSubscriptionRewards(last.AddDays(day).Day, avatar.VipLevel)?.rewards ?? []);
            MailCommands.Send(player, card.name, "Mail_Card_Content", goods.GroupBy(part => avatar.Rules.Items.ItemTranslation(part.field1))
                .Select(parts => new Int2(parts.Key, parts.Sum(part => part.field2))));
        }
    }
}
