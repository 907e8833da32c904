using Client.Modules;
using Engine.Scene;
using Shared.Battle;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Common;

/// <summary>Grades that heroes are born with or rise to. The pages of the Summoning Tower go by them and by some of their own.</summary>
public enum HeroGrade { r = 2, sr = 3, ssr = 4, middle = 5, limitedtime = 6, blackCard = 7 }

/// <summary>How a hero's school, faction, role and rarity look and are called.</summary>
public static partial class GameCommon
{
    const string FormationAtlas = "Game/UIAtlas/Final_ForMation/";

    static readonly string[] Schools = ["Naturalmagic", "Technologyenergy", "Ancientmagic", "Nostalgia", "NewSchool"];
    static readonly string[] Factions = ["001", "001", "004", "005", "001", "002", "001", "003", "006"];
    static readonly (string Icon, string Text)[] DamageTypes = [("wuli", "Heroinfo_DamageTypePhysics"), ("mofa", "Heroinfo_DamageTypeMagic"), ("wulimofa", "Heroinfo_DamageTypeBlend")];
    static readonly (string Icon, string Text)[] Stations = [("F", "Heroinfo_StationTypeF"), ("B", "Heroinfo_StationTypeB")];
    static readonly (string Icon, string Text)[] Sexes = [("type_nan", "HeroSex_Man"), ("type_nv", "HeroSex_Woman"), ("type_weizhi", "HeroSex_Robot")];

    static readonly (string Icon, string Text, string Title)[] Roles =
    [
        ("shuchu", "Heroinfo_Output", "TryoutHeroType_Aggro"),
        ("kongchang", "Heroinfo_ControlField", "TryoutHeroType_Control"),
        ("lianji", "Heroinfo_DoubleHit", "TryoutHeroType_Combo"),
        ("zhiyuan", "Heroinfo_Support", "TryoutHeroType_Support"),
        ("tanke", "Heroinfo_Tank", "TryoutHeroType_Tank"),
    ];

    /// <summary>Name of a sprite among the hero heads. Schools repeat for physical and magical heroes.</summary>
    public static string GetHeroTypePath(int type) => (ROLETYPE)type switch
    {
        >= ROLETYPE.NATURALMAGIC and <= ROLETYPE.NEWSCHOOLMGC => Schools[(type - 2) % Schools.Length],
        ROLETYPE.MAGIC => "mofa",
        ROLETYPE.PHYSICE => "wuli",
        _ => "Neutral",
    };

    public static void SetHeroTypeSprite(Image? image, int type)
    {
        if (IsSchool(type))
            SetSprite(image, headAtlasPath, GetHeroTypePath(type));
    }

    public static string GetHeroTypeDes(int type) => IsSchool(type) ? LanguageManager.GetValue($"Heroinfo_{(ROLETYPE)type}") : "";

    /// <summary>The school that a plain one has the better of, for scripts.</summary>
    public static ROLETYPE GetRoleTypeCorrespondingType(ROLETYPE type) => type switch
    {
        ROLETYPE.NATURALMAGIC => ROLETYPE.TECHNOLOGYENERGY,
        ROLETYPE.TECHNOLOGYENERGY => ROLETYPE.ANCIENTMAGIC,
        ROLETYPE.ANCIENTMAGIC => ROLETYPE.NATURALMAGIC,
        ROLETYPE.NOSTALGIA => ROLETYPE.NEWSCHOOL,
        ROLETYPE.NEWSCHOOL => ROLETYPE.NOSTALGIA,
        ROLETYPE.MAGIC => ROLETYPE.PHYSICE,
        ROLETYPE.PHYSICE => ROLETYPE.MAGIC,
        _ => ROLETYPE.NEUTRAL,
    };

    public static void SetHeroDamageTypeSprite(Image? image, int type) => SetSprite(image, Path(HeroAtlas, Known(DamageTypes, type).Icon));
    public static string GetHeroDamageTypeDes(int type) => LanguageManager.GetValue(Known(DamageTypes, type).Text);
    public static void SetHeroStationTypeSorite(Image? image, int type) => SetSprite(image, Path(CommonAtlas, Known(Stations, type).Icon));
    public static string GetHeroStationTypeDes(int type) => LanguageManager.GetValue(Known(Stations, type).Text);
    public static void SetHeroOrientationIcon(Image? image, int role) => SetSprite(image, Path(CommonAtlas, Known(Roles, role).Icon));
    public static string GetHeroOrientationDes(int role) => LanguageManager.GetValue(Known(Roles, role).Text);
    public static string GetHeroOrientationTitle(int role) => LanguageManager.GetValue(Known(Roles, role).Title);
    public static void SetHeroSexIcon(Image? image, int sex) => SetSprite(image, Path(FormationAtlas, Known(Sexes, sex).Icon));
    public static string GetHeroSexTitle(int sex) => LanguageManager.GetValue(Known(Sexes, sex).Text);

    /// <summary>The kind of fight that captains take a hero along for; empty where nobody knows.</summary>
    public static string GetHeroMode(int speciality) => speciality switch
    {
        0 => LanguageManager.GetValue("HeroSpeciality_Pve"),
        1 => LanguageManager.GetValue("HeroSpeciality_Pvp"),
        5 => LanguageManager.GetValue("HeroSpeciality_RealTime"),
        _ => "",
    };

    /// <summary>What the server tells a hero to be good at, in one or two lines.</summary>
    public static string GetHeroSpeciality(HeroSpecialityStatEvent answer)
    {
        var (tag, mode) = (string.IsNullOrEmpty(answer.heroSpecialityTag) ? "" : LanguageManager.GetValue(answer.heroSpecialityTag), GetHeroMode(answer.heroSpeciality));
        return tag != "" && mode != "" ? $"{tag}\n{mode}" : tag + mode;
    }

    public static string GetCountryIcon(int faction) => Path(HeroAtlas, Known(Factions, faction));
    public static string GetCountryDes(int faction) => Known(Factions, faction) is null ? "" : LanguageManager.GetValue($"Heroinfo_{(CountryType)faction}");

    /// <summary>Heroes that rise above five stars are promoted by how far they can go.</summary>
    public static HeroGrade GetHeroRarityType(int initialStar, int star, int maxStar) => (initialStar, maxStar) switch
    {
        ( > 2, _) => HeroGrade.ssr,
        (_, 10) when star > 5 => HeroGrade.ssr,
        (2, _) => HeroGrade.sr,
        (_, 9) when star > 5 => HeroGrade.sr,
        _ => HeroGrade.r,
    };

    public static void SetHeroRarityIcon(Image? image, int initialStar, int star, int maxStar, bool native = false) =>
        SetRarity(image, CommonAtlas, "l", initialStar, star, maxStar, native);

    public static void SetHeroSmallRarityIcon(Image? image, int initialStar, int star, int maxStar, bool native = false) =>
        SetRarity(image, HeroAtlas, "s", initialStar, star, maxStar, native);

    public static void SetImageHeroRarityIcon(Image? image, HeroGrade grade)
    {
        if (grade is >= HeroGrade.r and <= HeroGrade.ssr)
            SetSprite(image, $"{CommonAtlas}xiyoudu_{grade}_l");
    }

    static void SetRarity(Image? image, string atlas, string size, int initialStar, int star, int maxStar, bool native)
    {
        var grade = GetHeroRarityType(initialStar, star, maxStar);
        // Only heroes born with a star have the lowest badge.
        if (grade != HeroGrade.r || initialStar == 1)
            SetSprite(image, $"{atlas}xiyoudu_{grade}_{size}", native: native);
    }

    /// <summary>Shows the first so many of a row.</summary>
    internal static void ShowStars(IReadOnlyList<Image> images, int count)
    {
        for (var i = 0; i < images.Count; i++)
            images[i].Node.Active = i < count;
    }

    /// <summary>Above five stars the row begins anew in another colour.</summary>
    public static void SetHeroStarImages(IReadOnlyList<Image> images, int star, int maxStar)
    {
        var isSuper = star > 5;
        if (isSuper)
            (star, maxStar) = (star - 5, maxStar - 5);
        for (var i = 0; i < images.Count; i++)
        {
            images[i].Node.Active = i < Math.Max(star, maxStar);
            SetSprite(images[i], headAtlasPath, i >= star ? "icn_star_2" : isSuper ? "icn_star_1" : "icn_star_3");
        }
    }

    public static void SetHeroStarImages(IEnumerable<Node?> nodes, int star, int maxStar) => SetHeroStarImages(ImagesOf(nodes), star, maxStar);

    /// <summary>Shows the marks of the steps within a class tier.</summary>
    public static void SetHeroCalssLevelImages(IReadOnlyList<Image> images, int classLevel)
    {
        var count = GetHeroClassLevelStarCount(classLevel);
        for (var i = 0; i < images.Count; i++)
        {
            images[i].Node.Active = i < count;
            SetSprite(images[i], GetHeroClassLevelStarIconPath(classLevel));
        }
    }

    public static void SetHeroClaseeLevelImages(IEnumerable<Node?> nodes, int classLevel) => SetHeroCalssLevelImages(ImagesOf(nodes), classLevel);

    /// <summary>A hero's portrait, or a stranger's.</summary>
    public static void SetHeroHead(Image? image, string? name) => SetSprite(image, headAtlasPath, Or(name, "RainIcon"));
    public static void SetPlayerHead(Image? image, string? name) => SetSprite(image, userHeadAtlasPath, Or(name, "RainIcon"));
    public static void SetPlayerHeadFrame(Image? image, string? name, bool native = false) => SetSprite(image, playerFrameAtlasPath, Or(name, "HeadFrame_0"), native);

    public static string GetAttrName(int attribute)
    {
        if (GameTables.Current.HeroAttrType.GetElement(attribute) is { } row)
            return LanguageManager.GetValue(row.AttrName);
        AOutput.LogError($"No attribute {attribute}");
        return "";
    }

    /// <summary>What one of the player's own heroes has without equipment.</summary>
    /// <param name="old">As it was before the last star or rank.</param>
    public static float GetHeroAttrValue(int hero, HeroAttr attribute, bool old)
    {
        if (!DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(hero, out var info))
            return 0;
        return (old ? info.GetHeroFinalOldAttr() : info.GetHeroBaseFinalAttr()).GetValueOrDefault(attribute);
    }

    static bool IsSchool(int type) => type is >= (int)ROLETYPE.NEUTRAL and <= (int)ROLETYPE.NEWSCHOOLMGC;

    static T? Known<T>(T[] looks, int value) => value >= 1 && value <= looks.Length ? looks[value - 1] : default;

    static string Path(string atlas, string? name) => name is null ? "" : atlas + name;

    static string Or(string? name, string otherwise) => string.IsNullOrEmpty(name) ? otherwise : name;

    static List<Image> ImagesOf(IEnumerable<Node?> nodes) => [.. nodes.Select(n => n?.Get<Image>()).OfType<Image>()];
}
