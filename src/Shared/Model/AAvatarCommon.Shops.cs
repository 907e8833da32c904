using Shared.Tables;

namespace Shared.Model;

/// <summary>Something that a shop sells.</summary>
/// <param name="Cell">For goods that were drawn; others are the same for everybody and never run out.</param>
public readonly record struct ShopOffer(ZOR_Data_RandomShop Goods, ARandomShopCell? Cell)
{
    public int Count => Cell?.goodCount ?? Goods.sellCount;
    public long Price => (long)Goods.costPrice * Count;
}

/// <summary>What diamonds are exchanged for.</summary>
public enum ExchangeKind { Energy, Gold, ChatPoints }

public readonly record struct ExchangeOffer(int Price, int Amount);

// What shops and exchanges offer, for how much and until when. Client and server ask the same functions.
public partial class AAvatarCommon
{
    const int ShopRefreshRow = 3;

    /// <summary>Clocks may differ by so much, so nothing is paid for new goods right before and after they come by themselves.</summary>
    const int GoodsChangeSeconds = 60;

    public List<ShopOffer> GetShopOffers(ERandomShopType shop) => shop == ERandomShopType.CouponShop
        ? [.. rules.Tables.RandomShop.Where(row => row.shopType == (int)shop && row.sellVipLevel <= VipLevel).Select(row => new ShopOffer(row, null))]
        : [.. from cell in randomShopComponent.OnGetShopCellsByShopType(shop)
              let goods = rules.Tables.RandomShop.GetElement(cell.goodID)
              where goods is not null
              select new ShopOffer(goods, cell)];

    /// <summary>Whether no more of it can be had: sold, or as often as a month allows.</summary>
    public bool IsSoldOut(ShopOffer offer) => offer.Cell is { bSellOut: true } || IsMonthlyLimitReached(offer.Goods);

    public bool IsMonthlyLimitReached(ZOR_Data_RandomShop goods) => goods.MonthlyLimit > 0 && ReachMontylyLimit(goods.id, goods.MonthlyLimit);

    /// <summary>Whether the shop's shelves are to be filled: they were not since the last due time, or never.</summary>
    public bool AreGoodsDue(ERandomShopType shop) => OnGetRandomShopStartTime(shop) < rules.Now - SecondsSinceNewGoods(shop);

    /// <summary>The normal shop gets new goods every three hours, the others at one time of the day that a setting tells.</summary>
    public long SecondsToNewGoods(ERandomShopType shop) => GoodsPeriod(shop) - SecondsSinceNewGoods(shop);

    public bool AreGoodsChanging(ERandomShopType shop) => SecondsSinceNewGoods(shop) < GoodsChangeSeconds || SecondsToNewGoods(shop) <= GoodsChangeSeconds;

    long SecondsSinceNewGoods(ERandomShopType shop)
    {
        var time = rules.Tables.GameConfig.GetElement(ShopRefreshRow)?.Value.Split(':');
        var offset = shop != ERandomShopType.NormalShop && time is [var hour, var minute]
            ? PackedText.Int(hour) * InitValueDefs.OneHourSeconds + PackedText.Int(minute) * 60
            : 0;
        return (rules.Now - offset) % GoodsPeriod(shop);
    }

    static long GoodsPeriod(ERandomShopType shop) => shop == ERandomShopType.NormalShop ? InitValueDefs.ThreeHourSeconds : InitValueDefs.OneDaySeconds;

    public int CountExchanges(ExchangeKind kind) => GetIntParamValue(ExchangeCounter(kind));

    public int GetExchangeLimit(ExchangeKind kind) => kind switch
    {
        ExchangeKind.Energy => vipData.buyEnergy,
        ExchangeKind.Gold => vipData.exchangeGold,
        _ => vipData.buyChatPoints,
    };

    /// <summary>The exchange after so many others today; none costs less than the one before. Null for one that does not exist.</summary>
    public ExchangeOffer? GetExchange(ExchangeKind kind, int after = 0) => rules.Tables.ExchangeCost.GetElement(CountExchanges(kind) + after + 1) is not { } row ? null : kind switch
    {
        ExchangeKind.Energy => new(row.MoneyCostExchangeEnery, row.Energy),
        ExchangeKind.Gold => new(row.MoneyCostExchangeGold, row.Gold),
        _ => new(row.MoneyCostExchangeChatPoint, row.ChatPoint),
    };

    /// <summary>All exchanges that are left today.</summary>
    public List<ExchangeOffer> GetExchangesLeft(ExchangeKind kind) =>
        [.. Enumerable.Range(0, Math.Max(GetExchangeLimit(kind) - CountExchanges(kind), 0)).Select(after => GetExchange(kind, after)).OfType<ExchangeOffer>()];

    public static string ExchangeCounter(ExchangeKind kind) => kind switch
    {
        ExchangeKind.Energy => ParamNameDefs.DailyExchangeEnergyCount,
        ExchangeKind.Gold => ParamNameDefs.DailyExchangeGoldCount,
        _ => ParamNameDefs.DailyBuyChatPointCount,
    };
}
