using Client.Api;
using Client.Modules;
using Shared.Tables;

namespace Client.Ui.Bag;

/// <summary>One way to an item.</summary>
/// <param name="Closed">Why the player cannot go there now; null for an open way.</param>
sealed record ItemWay(string Title, string Note, string? Closed)
{
    const int ShopButton = 2;
    const int ClosingStage = 2;
    const int RecruitOffset = 100000;

    static readonly string[] Lines = ["MainThree", "BranchLineOne", "BranchLineThree", "BranchLineTwo"];

    public Action Go { get; init; } = static () => { };
    public bool HasButton { get; init; } = true;
    public bool IsShop { get; init; }
    public bool IsOpen => Closed is null;

    static int Level => AClientApis.myAvatar?.Level ?? 1;

    public static ItemWay Stage(ZOR_Data_PVEStage stage)
    {
        var map = GameTables.Current.PVEMap.GetElement(stage.ChapterI);
        return new(TitleOf(stage, map), "", Unless(map is not null && IsReached(stage, map)));
    }

    static string TitleOf(ZOR_Data_PVEStage stage, ZOR_Data_PVEMap? map)
    {
        var tier = (StageType)GameCommon.TransformationStageType(stage.StageType);
        var line = (StageMapType)(map?.Type ?? 0) switch
        {
            StageMapType.PveStage or StageMapType.ActivityStage => 0,
            StageMapType.SecondaryLineOne => 1,
            StageMapType.SecondaryLineTwo => 2,
            StageMapType.SecondaryLineThree => 3,
            _ => -1,
        };
        return line < 0 ? "" : GameCommon.Format($"ItemDetails_{Lines[line]}{tier}", Chapters.NumberOf(stage));
    }

    static bool IsReached(ZOR_Data_PVEStage stage, ZOR_Data_PVEMap map)
    {
        if (!TABLE.IsInvalid(map.OpenLevel) && Level < map.OpenLevel
            || !TABLE.IsInvalid(stage.ParentStageID) && AClientApis.myAvatar?.GetLevelInfo(stage.ParentStageID) is null)
            return false;
        return stage.StageType > (int)StageType.SecondaryLineThreeNightmare || (StageType)GameCommon.TransformationStageType(stage.StageType) switch
        {
            StageType.Recruit => ChapterIsComplete(stage.ChapterI),
            StageType.Nightmare => ChapterRecruitIsComplete(stage.ChapterI),
            _ => true,
        };
    }

    /// <summary>All stages of the chapter have at least these stars.</summary>
    public static bool ChapterIsComplete(int chapter, int stars = 3) => AllStars(chapter * 1000 + 100, stars);

    /// <summary>The same for its harder stages.</summary>
    public static bool ChapterRecruitIsComplete(int chapter) => AllStars(chapter * 1000 + 100 + RecruitOffset, 3);

    static bool AllStars(int first, int stars)
    {
        for (var id = first; GameTables.Current.PVEStage.GetElement(id) is { } stage; id++)
            if (stage.StageGroup == ClosingStage && (AClientApis.myAvatar?.GetLevelInfo(id) is not { } record || record.levelStar < stars))
                return false;
        return true;
    }

    public static ItemWay Farm(int type, int level, bool isToday, string closed) => new(
        LanguageManager.GetValue("buildingNameKey_03"),
        LanguageManager.GetValue((FarmType)type switch
        {
            FarmType.CorporateFactions => "ObjLanguageKey_-67480",
            FarmType.RestraintRelationship => "ObjLanguageKey_-104998",
            _ => "",
        }),
        Unless(isToday && Level >= level, closed));

    public static ItemWay Shop(ERandomShopType shop) => new(GameCommon.GetShopName(shop), "", Unless(GameCommon.ShopIsOpen(shop))) { IsShop = true };

    public static ItemWay Screen(ZOR_Data_ProduceGuide row) =>
        new(LanguageManager.GetValue(row.title), "", Unless(Level >= row.openingevel)) { HasButton = !row.HideGoButton, IsShop = row.ButtonType == ShopButton };

    static string? Unless(bool isOpen, string reason = "CommonNotOpen") => isOpen ? null : LanguageManager.GetValue(reason);
}
