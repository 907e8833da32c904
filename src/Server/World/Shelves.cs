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

    /// <summary>One of the goods for each place, and something that the shop has not just had wherever there is any.</summary>
    public static void Draw(Player player, ERandomShopType shop)
    {
        var (avatar, items) = (player.Avatar, player.Avatar.Rules.Items);
        var known = avatar.GetShopOffers(shop).Select(offer => offer.Goods.itemID).ToHashSet();
        var goods = new List<ZOR_Data_RandomShop>();
        foreach (var place in player.Tables.RandomShop.Where(row => row.shopType == (int)shop).Select(row => row.sellPos).Distinct().Order())
        {
            var fitting = items.OnGetRandomGoods((int)shop, place, avatar.Level, [.. goods.Select(row => row.id)]);
            var news = fitting.Where(row => !known.Contains(row.itemID)).ToList();
            if (items.OnGetOneRandomGoods(news.Count > 0 ? news : fitting) is not { } drawn)
                continue;
            goods.Add(drawn);
            known.Add(drawn.itemID);
        }

        avatar.randomShopComponent.OnSave(shop, goods.Select(row => new ARandomShopCell(row.id, row.sellCount, false)));
        avatar.SetParamValue(AAvatarCommon.GetRandomShopStartTimeParamName(shop), avatar.Rules.Now, false);
    }
}
