/*
 * Takes the server's answers about a purchase and acts on each by itself. A created order goes on
 * to the store through SdkPlugins; a verification or an order check later tells the player how it
 * ended and passes the order to PurchaseChecks. The handlers keep no state here, and what follows
 * a check depends on the channel.
 */
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Modules.Recharge;

/// <summary>Leads a purchase from the order to the goods. Orders and tokens stay out of the log.</summary>
public sealed class RechargeProcessors(Module module) : Processor(module)
{
    static Channel Channel => GameMain.Instance.channel;

    protected override void OnInit()
    {
        Listen<CreateOrderEvent>(static answer => OnCreateOrderEvent(answer.result));
        Listen<ResultAppleVerify>(OnResultAppleVerify);
        // Only the arrival of this answer counts; its content is not looked at.
        Listen<CmdYSDKPayEvent>(static _ => PurchaseChecks.Instance.OnAnswered());
        Listen<CmdCheckOrder>(OnCmdCheckOrder);
    }

    static void OnCreateOrderEvent(GCCreateOrderResult order)
    {
        AOutput.Log($"create order: {order.result}");
        if (order.result == GCCreateOrderResult.ECreateOrderResult.Success)
        {
            SdkPlugins.BuyItem(order.orderID, order.productID, order.orderRemark, order.extraParam);
            return;
        }

        // Reached only when no order came about. After a success this handler leaves the prompt
        // standing, as the purchase goes on in the store.
        NetPromptManager.Instance.RemoveConnectingPrompt("BuyItem");
        // The text's key is built from the enum member's name, so MonthlyLimit reads
        // CreateOrderResult_MonthlyLimit. Renaming a member loses its text.
        if (order.result is GCCreateOrderResult.ECreateOrderResult.MonthlyLimit or GCCreateOrderResult.ECreateOrderResult.PriceLimit)
            GameCommon.OpenSecondUI(LanguageManager.GetValue($"CreateOrderResult_{order.result}"), LanguageManager.GetValue("CommonPrompt"), [new("CommonConfirm")]);
        else
            GameCommon.Refuse("CreateOrderResult_Fail");
    }

    static void OnResultAppleVerify(ResultAppleVerify answer)
    {
        var result = answer.eResult;
        AOutput.Log($"verify purchase: {result}");
        if (result == GCAppleVerifyResult.EResult.SubscriptionServerNotMatch)
            GameCommon.Refuse("AppleVerify_SubscriptionServerNotMatch");
        else if (result == GCAppleVerifyResult.EResult.Success)
            GameCommon.Tell("CommonBuySunccess", TipsType.Reward);

        // Runs for every result, also for those that the player is told nothing about.
        PurchaseChecks.Settle(answer.orderID, answer.paymentID);
    }

    static void OnCmdCheckOrder(CmdCheckOrder answer)
    {
        var (result, id, token) = (answer.eResult, answer.productID, answer.token);
        AOutput.Log($"check order: {result} {id}");
        // Does not end the method: on Google such an order is still settled below.
        if (result == GCCheckOrderResult.EResult.SubscriptionServerNotMatch)
            GameCommon.Refuse("AppleVerify_SubscriptionServerNotMatch");
        // The two channels form one pattern, so both need Success. On any other channel a success
        // passes without a word here.
        if (result == GCCheckOrderResult.EResult.Success && Channel is Channel.HuaWei or Channel.Google)
        {
            // Huawei's store has to be told that the goods were handed out; for Google the
            // remembered order is emptied instead.
            if (Channel == Channel.HuaWei)
                Consume(id, token);
            else
                SdkPlugins.lastPaymentOrder = "";
            GameCommon.Tell("CommonBuySunccess", TipsType.Reward);
        }

        // Money that is still on its way is asked for again, so that the player hears of it.
        if (Channel == Channel.Google && result != GCCheckOrderResult.EResult.Paying)
            PurchaseChecks.Settle(answer.orderID, id);
    }

    /// <summary>Lets the store sell the same again, except for cards that renew themselves.</summary>
    static void Consume(int id, string token)
    {
        // An id that the payment table lacks ends here, with nothing consumed and no key deleted.
        if (GameTables.Current.Payment.GetElement(id) is not { } goods)
            return;
        // The brackets make "not" cover both cards. Without them it would apply to MonthlyCard2
        // alone, and MonthlyCard3 would be consumed.
        if (goods.payType is not ((int)EPaymentType.MonthlyCard2 or (int)EPaymentType.MonthlyCard3))
            RuntimePlugin.CallFunctionNoReturn("ConsumeOwnedPurchase", token);
        // Done for renewing cards too. The key is the product's ProductID from the table, not the
        // number that the server sent.
        PlayerPrefsManager.DeleteAvatarKey(goods.ProductID);
    }
}
