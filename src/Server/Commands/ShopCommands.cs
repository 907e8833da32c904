/*
 * Serves the two requests of the random shops: drawing new goods for a ticket and buying one of
 * the goods on offer. Buy runs through its refusals first, takes the price as the last of them,
 * and only then hands out the goods and marks the cell as sold.
 */
using Server.World;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>Shops whose goods are drawn anew from time to time, or at once for a ticket.</summary>
static class ShopCommands
{
    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGRefreshRandomShopRequest, GCRefreshRandomShopResult>((player, request, answer) =>
        {
            // Clients ask as well when new goods are due by their clock. They come by themselves, so nobody pays for that.
            var shop = (ERandomShopType)request.randomShopType;
            if (Shelves.AreDrawn(shop) && player.Avatar.AreGoodsChanging(shop))
                return;
            // The test of the shop stands before Pay, so a shop whose goods are not drawn costs no
            // ticket.
            if (Shelves.AreDrawn(shop) && player.Pay(world.Rules.Items.GetRefreshTicketID(), 1))
                Shelves.Draw(player, shop);
            else
                answer.eResult = GCRefreshRandomShopResult.EResult.NotEnoughMoney;
        });
        on.On<CGRandomShopBuyRequest, GCRandomShopBuyResult>((player, request, answer) =>
        {
            (answer.randomShopType, answer.goodID) = (request.randomShopType, request.goodID);
            answer.eResult = Buy(player, (ERandomShopType)request.randomShopType, request.goodID);
        });
    }

    static GCRandomShopBuyResult.EResult Buy(Player player, ERandomShopType shop, int id)
    {
        var avatar = player.Avatar;
        if (player.Tables.RandomShop.GetElement(id) is { } row && row.shopType == (int)shop && avatar.VipLevel < row.sellVipLevel)
            return GCRandomShopBuyResult.EResult.LowVip;
        // Without a match Find yields a default offer whose Goods is null, which the next test
        // turns into NoSuchGoods.
        var offer = avatar.GetShopOffers(shop).Find(offer => offer.Goods.id == id);
        if (offer.Goods is not { } goods || offer.Cell is { bSellOut: true })
            return GCRandomShopBuyResult.EResult.NoSuchGoods;
        if (avatar.IsMonthlyLimitReached(goods))
            return GCRandomShopBuyResult.EResult.MonthlyLimit;
        // Pay takes the price as soon as it succeeds, so each check that can refuse has to stand
        // above it.
        if (!player.Pay(goods.costType, offer.Price))
            return GCRandomShopBuyResult.EResult.NotEnoughMoney;
        player.Grant(goods.itemID, offer.Count);
        avatar.randomShopComponent.OnSetShopCellSellOut(shop, id);
        // Only goods with a limit above zero are counted for the month.
        if (goods.MonthlyLimit > 0)
            avatar.AddMonthlyLimit(id, 1);
        player.Count(EDailyTaskType.BuyGoods);
        return GCRandomShopBuyResult.EResult.Success;
    }
}
