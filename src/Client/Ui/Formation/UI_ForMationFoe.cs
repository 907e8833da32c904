/*
 * Shows one enemy as a figure with its hero item, or hides the whole node, which is how it starts.
 */
using Client.Modules;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>An enemy of the wave on show.</summary>
public sealed partial class UI_ForMationFoe : LayoutScript
{
    protected override void Created() => Clear();

    public void Show(HeroInfoData hero)
    {
        Node.Active = true;
        heroItem.SetData(hero);
        heroItem.onClickEvent = _ => Explain(hero);
        // Stays hidden until the figure reports its arrival, so the item never hangs over an empty
        // spot.
        heroItem.Node.Active = false;
        figure.Show(hero.heroId, hero.skinId, arrived: _ => heroItem.Node.Active = true);
    }

    public void Clear()
    {
        Node.Active = false;
        figure.Clear();
    }

    void Explain(HeroInfoData hero)
    {
        // A hero id without a table row gives no tip.
        if (GameTables.Current.HeroBase.GetElement(hero.heroId) is { } row)
            GameCommon.PushTips(LanguageManager.GetValue(row.NameKey), GameCommon.GetHeroOrientationDes(row.HeroOrientation), heroItem.Node.WorldPosition, heroItem.Node.Rect!.Size, GameCommon.GetHeroTypeDes(row.RoleType));
    }
}
