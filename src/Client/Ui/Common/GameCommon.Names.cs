/*
 * Turns brackets, shops, conditions, positions and stage progress into the sprite paths and texts
 * that screens show. Most methods build a key or a path from a number or an enum name: texts are
 * looked up through LanguageManager, while sprite paths go back to the caller, and SetServerStatus
 * alone draws on an image. Many lookups answer an unknown value with an empty string, which
 * SetSprite ignores. No result is kept, so tables, clock and avatar are read at each call and a
 * screen has to ask again after a change.
 */
using Client.Api;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Common;

/// <summary>Pictures and names of ranks, shops, conditions and positions.</summary>
public static partial class GameCommon
{
    /// <summary>
    /// The level itself counts: at 20 a player wears the frame of the bracket, at 19 still the
    /// plain one.
    /// </summary>
    const int FirstRankedLevel = 20;

    /// <summary>
    /// GetShopName picks an entry by the number of the shop, so the order must follow
    /// ERandomShopType. The entries are endings of text keys, not words to show.
    /// </summary>
    static readonly string[] ShopNames = ["Normal", "Arena", "Friend", "Guild", "Coupon", "YuanZheng", "Tower"];

    public static string GetPvpBrackeIamge(EBracket bracket) => $"Game/UIAtlas/PVPAdvanced/PvpBracket_{HeadFrames.PictureOf(bracket)}";
    /// <summary>
    /// The 0 is part of the key, so picture 3 reads PvpBracket_BracketName03; the sprite path above
    /// has no such 0.
    /// </summary>
    public static string GetPvpBrackeName(EBracket bracket) => LanguageManager.GetValue($"PvpBracket_BracketName0{HeadFrames.PictureOf(bracket)}");

    /// <summary>Place from the top.</summary>
    public static int GetPvpBrackeIndex(EBracket bracket) => Enum.IsDefined(bracket) ? 5 - (int)bracket : 8;

    public static string GetBrackeIamgeName(EBracket bracket) => HeadFrames.Of(bracket);

    /// <summary>Beginners wear the plain frame, whatever their bracket.</summary>
    public static string GetPlayerHeadFrameIamge(EBracket bracket, int playerLevel) =>
        $"{playerFrameAtlasPath}/{(playerLevel >= FirstRankedLevel && Enum.IsDefined(bracket) ? GetBrackeIamgeName(bracket) : HeadFrames.Plain)}";

    /// <summary>
    /// The cast checks nothing. A number outside the enum is caught by Enum.IsDefined in the other
    /// overload and gets the plain frame.
    /// </summary>
    public static string GetPlayerHeadFrameIamge(int bracket, int playerLevel) => GetPlayerHeadFrameIamge((EBracket)bracket, playerLevel);

    public static string GetRealTimeBrackeIamge(ERealtimeBattleBracket bracket) => $"Game/UIAtlas/RealTimeBracket/RealTimeBracket0{HeadFrames.PictureOf(bracket)}";
    public static string GetRealTimeBrackeName(ERealtimeBattleBracket bracket) => LanguageManager.GetValue($"RealTimeBracket_BracketName0{HeadFrames.PictureOf(bracket)}");
    public static string GetRealTimeBrackeIamgeName(ERealtimeBattleBracket bracket) => HeadFrames.Of(bracket);

    /// <summary>Green for free, yellow for busy, red for closed.</summary>
    public static void SetServerStatus(Image? image, int status) =>
        SetSprite(image, status switch { 1 => CommonAtlas + "dot_2", 2 => CommonAtlas + "dot_3", 3 => CommonAtlas + "dot_1", _ => "" });

    /// <summary>
    /// Text that is no number leaves the image as it was. So does a number other than 1 to 3,
    /// because its empty path makes SetSprite return early.
    /// </summary>
    public static void SetServerStatus(Image? image, string status)
    {
        if (int.TryParse(status, System.Globalization.CultureInfo.InvariantCulture, out var number))
            SetServerStatus(image, number);
    }

    /// <summary>
    /// Levels count from 0 but the keys from 1: level 0 reads ComBoLevel_1 and level 4 reads
    /// ComBoLevel_5.
    /// </summary>
    public static string GetComBoLevel(int level) => level is >= 0 and <= 4 ? LanguageManager.GetValue($"ComBoLevel_{level + 1}") : "";

    /// <summary>How much less energy a combo of this level takes.</summary>
    public static string GetComBoLevelMp(int level) => level switch
    {
        1 => LanguageManager.GetValue("ComBoMp_5"),
        2 => LanguageManager.GetValue("ComBoMp_10"),
        3 => LanguageManager.GetValue("ComBoMp_25"),
        4 => LanguageManager.GetValue("ComBoMp_60"),
        _ => "",
    };

    /// <summary>
    /// The name of the enum member is part of the key, so renaming a member needs a new key in the
    /// language table too.
    /// </summary>
    public static string GetConditionFilterTitle(ConditionGroupType group) => Enum.IsDefined(group) ? LanguageManager.GetValue($"GetConditionFilterTitle_{group}") : "";

    public static string GetConditionFilterIcon(int id)
    {
        if (GameTables.Current.ConditionFilters.GetElement(id) is not { } row)
            return "";
        var group = (ConditionGroupType)row.GroupID;
        // This group and the next are settled before the parameters are read, so their rows get an
        // icon even with an empty ParaVariable.
        if (group is ConditionGroupType.AllySideSkillBase)
            return FormationAtlas + "type_buff";
        if (group is ConditionGroupType.AllySideSkillBase2)
            return FormationAtlas + "type_debuff";
        // The first parameter alone chooses the icon; further ones are ignored, and a null or
        // empty list gives no icon.
        if (row.ParaVariable is not [var value, ..])
            return "";
        return group switch
        {
            ConditionGroupType.LimitMaxHero => FormationAtlas + (value == 3 ? "type_3ren" : "type_2ren"),
            ConditionGroupType.TypeAllow => GetCountryIcon(value),
            ConditionGroupType.HeroOrientationFilter => Path(CommonAtlas, Known(Roles, value).Icon),
            ConditionGroupType.SexFilter => Path(FormationAtlas, Known(Sexes, value).Icon),
            ConditionGroupType.RoleTypeAllow => HeroAtlas + GetHeroTypePath(value),
            ConditionGroupType.DamageTypeFilter => Path(HeroAtlas, Known(DamageTypes, value).Icon),
            _ => "",
        };
    }

    public static string GetShopName(ERandomShopType shop) => Known(ShopNames, (int)shop) is { } name ? LanguageManager.GetValue($"ShopType_{name}") : "";

    /// <summary>
    /// Any position but 1 and 2, 0 included, is named as an ordinary member.
    /// </summary>
    public static string GetGuildPosition(int position) => LanguageManager.GetValue(position switch
    {
        1 => "GuildPostion_CEO",
        2 => "GuildPostion_ChiefInspector",
        _ => "GuildPostion_Ordinary",
    });

    /// <summary>What is celebrated this month.</summary>
    public static string Festival => LanguageManager.GetValue($"Festival_{ApiDateTime.Now.Month}");

    /// <summary>A text of the adventure. {0} in it stands for this month's festival.</summary>
    public static string GetTaleText(string key) => Format(key, Festival);

    /// <summary>The tier of a stage, whichever line it belongs to.</summary>
    public static int TransformationStageType(int type) => (int)Chapters.RoundOf(type);

    /// <summary>How many of the fights are won that an entry of the map takes, once there is something to tell.</summary>
    public static string GetStageProgress(ZOR_Data_PVEStage stage)
    {
        // Rows that share chapter, type and position form one entry of the map, the given stage
        // among them.
        var fights = GameTables.Current.PVEStage.Where(row => row.ChapterI == stage.ChapterI && row.StageType == stage.StageType && row.StagePosition == stage.StagePosition).ToList();
        var won = fights.Count(static row => AClientApis.myAvatar?.GetLevelInfo(row.ID) is not null);
        // With 5 fights, 2 won gives a text, but 0 or 5 won gives none. An entry of a single fight
        // therefore never shows progress.
        return won > 0 && won < fights.Count ? Format("Map_Won", won, fights.Count) : "";
    }
}
