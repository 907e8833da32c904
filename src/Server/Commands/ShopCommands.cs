using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>Shops whose goods are drawn anew from time to time, or at once for a ticket.</summary>
static class ShopCommands
{
    const int RefreshTimeRow = 3;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGRefreshRandomShopRequest, GCRefreshRandomShopResult>((player, request, answer) =>
        {
            var shop = (ERandomShopType)request.randomShopType;
            var isPaid = !IsDue(world, player, shop);
            var isKnown = world.Rules.Tables.RandomShop.Any(row => row.shopType == request.randomShopType);
            if (!isKnown || isPaid && !player.Pay(world.Rules.Items.GetRefreshTicketID(), 1))
                answer.eResult = GCRefreshRandomShopResult.EResult.NotEnoughMoney;
            else
                Draw(world, player, shop);
        });
        on.On<CGRandomShopBuyRequest, GCRandomShopBuyResult>((player, request, answer) =>
        {
            (answer.randomShopType, answer.goodID) = (request.randomShopType, request.goodID);
            answer.eResult = Buy(player, (ERandomShopType)request.randomShopType, request.goodID);
        });
    }

    /// <summary>The normal shop gets new goods every three hours, the others at one time of the day that a setting tells.</summary>
    static bool IsDue(GameWorld world, Player player, ERandomShopType shop)
    {
        var (period, offset) = shop == ERandomShopType.NormalShop ? (InitValueDefs.ThreeHourSeconds, 0) : (InitValueDefs.OneDaySeconds, RefreshSecond(world));
        return !player.Avatar.HasRandomShop(shop) || (player.Avatar.OnGetRandomShopStartTime(shop) - offset) / period != (world.Rules.Now - offset) / period;
    }

    static int RefreshSecond(GameWorld world) => world.Rules.Tables.GameConfig.GetElement(RefreshTimeRow)?.Value.Split(':') is [var hour, var minute]
        ? PackedText.Int(hour) * InitValueDefs.OneHourSeconds + PackedText.Int(minute) * 60
        : 0;

    static void Draw(GameWorld world, Player player, ERandomShopType shop)
    {
        var goods = new List<ZOR_Data_RandomShop>();
        foreach (var slot in world.Rules.Tables.RandomShop.Where(row => row.shopType == (int)shop).Select(row => row.sellPos).Distinct().Order())
        {
            var candidates = world.Rules.Items.OnGetRandomGoods((int)shop, slot, player.Avatar.Level, [.. goods.Select(row => row.id)]);
            if (world.Rules.Items.OnGetOneRandomGoods(candidates) is { } drawn)
                goods.Add(drawn);
        }

        player.Avatar.randomShopComponent.OnSave(shop, goods.Select(row => new ARandomShopCell(row.id, row.sellCount, false)));
        player.Avatar.SetParamValue(AAvatarCommon.GetRandomShopStartTimeParamName(shop), world.Rules.Now, false);
    }

    static GCRandomShopBuyResult.EResult Buy(Player player, ERandomShopType shop, int id)
    {
        // What the coupon shop sells is the same for everybody and never runs out.
        var avatar = player.Avatar;
        var isFixed = shop == ERandomShopType.CouponShop;
        if (player.Tables.RandomShop.GetElement(id) is not { } goods || goods.shopType != (int)shop
            || !isFixed && avatar.randomShopComponent.OnGetShopCell(shop, id) is not { bSellOut: false })
            return GCRandomShopBuyResult.EResult.NoSuchGoods;
        if (avatar.VipLevel < goods.sellVipLevel)
            return GCRandomShopBuyResult.EResult.LowVip;
        if (goods.MonthlyLimit > 0 && avatar.ReachMontylyLimit(id, goods.MonthlyLimit))
            return GCRandomShopBuyResult.EResult.MonthlyLimit;
        var count = isFixed ? goods.sellCount : avatar.randomShopComponent.OnGetShopCell(shop, id)!.goodCount;
        if (!player.Pay(goods.costType, (long)goods.costPrice * count))
            return GCRandomShopBuyResult.EResult.NotEnoughMoney;
        player.Grant(goods.itemID, count);
        avatar.randomShopComponent.OnSetShopCellSellOut(shop, id);
        if (goods.MonthlyLimit > 0)
            avatar.AddMonthlyLimit(id, 1);
        player.Count(EDailyTaskType.BuyGoods);
        return GCRandomShopBuyResult.EResult.Success;
    }
}
