namespace Client.Ui.Common;

/// <summary>Frames, backs and marks as paths of sprites, by quality or class level. What a list does not know looks like its first entry.</summary>
public static partial class GameCommon
{
    public const string headAtlasPath = "Game/UIAtlas/HeroHead";
    public const string userHeadAtlasPath = "Game/UIAtlas/UserHead";
    public const string playerFrameAtlasPath = "Game/UIAtlas/PlayerHeadFrame";

    const string HeroAtlas = headAtlasPath + "/";
    const string LuckyDrawAtlas = "Game/UIAtlas/LuckyDraw/";

    static readonly string[] ItemBacks = ["ItemBack01", "ItemBack03", "ItemBack04", "ItemBack05", "ItemBack06", "ItemBack07", "ItemBack08"];
    static readonly string[] ItemBorders = ["ItemBackBorder", "ItemFrame03", "ItemFrame04", "ItemFrame05", "ItemFrame06"];
    static readonly string[] DesignBacks = ["FragmentBack01", "FragmentBack03", "FragmentBack04", "FragmentBack05", "FragmentBack06"];
    static readonly string[] FragmentBacks = ["FragmentBack01", "FragmentBack01", "FragmentBack03", "FragmentBack04", "FragmentBack05", "FragmentBack06"];
    static readonly string[] FragmentBorders = ["FragmentFrame01", "FragmentFrame01", "FragmentFrame03", "FragmentFrame04", "FragmentFrame05", "FragmentFrame06"];
    static readonly string[] HeroFragmentBacks = ["suipian_blue_2", "suipian_purple_2", "suipian_red_2"];
    static readonly string[] HeroFragmentBorders = ["suipian_blue_1", "suipian_purple_1", "suipian_red_1"];
    static readonly string[] DrawnHeroBorders = ["ItemFrame04", "ItemFrame05", "ItemFrame06"];
    static readonly string[] DrawnHeroBacks = ["ItemBack04", "ItemBack05", "ItemBack06"];
    static readonly string[] EquipEffects = ["equip_white", "equip_green", "equip_blue", "equip_yellow", "equip_purple", "equip_glod"];

    /// <summary>Tier and marks within it by class level.</summary>
    static readonly (int Tier, int Marks)[] ClassLevels =
        [(1, 1), (2, 1), (3, 1), (3, 2), (4, 1), (4, 2), (4, 3), (5, 1), (5, 2), (5, 3), (6, 1), (6, 2), (6, 3), (7, 0)];

    public static string GetItemClassLevelSprite(int quality) => CommonAtlas + Pick(ItemBacks, quality);
    public static string GetItemBorderClassLevelSprite(int quality) => CommonAtlas + Pick(ItemBorders, quality);
    public static string GetItemDesignChartClassLevelFrameSprite(int quality) => CommonAtlas + Pick(DesignBacks, quality);
    public static string GetItemFragmentSprite() => CommonAtlas + ItemBacks[0];
    public static string GetItemFragmentSprite(int quality) => CommonAtlas + Pick(FragmentBacks, quality, first: 0);
    public static string GetItemFragmentSpriteBorder(int quality) => CommonAtlas + Pick(FragmentBorders, quality, first: 0);
    public static string GetHeroFragmentSprite(int quality) => CommonAtlas + Pick(HeroFragmentBacks, quality, first: 3);
    public static string GetHeroFragmentSpriteBorder(int quality) => CommonAtlas + Pick(HeroFragmentBorders, quality, first: 3);
    public static string GetLuckDrawHeroClassLevelSprite(int quality) => CommonAtlas + Pick(DrawnHeroBorders, quality);
    public static string GetLuckDrawHeroClassLevelBackSprite(int quality) => CommonAtlas + Pick(DrawnHeroBacks, quality);
    public static string GetEquipQualityEffect(int quality) => "Game/Effect/UI/" + Pick(EquipEffects, quality);

    public static string GetHeroBKClassLevelSprite(int classLevel) => GetHeroBorderClassLevelSprite(classLevel) + "-2";

    public static string GetHeroBorderClassLevelSprite(int classLevel) => CommonAtlas + classLevel switch
    {
        2 => "Blue01",
        3 => "Purple01",
        >= 4 and <= 12 => "Yellow01",
        _ => "Green01",
    };

    public static string GetHeroClassLevelSprite(int classLevel) => $"{HeroAtlas}L{TierOf(classLevel)}";
    public static string GetHeroClassLevelBackSprite(int classLevel) => $"{HeroAtlas}HeroFrameL{TierOf(classLevel)}";
    public static string GetHeroClassLevelRing(int classLevel) => $"{playerFrameAtlasPath}/HeadFrame_{TierOf(classLevel) switch { < 4 and var tier => tier, 4 => 7, _ => 8 }}";
    public static string GetHeroClassLevelHornSprite(int classLevel) => $"{HeroAtlas}LF{TierOf(classLevel)}";
    public static string GetHeroClassLevelStarIconPath(int classLevel) => $"{HeroAtlas}lv{TierOf(classLevel)}_douzi";

    /// <summary>Marks that tell the steps within a tier.</summary>
    public static int GetHeroClassLevelStarCount(int classLevel) => Pick(ClassLevels, classLevel).Marks;

    /// <summary>Glow, ground and place of a drawn item.</summary>
    public static List<string> GetItemGlowClassLevelSprite(int classLevel) => classLevel switch
    {
        1 => Glow("yellow", "yellow_location"),
        2 => Glow("green", "green_location"),
        3 => Glow("blue", "blue_location"),
        4 => Glow("violet", "violet_location"),
        _ => Glow("orange", "orange_location"),
    };

    /// <summary>Glow, ground and place of a drawn hero.</summary>
    public static List<string> GetHeroGlowClassLevelSprite(int classLevel) => classLevel switch
    {
        1 => Glow("blue", "heroblue_location"),
        2 => Glow("violet", "heroviolet_location"),
        _ => Glow("yellow", "heroyellow_location"),
    };

    static List<string> Glow(string color, string place) => [$"{LuckyDrawAtlas}{color}_glow", $"{LuckyDrawAtlas}{color}_area", LuckyDrawAtlas + place];

    static int TierOf(int classLevel) => Pick(ClassLevels, classLevel).Tier;

    static T Pick<T>(T[] looks, int value, int first = 1) => looks[value >= first && value < first + looks.Length ? value - first : 0];
}
