using Client.Modules;
using Shared.Tables;

namespace Client.Ui.Core;

/// <summary>Which pictures and figures show a hero, by what it wears.</summary>
public static partial class GameCommon
{
    public static string GetModelResource(int hero, int skin) => Resource(hero, skin, s => s.ModelResource, h => h.ModelResource);
    public static string GetModelResource(int hero) => GetModelResource(hero, SkinOf(hero));
    public static string GetModelDrawResource(int hero, int skin) => Resource(hero, skin, s => s.DrawModelResource, h => h.DrawModelResource);
    public static string GetModelDrawResource(int hero) => GetModelDrawResource(hero, SkinOf(hero));
    public static string GetHeadResource(int hero, int skin) => Resource(hero, skin, s => s.HeadResource, h => h.HeadResource);
    public static string GetHeadResource(int hero) => GetHeadResource(hero, SkinOf(hero));
    public static string GetBustResource(int hero, int skin) => Resource(hero, skin, s => s.BustResource, h => h.BustResource);
    public static string GetBustResource(int hero) => GetBustResource(hero, SkinOf(hero));
    public static string GetFaceResource(int hero, int skin) => Resource(hero, skin, s => s.FaceResource, h => h.FaceResource);
    public static string GetFaceResource(int hero) => GetFaceResource(hero, SkinOf(hero));

    static string Resource(int hero, int skin, Func<ZOR_Data_HeroSkin, string?> ofSkin, Func<ZOR_Data_HeroBase, string?> ofHero) =>
        (GameTables.Current.HeroSkin.GetElement(skin) is { } worn ? ofSkin(worn)
            : GameTables.Current.HeroBase.GetElement(hero) is { } row ? ofHero(row) : "") ?? "";

    static int SkinOf(int hero) => DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(hero)?.skinId ?? 0;
}
