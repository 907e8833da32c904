using System.Globalization;
using Engine.Drawing;

namespace Client.Ui.Core;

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
        [ResourceType.HeroSkinTicket] = ("110139", "", ""),
    };

    static readonly string[] ItemBacks = ["ItemBack01", "ItemBack03", "ItemBack04", "ItemBack05", "ItemBack06"];

    /// <summary>Path of a sprite; empty for what has none.</summary>
    public static string GetResourceIcon(int id) => Resources.TryGetValue((ResourceType)id, out var look) ? CommonAtlas + look.Icon : "";

    /// <summary>Text key.</summary>
    public static string GetResourceName(int id) => Resources.GetValueOrDefault((ResourceType)id).Name ?? "";

    /// <summary>Text key.</summary>
    public static string GetResourceDes(int id) => Resources.GetValueOrDefault((ResourceType)id).Description ?? "";

    /// <summary>Back of an item's cell by its quality.</summary>
    public static string GetItemClassLevelSprite(int quality) => CommonAtlas + ItemBacks[quality is >= 1 and <= 5 ? quality - 1 : 0];

    /// <summary>Shows a sprite by the path of its atlas and its name, or by a path that ends in its name.</summary>
    public static void SetSprite(Image? image, string? path, string? name = "", bool native = false)
    {
        if (image is null || string.IsNullOrEmpty(path))
            return;
        image.Sprite = UIManager.Instance.Assets.GetSprite(string.IsNullOrEmpty(name) ? path : $"{path}/{name}");
        if (native)
            image.SetNativeSize();
    }

    /// <summary>A number as counters show it: 12,000, and 128K or 1.28M where room is short.</summary>
    public static string Count(long number) => number switch
    {
        >= 1_000_000 => string.Create(CultureInfo.InvariantCulture, $"{Math.Floor(number / 10_000d) / 100:0.##}M"),
        >= 100_000 => string.Create(CultureInfo.InvariantCulture, $"{number / 1000}K"),
        _ => number.ToString("N0", CultureInfo.InvariantCulture),
    };
}
