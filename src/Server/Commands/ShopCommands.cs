using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>Shops whose goods are drawn anew: the normal one every three hours, the others each day, and all for a ticket.</summary>
static class ShopCommands
{
    const int Ticket = 110128;
    const int NormalShopSeconds = 3 * 3600;
    const int DaySeconds = 86400;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGRefreshRandomShopRequest, GCRefreshRandomShopResult>((player, request, answer) =>
        {
            var shop = (ERandomShopType)request.randomShopType;
            var isPaid = !IsDue(world, player, shop);
            var isKnown = world.Rules.Tables.RandomShop.Any(row => row.shopType == request.randomShopType);
            if (!isKnown || isPaid && !player.Pay(world, Ticket, 1))
                answer.eResult = GCRefreshRandomShopResult.EResult.NotEnoughMoney;
            else
                Draw(world, player, shop);
        });
        on.On<CGRandomShopBuyRequest, GCRandomShopBuyResult>((player, request, answer) =>
        {
            (answer.randomShopType, answer.goodID) = (request.randomShopType, request.goodID);
            answer.eResult = Buy(world, player, (ERandomShopType)request.randomShopType, request.goodID);
        });
    }

    static bool IsDue(GameWorld world, Player player, ERandomShopType shop)
    {
        var period = shop == ERandomShopType.NormalShop ? NormalShopSeconds : DaySeconds;
        return !player.Avatar.HasRandomShop(shop) || player.Avatar.OnGetRandomShopStartTime(shop) / period != world.Rules.Now / period;
    }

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

    static GCRandomShopBuyResult.EResult Buy(GameWorld world, Player player, ERandomShopType shop, int id)
    {
        var avatar = player.Avatar;
        if (avatar.randomShopComponent.OnGetShopCell(shop, id) is not { bSellOut: false } cell || world.Rules.Tables.RandomShop.GetElement(id) is not { } goods)
            return GCRandomShopBuyResult.EResult.NoSuchGoods;
        if (avatar.VipLevel < goods.sellVipLevel)
            return GCRandomShopBuyResult.EResult.LowVip;
        if (goods.MonthlyLimit > 0 && avatar.ReachMontylyLimit(id, goods.MonthlyLimit))
            return GCRandomShopBuyResult.EResult.MonthlyLimit;
        if (!player.Pay(world, goods.costType, (long)goods.costPrice * cell.goodCount))
            return GCRandomShopBuyResult.EResult.NotEnoughMoney;
        player.Grant(world, goods.itemID, cell.goodCount);
        avatar.randomShopComponent.OnSetShopCellSellOut(shop, id);
        if (goods.MonthlyLimit > 0)
            avatar.AddMonthlyLimit(id, 1);
        return GCRandomShopBuyResult.EResult.Success;
    }
}
