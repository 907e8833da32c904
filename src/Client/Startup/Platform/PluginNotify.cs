/*
 * Turns the platform's named messages into sign-in, purchase and quit steps. Receive picks the
 * step by name, and texts with several values are split at '$' or read as JSON. A purchase starts
 * in SdkPlugins.BuyItem, which stores the order and goods; OnPayReturn joins the store's answer to
 * those last stored values, then mostly leaves the asking of the server to PurchaseChecks.
 * OnSupplementOrder instead finds the order in the record that BuyItem saved under the product.
 */
using System.Globalization;
using System.Text.Json;
using Client.Api;
using Client.Ui.Shop;
using Shared.Tables;
using Shared.Util;

namespace Client.Startup.Platform;

/// <summary>
/// What the platform tells the game, and how the game asks it to end. Messages arrive on the main thread; their texts hold
/// accounts, tokens and orders, and are never logged.
/// </summary>
public static class PluginNotify
{
    /// <summary>
    /// The names must match the JSON keys letter for letter, as the serializer minds case by
    /// default. A missing key leaves null.
    /// </summary>
    sealed record LoginResult(string? userId, string? token);

    public static void Receive(string message, string text)
    {
        switch (message)
        {
            case "LoginSuccess":
                OnLoginSuccess(text);
                break;
            case "OnTencenLoginSuccess":
                // "7$abc$x" gives id 7 and token abc, and the rest is ignored. Without a '$' the
                // login counts as failed.
                if (text.Split('$') is [var id, var token, ..])
                    SdkPlugins.LoginSuccess("", id, token, "");
                else
                    SdkPlugins.LoginFail("");
                break;
            case "LoginFailed" or "OnTencenLoginFail":
                SdkPlugins.LoginFail(text);
                break;
            case "Logout":
                SdkPlugins.LoginOut();
                break;
            case "PayReturn":
                // Split gives at least one element even for an empty text, so OnPayReturn may read
                // result[0] unchecked.
                OnPayReturn(text.Split('$'));
                break;
            case "OnSupplementOrder":
                OnSupplementOrder(text.Split('$'));
                break;
            case "BuyItemResult":
                NetPromptManager.Instance.RemoveConnectingPrompt("BuyItem");
                break;
            case "RestoreTransaction" or "RestoreTransactionFail":
                NetPromptManager.Instance.RemoveConnectingPrompt("RestoreTransaction");
                if (message == "RestoreTransaction" && int.TryParse(text, CultureInfo.InvariantCulture, out var count) && UIManager.Instance.IsOpen(UITYPE.UI_Recharge))
                    UI_RechargePanel.RestoreTransaction(count);
                break;
            case "OnPushDeviceToken":
                SdkPlugins.deviceToken = text;
                break;
            case "QuitGame":
                CApplicationQuit.Quit();
                break;
            // Known names that need no action; listed here so that they are not logged as unknown.
            case "Init" or "LoginExit" or "LoginFaild":
                break;
            default:
                AOutput.LogError($"The platform sent an unknown message {message}");
                break;
        }
    }

    /// <summary>The player pressed the back key.</summary>
    public static void QuitGameEvent()
    {
        if (GameMain.Instance.channel == Channel.OPPO)
            RuntimePlugin.CallFunctionNoReturn("QuitGameEvent");
        else
            RuntimePlugin.CallFunctionNoReturn(
                "MessageBoxTwo", LanguageManager.GetValue("CommonPrompt"), LanguageManager.GetValue("QuitGame_Tips01"),
                LanguageManager.GetValue("CommonConfirm"), LanguageManager.GetValue("CommonCancel"), "QuitGame", "");
    }

    internal static void OnLoginSuccess(string text)
    {
        // The user id serves as both id and token of LoginSuccess, and the token goes in as its
        // parameter.
        if (Read<LoginResult>(text) is { } login)
            SdkPlugins.LoginSuccess(login.userId ?? "", login.userId ?? "", login.token ?? "", "");
    }

    /// <summary>
    /// Null comes back for malformed JSON, which is logged, and for the JSON literal null, which is
    /// not.
    /// </summary>
    internal static T? Read<T>(string text) where T : class
    {
        try
        {
            return JsonSerializer.Deserialize<T>(text);
        }
        catch (JsonException)
        {
            AOutput.LogError("The platform's login cannot be read");
            return null;
        }
    }

    /// <param name="result">1 for success, and what the store says of the purchase.</param>
    static void OnPayReturn(string[] result)
    {
        if (!int.TryParse(result[0], CultureInfo.InvariantCulture, out var code))
        {
            AOutput.LogError("The store's answer cannot be read");
            return;
        }

        NetPromptManager.Instance.RemoveConnectingPrompt("BuyItem");
        var channel = GameMain.Instance.channel;
        if (code != 1)
        {
            if (channel == Channel.TapTap)
                AClientApis.OnOnOrderCanceled(SdkPlugins.lastPaymentOrder);
            GameCommon.Refuse("TransactionCancellation");
            return;
        }

        var purchase = result.ElementAtOrDefault(1) ?? "";
        // With "1$a:b:c:d" the purchase is "a:b:c:d", so first is b, second c and third d. A
        // missing purchase is "" here, splits into one piece and is refused.
        if (purchase.Split(channel == Channel.Google ? '#' : ':') is not [_, var first, var second, var third, ..])
        {
            AOutput.LogError("Fewer than 4 values");
            return;
        }

        var order = SdkPlugins.lastPaymentOrder;
        switch (channel)
        {
            case Channel.TencentYYB:
                // Queued whole, because SendPayInfo splits it at ':' again and needs five fields.
                PurchaseChecks.Instance.Add(purchase);
                break;
            case Channel.Google:
                // The key has to be the product's ID, as CheckRecords looks records up by it.
                // Order A1 with "x#s#g#p" is stored under p as "A1|s|g|p". It is saved before
                // Start, whose first round already reads the records, and stays until Settle
                // deletes it.
                PlayerPrefsManager.SetAvatarSecret(third, $"{order}|{first}|{second}|{third}");
                PurchaseChecks.Instance.Start();
                break;
            case Channel.HuaWei:
                // HuaWeiCheckOrder drops entries of fewer than four fields; an unknown product
                // still leaves an empty fourth one.
                PurchaseChecks.Instance.Add($"{order}|{first}|{second}|{GameTables.Current.Payment.GetElement(SdkPlugins.lastGoodsId)?.ProductID}");
                break;
            default:
                // These stores have the server asked once, directly by order number, without the
                // repeating queue.
                if (channel is Channel.TapTap or Channel.Qihoo360 or Channel.XiaoMi)
                    AClientApis.OnCheckOrder(order, "", []);
                GameCommon.Tell("CommonBuySunccess", TipsType.Reward);
                break;
        }
    }

    /// <summary>The store names a purchase that was interrupted. Cards that are active already were handed over.</summary>
    static void OnSupplementOrder(string[] purchase)
    {
        // BuyItem saved the order under the product's ID; without it there is nothing to ask the
        // server about.
        if (GameMain.Instance.channel != Channel.HuaWei || purchase is not [var product, var token, var subscription, ..]
            || PlayerPrefsManager.GetAvatarSecret(product) is not { Length: > 0 } order)
            return;
        var goods = PurchaseChecks.Goods(Channel.HuaWei).FirstOrDefault(goods => goods.ProductID == product);
        // Without an avatar the comparison with null is false, so the purchase is still checked.
        if (goods is { payType: (int)EPaymentType.MonthlyCard2 or (int)EPaymentType.MonthlyCard3 } && AClientApis.myAvatar?.OnGetPayCoupon(goods.payType) > 0)
            return;
        PurchaseChecks.Instance.Add($"{order}|{token}|{subscription}|{product}");
        GameCommon.Tell("CommonBuySunccess", TipsType.Reward);
    }
}
