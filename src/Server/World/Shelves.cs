using Shared.Model;
using Shared.Tables;

namespace Server.World;

/// <summary>Puts goods into the shops that draw them.</summary>
static class Shelves
{
    public static readonly ERandomShopType[] Drawn =
    [
        ERandomShopType.NormalShop, ERandomShopType.ArenaShop, ERandomShopType.FriendShop, ERandomShopType.GuildShop,
        ERandomShopType.YuanZhengShop, ERandomShopType.TowerShop,
    ];

    public static bool AreDrawn(ERandomShopType shop) => Drawn.Contains(shop);

    /// <summary>Fills every shop whose time has come, so that nobody finds one empty.</summary>
    public static void Fill(Player player)
    {
        foreach (var shop in Drawn)
            if (player.Avatar.AreGoodsDue(shop))
                Draw(player, shop);
    }

    /// <summary>One of the goods for each place: something that the shop has not just had wherever there is any, and else not the same thing twice.</summary>
    public static void Draw(Player player, ERandomShopType shop)
    {
        var (avatar, items) = (player.Avatar, player.Avatar.Rules.Items);
        var before = avatar.GetShopOffers(shop).Select(offer => offer.Goods.itemID).ToHashSet();
        var goods = new List<ZOR_Data_RandomShop>();
        foreach (var place in player.Tables.RandomShop.Where(row => row.shopType == (int)shop).Select(row => row.sellPos).Distinct().Order())
        {
            var best = items.OnGetRandomGoods((int)shop, place, avatar.Level, [.. goods.Select(row => row.id)])
                .GroupBy(row => goods.Exists(other => other.itemID == row.itemID) ? 2 : before.Contains(row.itemID) ? 1 : 0).MinBy(static group => group.Key);
            if (best is not null && items.OnGetOneRandomGoods([.. best]) is { } drawn)
                goods.Add(drawn);
        }

        avatar.randomShopComponent.OnSave(shop, goods.Select(row => new ARandomShopCell(row.id, row.sellCount, false)));
        avatar.SetParamValue(AAvatarCommon.GetRandomShopStartTimeParamName(shop), avatar.Rules.Now, false);
    }
}
