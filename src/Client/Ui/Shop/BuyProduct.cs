/*
 * Decides whether a purchase with money may go ahead and, if so, creates the order. Order walks a
 * chain in which the first obstacle ends the attempt, with a refusal or the linking of an account;
 * Send is reached only when none is left. Nothing is stored here between calls.
 */
using Client.Api;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Shop;

/// <summary>Orders what is paid with money, once nothing stands in the way. The store and the server do the rest.</summary>
static class BuyProduct
{
    /// <param name="linksAccount">Guests are led to an account, and not only told that they need one.</param>
    public static void Order(ZOR_Data_Payment? product, bool linksAccount = false)
    {
        if (product is null || AClientApis.myAvatar is not { } avatar)
        {
            AOutput.LogError("No goods to buy");
            return;
        }

        var obstacle = avatar.GetPurchaseObstacle(product);
        // Saving passes this check and is refused further down, so that the account checks come
        // before it.
        if (obstacle is not (PurchaseObstacle.None or PurchaseObstacle.Saving))
        {
            GameCommon.Refuse(Reason(obstacle));
            return;
        }

        var limits = PreventionIndulgeManager.Instance;
        if (!SdkPlugins.MayBuy)
        {
            GameCommon.Refuse("MonthlyCard_Error01");
            if (linksAccount)
                limits.StartLinkAccount(false);
        }
        else if (!limits.IsPreventionIndulge())
            limits.StartLinkAccount(false);
        else if (obstacle == PurchaseObstacle.Saving)
            GameCommon.Refuse(Reason(obstacle));
        else if (GameMain.Instance.channel == Channel.TapTap && !SdkPlugins.IsIsInstal(LoginType.WeChatAndroid))
            GameCommon.Refuse("SDKPay_WeChatNotInstal");
        else if (SdkPlugins.BuyRepetition(product.ProductID))
            GameCommon.Refuse("Store_StillWaiting");
        else
            Send(product);
    }

    static void Send(ZOR_Data_Payment product)
    {
        // The loading state goes up before the order is requested.
        GameMain.Instance.BuyItemLoading();
        AClientApis.OnCreateOrder(product.ID, SdkPlugins.GetPayType());
        // The price is divided by 100d to keep the fraction: 648 is logged as 6.48.
        FaceBookAnalyticsaManager.LogInitiatedCheckoutEvent(
            LanguageManager.GetValue(product.name), "Diamonds", 1, "Diamonds", product.price / 100d, ((EPaymentType)product.payType).ToString());
    }

    /// <summary>
    /// Gives the key that GameCommon.Refuse receives. None would fall to the last arm, but Order
    /// does not pass it.
    /// </summary>
    static string Reason(PurchaseObstacle obstacle) => obstacle switch
    {
        PurchaseObstacle.DayLimit => "PayLimitDayErrorTips",
        PurchaseObstacle.WeekLimit => "PayLimitWeekErrorTips",
        PurchaseObstacle.MonthLimit => "PayLimitMonthErrorTips",
        PurchaseObstacle.Locked => "MonthlyCard_Error03",
        PurchaseObstacle.Saving => "RechargeFund_NotFullEnough",
        _ => "MonthlyCard_Error02",
    };
}
