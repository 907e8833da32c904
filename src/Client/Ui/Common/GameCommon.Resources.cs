using System.Globalization;
using Engine.Scene;
using Shared.Util;

namespace Client.Ui.Common;

/// <summary>How the game's values look, and the few flows that many screens share.</summary>
public static partial class GameCommon
{
    const string CommonAtlas = "Game/UIAtlas/CommonImage/";

    /// <summary>Icon, name and description of what is no item of a table.</summary>
    static readonly Dictionary<ResourceType, (string Icon, string Name, string Description)> Resources = new()
    {
        [ResourceType.Exp] = ("Exp", "CommonBonusExp", "ExpDescribe_Content"),
        [ResourceType.Money] = ("Game money", "Common_Money", "GoldDescribe_Content"),
        [ResourceType.Diamonds] = ("IAP money", "Common_Diamonds", "DiamondsDescribe_Content"),
        [ResourceType.FGift] = ("AcaciaBean", "Common_Fgift", "FGiftDescribe_Content"),
        [ResourceType.GuildCurrency] = ("GuildGold", "Common_GuildCurrency", ""),
        [ResourceType.PvpScore] = ("Shares", "Common_PvpScore", "PvpScoreDescribe_Content"),
        [ResourceType.GuildReservefund] = ("GuildMoney", "", ""),
        [ResourceType.Stamina] = ("HP", "Common_Stamina", "StaminaDescribe_Content"),
        [ResourceType.TowerScore] = ("TowerScore", "Common_TowerScore", "TowerScoreDescribe_Content"),
        [ResourceType.VipExp] = ("VipExp", "VipExp_Name", "VipExp_Content"),
        [ResourceType.HeroSkinTicket] = ("110139", "", ""),
    };

    /// <summary>Path of a sprite; empty for what has none.</summary>
    public static string GetResourceIcon(int id) => Resources.TryGetValue((ResourceType)id, out var look) ? CommonAtlas + look.Icon : "";

    public static string GetResourceIcon(ResourceType type) => GetResourceIcon((int)type);

    /// <param name="price">Resource and count.</param>
    public static string GetResourceIcon(Int2 price) => GetResourceIcon(price.field1);

    /// <summary>Text key.</summary>
    public static string GetResourceName(ResourceType type) => GetResourceName((int)type);

    /// <summary>Text key.</summary>
    public static string GetResourceName(int id) => Resources.GetValueOrDefault((ResourceType)id).Name ?? "";

    /// <summary>Text key.</summary>
    public static string GetResourceDes(ResourceType type) => GetResourceDes((int)type);

    /// <summary>Text key.</summary>
    public static string GetResourceDes(int id) => Resources.GetValueOrDefault((ResourceType)id).Description ?? "";

    /// <summary>Shows a sprite by the path of its atlas and its name, or by a path that ends in its name. One that does not exist changes nothing.</summary>
    public static void SetSprite(Image? image, string? path, string? name = "", bool native = false)
    {
        if (image is null || string.IsNullOrEmpty(path))
            return;
        var sprite = UIManager.Instance.Assets.GetSprite(string.IsNullOrEmpty(name) ? path : $"{path}/{name}");
        if (sprite != Sprite.Missing)
            image.Sprite = sprite;
        if (native)
            image.SetNativeSize();
    }

    public static void SetObjSprite(Node? node, string? path, string? name = "", bool native = false) => SetSprite(node?.Get<Image>(), path, name, native);

    /// <summary>Writes a price, in red while the player holds less.</summary>
    /// <param name="icon">Shows what is paid with.</param>
    public static void SetCost(Label? text, Int2 price, Image? icon = null)
    {
        var count = Count(price.field2);

        // Outlined writing needs a brighter red than what stands on paper.
        text?.Text = IsMaterialEnough(price, autoBuy: false) ? count : $"<color={(text.Edge is null ? PaperInk.Loss : "#FF6A5AFF")}>{count}</color>";
        if (icon is not null && new Modules.ItemBase(price.field1) is var item)
            SetSprite(icon, item.atlasPath, item.iconName);
    }

    /// <summary>A number as counters show it: 12,000, and 128K or 1.28M where room is short. Chinese counts in 万 and 亿.</summary>
    public static string Count(long number) => (number, LanguageManager.systemLanguage == LanguageManager.English) switch
    {
        (< 100_000, _) => number.ToString("N0", CultureInfo.InvariantCulture),
        (< 1_000_000, true) => Short("Count_Short", number / 1000),
        (_, true) => Short("Count_Long", number / 10_000 / 100m),
        (< 1_000_000, _) => Short("Count_Short", number / 1000 / 10m),
        (< 100_000_000, _) => Short("Count_Short", number / 10_000),
        _ => Short("Count_Long", number / 1_000_000 / 100m),
    };

    static string Short(string unit, decimal number) => Format(unit, number.ToString("0.##", CultureInfo.InvariantCulture));
}
