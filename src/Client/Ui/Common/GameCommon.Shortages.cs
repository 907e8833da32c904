using Client.Api;
using Client.Modules;
using Shared.Util;

namespace Client.Ui.Common;

public static partial class GameCommon
{
    /// <summary>What players are asked when they are short of something, and where more of it is to be had.</summary>
    static readonly Dictionary<ResourceType, (string Question, Action Go, bool TellsCaller)> Shortages = new()
    {
        [ResourceType.Money] = ("CommonGoldLack", CommonOpenExchangeMoney, false),
        [ResourceType.Diamonds] = ("CommonDiamondsLack", CommonOpenVipRecharge, false),
        [ResourceType.Stamina] = ("CommonSpiritLack", CommonOpenExchangeEnergy, false),
        [ResourceType.QuitGuild] = ("QuitGuild", QuitGuild, false),
        [ResourceType.BlueShadowCard] = ("BlueShadowCard_Lack", CommonOpenCardShop, true),
        [ResourceType.PurpleShadowCard] = ("PurpleShadowCard_Lack", CommonOpenCardShop, true),
        [ResourceType.JinShadowCard] = ("JinShadowCard_Lack", CommonOpenCardShop, true),
        [ResourceType.BlackShadowCard] = ("BlackShadowCard_Lack", CommonOpenBlackCardShop, true),
        [ResourceType.RefreshTicket] = ("RefreshTicket_Lack", CommonOpenRefreshTicket, true),
        [ResourceType.HeroSkinTicket] = ("CommonSkinTicketLack", CommonOpenCardShop, true),
        [ResourceType.VipLevel] = ("CommonPromoteVipLevel", CommonOpenVipLevels, false),
    };

    /// <summary>Whether the player holds enough; if not, and wanted, offers the way to more.</summary>
    /// <param name="callback">Runs after the player went there, for what is bought in a shop.</param>
    public static bool IsMaterialEnough(ResourceType type, int count, bool autoBuy, Action? callback = null)
    {
        var isEnough = DataManager.Instance.resourceData.GetResourceNum(type) >= count;
        if (!isEnough && autoBuy)
            ShowBuyResourceWindow(type, callback);
        return isEnough;
    }

    public static bool IsMaterialEnough(Int2 price, bool autoBuy) => IsMaterialEnough((ResourceType)price.field1, price.field2, autoBuy);

    /// <summary>Says that something is short, and asks whether to go where there is more.</summary>
    public static void ShowBuyResourceWindow(ResourceType type, Action? callback = null)
    {
        var windows = UIManager.Instance;
        if (windows.IsOpen(UITYPE.UI_BuyConfirm))
            windows.CloseUI(UITYPE.UI_BuyConfirm);
        var isHighVip = type == ResourceType.VipLevel && AClientApis.myAvatar is { VipLevel: >= 1 };
        if (isHighVip || !Shortages.TryGetValue(type, out var shortage))
        {
            Refuse(type switch
            {
                ResourceType.FGift => "CommonFGiftScoreNotEnought",
                ResourceType.PvpScore => "CommonPvpScoreNotEnought",
                ResourceType.ExpeditionaryCoin => "ExpeditionaryCoinNotEnought",
                ResourceType.VipLevel => "VipMaxLevel_Tips01",
                _ => "GameCommon_InsufficientCurrency",
            });
            return;
        }

        if (type is ResourceType.Money or ResourceType.Diamonds or ResourceType.VipLevel)
            FaceBookAnalyticsaManager.LogUser_ErrorEvent(type == ResourceType.VipLevel ? "VIP_Limit" : "Credit_Limit", (int)type);
        Confirm(LanguageManager.GetValue(shortage.Question), Go);

        void Go()
        {
            shortage.Go();
            if (shortage.TellsCaller)
                callback?.Invoke();
        }
    }

    /// <summary>When stamina comes back, by the second. Levels and flasks bring more than there is room for, and as long as that lasts none comes back.</summary>
    public static string StaminaTip() => AClientApis.myAvatar is not { } avatar ? ""
        : avatar.Energy >= avatar.MaxEnergy ? Format("Resources_StaminaFull", $"{ApiDateTime.Now:HH\\:mm\\:ss}", Count(avatar.MaxEnergy))
        : string.Format(LanguageManager.GetValue("Resources_StaminaTips"), $"{ApiDateTime.Now:HH\\:mm\\:ss}",
            GetTimeFormat(avatar.LastEnergyRestoreSeconds), GetTimeFormat(avatar.EnergyRestoreFullSeconds));
}
