using System.Globalization;
using System.Text.Json;
using Client.Api;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Startup.Platform;

public static partial class SdkPlugins
{
    /// <summary>The purchase on its way: its order, and the product in the Payment table.</summary>
    public static string lastPaymentOrder { get; set; } = "";
    public static int lastGoodsId { get; private set; } = -1;
    static string lastOrderRemark = "";

    /// <summary>Whether anything can be bought with money here. Without a store the game says where diamonds come from instead.</summary>
    public static bool HasStore => RuntimePlugin.CallFunctionReturnBool("HasStore");

    /// <summary>Guests would lose what they bought together with their device, unless the platform has no accounts.</summary>
    public static bool MayBuy => currentLoginType is not (LoginType.None or LoginType.Tourist) || RuntimePlugin.CallFunctionReturnBool("SellsToGuests");

    public static EPayType GetPayType() => GameMain.Instance.channel switch
    {
        Channel.AppleUSA or Channel.AppleCHN => EPayType.Apple,
        Channel.Google => EPayType.Google,
        Channel.HuaWei => EPayType.Huawei,
        _ => EPayType.Wechat,
    };

    /// <summary>Has the platform's store sell a product. The result arrives as a message.</summary>
    public static void BuyItem(string orderId, int goodsId, string orderRemark, string extraParam)
    {
        (lastPaymentOrder, lastGoodsId, lastOrderRemark) = (orderId, goodsId, orderRemark);
        if (GameTables.Current.Payment.GetElement(goodsId) is not { } goods)
        {
            AOutput.LogError($"There is no product {goodsId}");
            return;
        }

        var channel = GameMain.Instance.channel;
        if (channel is Channel.AndroidTest or Channel.AppleUSA or Channel.TencentYYB or Channel.AppleCHN or Channel.TapTap)
        {
            RuntimePlugin.CallFunctionNoReturn("BuyItemWithInfo", PurchaseTexts(goods));
            return;
        }

        if (channel is Channel.Qihoo360 or Channel.BiliBili)
            NetPromptManager.Instance.RemoveConnectingPrompt("BuyItem");
        if (channel == Channel.HuaWei)
            PlayerPrefsManager.SetAvatarSecret(goods.ProductID, orderId);
        RuntimePlugin.CallFunctionNoReturn("BuyItemWithInfo", JsonSerializer.Serialize(new OrderedDictionary<string, string>
        {
            ["orderId"] = orderId,
            ["goodsId"] = Text(goods.ID),
            ["priceType"] = Text(goods.payType),
            ["unitPrice"] = Text(GameCommon.GetChannelPayMentPrice(goods.ID)),
            ["gainMoney"] = Text(goods.gainMoney),
            ["unitName"] = LanguageManager.GetValue(goods.name),
            ["unitDesc"] = "",
            ["playerName"] = AClientApis.myAvatar?.AvatarName ?? "",
            ["playerId"] = AClientApis.myAvatar?.AvatarID ?? "",
            ["serverId"] = GameMain.Instance.curSelectServerId,
            ["productID"] = goods.ProductID,
            ["callbackUrl"] = "",
            ["extraParam"] = extraParam,
            ["extraInfo"] = orderRemark,
            ["extraInfo2"] = channel == Channel.Qihoo360 ? AClientApis.sUserName : "",
        }));
    }

    /// <summary>Shows the store's screen for the last purchase once more, where a store can lose it.</summary>
    public static void QueryRecharge()
    {
        if (GameMain.Instance.channel == Channel.TencentYYB && AClientApis.myAvatar is not null && GameTables.Current.Payment.GetElement(lastGoodsId) is { } goods)
            RuntimePlugin.CallFunctionNoReturn("DirectBuyItemWithInfo", PurchaseTexts(goods));
    }

    /// <summary>True for a product that was paid for and not handed over yet: its order is looked into instead of a second one.</summary>
    public static bool BuyRepetition(string product)
    {
        if (GameMain.Instance.channel is not (Channel.Google or Channel.AppleUSA or Channel.AppleCHN) || !PlayerPrefsManager.HasAvatarKey(product))
            return false;
        PurchaseChecks.Instance.Start();
        return true;
    }

    /// <summary>Has the platform finish purchases that were interrupted.</summary>
    public static void SupplementOrder()
    {
        switch (GameMain.Instance.channel)
        {
            case Channel.HuaWei:
                RuntimePlugin.CallFunctionNoReturn("SupplementOrder", "0");
                RuntimePlugin.CallFunctionNoReturn("SupplementOrder", "2");
                break;
            case Channel.Google:
                PurchaseChecks.Instance.Start();
                RuntimePlugin.CallFunctionNoReturn("SupplementOrder", string.Concat(PurchaseChecks.Products(Channel.Google).Select(static product => $"{product}|")));
                break;
            case Channel.AppleUSA or Channel.AppleCHN:
                PurchaseChecks.Instance.Start();
                break;
        }
    }

    /// <summary>Tells stores that ask for it who plays.</summary>
    public static void SetRoleData()
    {
        var game = GameMain.Instance;
        if (game.channel == Channel.HuaWei)
            RuntimePlugin.CallFunctionNoReturn("showSmallWindow");
        if (AClientApis.myAvatar is { } avatar && game.channel is Channel.YiJie or Channel.BiliBili or Channel.HuaWei or Channel.OPPO or Channel.TencentYYB)
            RuntimePlugin.CallFunctionNoReturn("SetRoleData", avatar.AvatarID, avatar.AvatarName, avatar.Level, game.curSelectServerId, game.serverName, avatar.IsInGuild ? avatar.CurGuildName : "");
    }

    /// <summary>The same for a new avatar.</summary>
    public static void CreateRole(string name, string avatar)
    {
        if (GameMain.Instance.channel == Channel.BiliBili)
            RuntimePlugin.CallFunctionNoReturn("CreateRole", name, avatar);
    }

    static object[] PurchaseTexts(ZOR_Data_Payment goods) =>
    [
        Text(GameCommon.GetChannelPayMentPrice(goods.ID)), LanguageManager.GetValue(goods.name), "", lastPaymentOrder, "",
        GameMain.Instance.curSelectServerId, AClientApis.myAvatar?.AvatarID ?? "", Text(goods.ID),
        GameMain.Instance.channel == Channel.TencentYYB
            ? string.Join('&', new[] { "YingYongBao_Tips01", "YingYongBao_Tips02", "CommonBuy", "CommonCancel", "Recharg_FastRecharge" }.Select(LanguageManager.GetValue))
            : "",
        lastOrderRemark,
    ];

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
}
