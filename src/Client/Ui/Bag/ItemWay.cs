using Client.Api;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Bag;

/// <summary>One way to an item.</summary>
/// <param name="Closed">Why the player cannot go there now; null for an open way.</param>
sealed record ItemWay(string Title, string Note, string? Closed)
{
    const int ShopButton = 2;
    const string NotYet = "CommonNotOpen";

    static readonly string[] Lines = ["MainThree", "BranchLineOne", "BranchLineThree", "BranchLineTwo"];

    public Action Go { get; init; } = static () => { };
    public bool HasButton { get; init; } = true;
    public bool IsShop { get; init; }
    public bool IsOpen => Closed is null;

    static int Level => AClientApis.myAvatar?.Level ?? 1;

    public static ItemWay Workbench => new(LanguageManager.GetValue("Bench_Title"), "", null);

    public static ItemWay Stage(ZOR_Data_PVEStage stage) =>
        new(TitleOf(stage, GameTables.Current.PVEMap.GetElement(stage.ChapterI)), "", Unless(AClientApis.myAvatar?.IsOpen(stage) == true));

    static string TitleOf(ZOR_Data_PVEStage stage, ZOR_Data_PVEMap? map)
    {
        if (map is { Type: (int)StageMapType.ActivityStage })
            return $"{GameCommon.Festival} {Chapters.NumberOf(stage)}";
        var tier = (StageType)GameCommon.TransformationStageType(stage.StageType);
        var line = (StageMapType)(map?.Type ?? 0) switch
        {
            StageMapType.PveStage => 0,
            StageMapType.SecondaryLineOne => 1,
            StageMapType.SecondaryLineTwo => 2,
            StageMapType.SecondaryLineThree => 3,
            _ => -1,
        };
        return line < 0 ? "" : GameCommon.Format($"ItemDetails_{Lines[line]}{tier}", Chapters.NumberOf(stage));
    }

    /// <param name="levels">All that bring it; on most days one of them is open.</param>
    public static ItemWay Farm(int type, IReadOnlyList<IFarmRow> levels)
    {
        var reached = levels.Where(static farm => Level >= farm.difficulty).ToList();
        return new(
            LanguageManager.GetValue("buildingNameKey_03"),
            LanguageManager.GetValue((FarmType)type switch
            {
                FarmType.CorporateFactions => "ObjLanguageKey_-67480",
                FarmType.RestraintRelationship => "ObjLanguageKey_-104998",
                _ => "",
            }),
            Unless(reached.Exists(static farm => farm.validTimes.Contains(GameCommon.GetNowDayOfWeek())), reached.Count == 0 ? NotYet : "Common_NotOpenToday"));
    }

    /// <param name="goods">The rows by which the shop may have it.</param>
    public static ItemWay Shop(ERandomShopType shop, List<ZOR_Data_RandomShop> goods)
    {
        var avatar = AClientApis.myAvatar;
        var isOpen = GameCommon.ShopIsOpen(shop) && goods.Exists(row => Level >= row.sellLevel && avatar?.VipLevel >= row.sellVipLevel);

        // A shop's goods change; the next may bring it.
        var isOnShelf = avatar?.GetShopOffers(shop).Exists(offer => goods.Contains(offer.Goods) && !avatar.IsSoldOut(offer)) == true;
        return new(GameCommon.GetShopName(shop), isOnShelf || !isOpen ? "" : LanguageManager.GetValue("ItemDetails_SoldAtTimes"), Unless(isOpen)) { IsShop = true };
    }

    public static ItemWay Screen(ZOR_Data_ProduceGuide row) =>
        new(LanguageManager.GetValue(row.title), "", Unless(Level >= row.openingevel)) { HasButton = !row.HideGoButton, IsShop = row.ButtonType == ShopButton };

    static string? Unless(bool isOpen, string reason = NotYet) => isOpen ? null : LanguageManager.GetValue(reason);
}
