using Engine.Scene;
using Engine.Ui;
using Shared.Tables;

namespace Client.Ui.Cells;

public enum HeroTrait { Faction, Role, School, Damage, Station, Sex, Rarity }

/// <summary>Makes a picture show one trait of a hero, which a tap explains.</summary>
public sealed class HeroBadge : Behaviour
{
    ZOR_Data_HeroBase? hero;

    public HeroTrait Trait { get; set; }

    protected override void Created() => Node.GetOrAdd<Button>().Clicked = () =>
    {
        if (hero is not null)
            GameCommon.PushTips("", Explain(hero), Node.WorldPosition, Node.Rect!.Size);
    };

    /// <summary>Fills all badges of a screen or a part of it.</summary>
    public static void Show(Node part, ZOR_Data_HeroBase hero)
    {
        foreach (var badge in part.AllBelow<HeroBadge>())
            badge.SetData(hero);
    }

    public void SetData(ZOR_Data_HeroBase hero)
    {
        this.hero = hero;
        var image = Node.Get<Image>();
        switch (Trait)
        {
            case HeroTrait.Faction: GameCommon.SetSprite(image, GameCommon.GetCountryIcon(hero.Type)); break;
            case HeroTrait.Role: GameCommon.SetHeroOrientationIcon(image, hero.HeroOrientation); break;
            case HeroTrait.School: GameCommon.SetHeroTypeSprite(image, hero.RoleType); break;
            case HeroTrait.Damage: GameCommon.SetHeroDamageTypeSprite(image, hero.DamageType); break;
            case HeroTrait.Station: GameCommon.SetHeroStationTypeSorite(image, hero.StationType); break;
            case HeroTrait.Sex: GameCommon.SetHeroSexIcon(image, hero.Sex); break;
        }
    }

    string Explain(ZOR_Data_HeroBase hero) => Trait switch
    {
        HeroTrait.Faction => GameCommon.Format("Hero_Faction", GameCommon.GetCountryDes(hero.Type)),
        HeroTrait.Role => GameCommon.GetHeroOrientationDes(hero.HeroOrientation),
        HeroTrait.School => GameCommon.GetHeroTypeDes(hero.RoleType),
        HeroTrait.Damage => GameCommon.GetHeroDamageTypeDes(hero.DamageType),
        HeroTrait.Station => GameCommon.GetHeroStationTypeDes(hero.StationType),
        HeroTrait.Rarity => LanguageManager.GetValue("Hero_Rarity"),
        _ => GameCommon.GetHeroSexTitle(hero.Sex),
    };
}
