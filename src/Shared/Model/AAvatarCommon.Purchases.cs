using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>Why a product cannot be bought now.</summary>
public enum PurchaseObstacle
{
    None,

    // As the periods of the Payment table count.
    DayLimit = 1, WeekLimit = 2, MonthLimit = 3,

    /// <summary>The parcel is there already, or the guest of this month.</summary>
    Owned,

    /// <summary>Parcels come one after the other.</summary>
    Locked,

    /// <summary>The savings jar is not full.</summary>
    Saving,
}

// What the avatar has paid for. Types are EPaymentType values.
public partial class AAvatarCommon
{
    public bool IfPayTypeBought(int payType) =>
        payType is 0 or int.MaxValue || GetIntParamValue($"{ParamNameDefs.PayTypePre}{payType}") == 1;

    public bool IfPayGiftPackageBought(int id) => GetIntParamValue($"{ParamNameDefs.PayGiftPackagePre}{id}") == 1;

    public int OnGetPayCoupon(int type) => GetIntParamValue($"{ParamNameDefs.PayCouponPre}{type}");

    public int OnGetPayCouponID(int type) => GetIntParamValue($"{ParamNameDefs.PayCouponIDPre}{type}");
    public void OnSetPayCouponID(int type, int id) => SetParamValue($"{ParamNameDefs.PayCouponIDPre}{type}", id, false);

    /// <summary>Unix time in milliseconds.</summary>
    public long OnGetPayCouponExpireDate(int type) => GetInt64ParamValue($"{ParamNameDefs.PayCouponExpireDate}{type}");
    public void OnSetPayCouponExpireDate(int type, long date) => SetParamValue($"{ParamNameDefs.PayCouponExpireDate}{type}", date, false);
    public bool IsPayCouponExpired(int type) => OnGetPayCouponExpireDate(type) < rules.Clock.SecondsFrom19700101ms();

    public bool IfPayCouponReceivedToday(int type) =>
        rules.Clock.IsSameDay(GetInt64ParamValue($"{ParamNameDefs.PayCouponReceivePre}{type}"));

    public string GetMonthSubscriptionReceipt(int monthCardType) =>
        GetStringParamValue($"{ParamNameDefs.SubscriptionReceipt}{monthCardType}");
    public void SetMonthSubscriptionReceipt(int monthCardType, string value) =>
        SetParamValue($"{ParamNameDefs.SubscriptionReceipt}{monthCardType}", value, false);

    public long GetMonthSubscriptionReceiptCheckTime(int monthCardType) =>
        GetInt64ParamValue($"{ParamNameDefs.SubscriptionReceiptCheckTime}{monthCardType}");
    public void SetMonthSubscriptionReceiptCheckTime(int monthCardType, long value) =>
        SetParamValue($"{ParamNameDefs.SubscriptionReceiptCheckTime}{monthCardType}", value, false);

    public int GetMonthSubscriptionReceiptBoughtMonth(int monthCardType) =>
        GetIntParamValue($"{ParamNameDefs.SubscriptionReceiptBoughtMonth}{monthCardType}");
    public void SetMonthSubscriptionReceiptBoughtMonth(int monthCardType, int value) =>
        SetParamValue($"{ParamNameDefs.SubscriptionReceiptBoughtMonth}{monthCardType}", value, false);

    /// <summary>For each limited product the time of the last purchase and the number bought in its period.</summary>
    public OrderedDictionary<int, (long LastBuyTime, int Count)> OnGetPayLimits()
    {
        var limits = new OrderedDictionary<int, (long, int)>();
        foreach (var entry in GetStringParamValue(ParamNameDefs.PayLimits).Split(','))
            if (entry.Split(':') is [var id, var time, var count])
                limits[PackedText.Int(id)] = (typeParser.Int64Parse(time), PackedText.Int(count));
        return limits;
    }

    /// <summary>Counts a purchase. The first one in a new day, week or month starts from 1 again.</summary>
    public void OnAddPayLimits(int payid)
    {
        var limits = OnGetPayLimits();
        var (last, count) = limits.GetValueOrDefault(payid);
        var period = rules.Tables.Payment.GetElement(payid)?.TimeLimit ?? 0;
        var isNewPeriod = period is 1 or 2 or 3 && !OnCheckIsInPayCycleTime(last, period);
        limits[payid] = (rules.Now, isNewPeriod ? 1 : count + 1);
        OnSavePayLimits(limits);
    }

    public void OnSavePayLimits(OrderedDictionary<int, (long LastBuyTime, int Count)> limits) =>
        SetParamValue(ParamNameDefs.PayLimits, PackedText.Join(limits.Select(limit => $"{limit.Key}:{limit.Value.LastBuyTime}:{limit.Value.Count}")), false);

    /// <param name="timeLimit">1 for a day, 2 for a week, 3 for a month.</param>
    public bool OnCheckIsInPayCycleTime(long lastBuyTime, int timeLimit) => timeLimit switch
    {
        1 => rules.Clock.IsSameDay(lastBuyTime),
        2 => rules.Clock.IsSameWeek(lastBuyTime),
        3 => rules.Clock.IsSameMonth(lastBuyTime),
        _ => false,
    };

    /// <summary>Whether nothing more can be bought in the current period.</summary>
    public bool OnCheckIsInPayCycle(long lastBuyTime, int timeLimit, int value, int countLimit) =>
        OnCheckIsInPayCycleTime(lastBuyTime, timeLimit) && value >= countLimit;

    /// <summary>What stands in the way of buying a product, for the client before it asks as for the server.</summary>
    public PurchaseObstacle GetPurchaseObstacle(ZOR_Data_Payment product)
    {
        var type = (EPaymentType)product.payType;
        var (last, count) = OnGetPayLimits().GetValueOrDefault(product.id);
        return product.TimeLimit is >= 1 and <= 3 && type is EPaymentType.Diamond or EPaymentType.LevelPackage && OnCheckIsInPayCycle(last, product.TimeLimit, count, product.CountLimit)
                ? (PurchaseObstacle)product.TimeLimit
            : type == EPaymentType.GiftPackage && IfPayGiftPackageBought(product.id) || IsPass(type) && IfPayTypeBought(product.payType) || IsHeroCard(type) && IsCardRunning(type) ? PurchaseObstacle.Owned
            : type == EPaymentType.GiftPackage && GetPackageBefore(product) is { } before && !IfPayGiftPackageBought(before.id) ? PurchaseObstacle.Locked
            : type == EPaymentType.Ensurance && PayEnsurance < InitValueDefs.FullSavings ? PurchaseObstacle.Saving
            : PurchaseObstacle.None;

        static bool IsPass(EPaymentType type) => type is >= EPaymentType.DoubleTask1 and <= EPaymentType.DoubleTask6;
    }

    /// <summary>How often a limited product was bought in the present day, week or month.</summary>
    public int CountPurchases(ZOR_Data_Payment product) =>
        OnGetPayLimits().GetValueOrDefault(product.id) is var (last, count) && OnCheckIsInPayCycleTime(last, product.TimeLimit) ? count : 0;

    /// <summary>The parcel that has to be bought first.</summary>
    public ZOR_Data_Payment? GetPackageBefore(ZOR_Data_Payment package) => rules.Tables.Payment
        .TakeWhile(row => row.id != package.id)
        .LastOrDefault(row => row is { payType: (int)EPaymentType.GiftPackage, Enable: 1 } && (TABLE.IsInvalid(row.Channel) || row.Channel == package.Channel));

    /// <summary>A card runs while it has something to bring; that of a month's hero is sold once a month.</summary>
    public bool IsCardRunning(EPaymentType type) => OnGetPayCoupon((int)type) > 0 || IsHeroCard(type) && LastHeroCardBoughtMonth == rules.Clock.MonthFromBegin;

    public static bool IsHeroCard(EPaymentType type) => type is >= EPaymentType.HeroMonthlyCard1 and <= EPaymentType.HeroMonthlyCard12;

    public string RandomShopDatas(ERandomShopType type) => GetStringParamValue(GetRandomShopParamName(type));

    public long OnGetRandomShopStartTime(ERandomShopType type) => GetInt64ParamValue(GetRandomShopStartTimeParamName(type));

    public bool HasRandomShop(ERandomShopType type) => RandomShopDatas(type).Length > 0 && OnGetRandomShopStartTime(type) > 0;

    /// <summary>What new goods cost now; the price rises with each time they were asked for.</summary>
    public int OnGetRandomShopRefreshCost(ERandomShopType type)
    {
        var count = GetIntParamValue(GetRandomShopRefreshCountParamName(type));
        return type switch
        {
            ERandomShopType.NormalShop => 1,
            >= ERandomShopType.ArenaShop and <= ERandomShopType.CouponShop => Math.Min(Doubled(100, (count + 2) / 4), 3200),
            ERandomShopType.YuanZhengShop => count < 2 ? 10 : Doubled(25, (count + 1) / 3),
            _ => 1000000,
        };
    }
}
