using Engine.Ui.Layouts;

namespace Client.Ui.Pvp;

/// <summary>Three teams as hands of cards. A tap spreads one out over the place of all.</summary>
public sealed partial class ThreeTeams : LayoutScript
{
    const float Folded = 120, Spread = 420;

    /// <summary>The team that is spread out, from 1; 0 for none.</summary>
    public int curShowItemIndex { get; private set; }

    internal IReadOnlyList<IReadOnlyList<HeroItem>> Cards => [threeHeroItem1, threeHeroItem2, threeHeroItem3];

    protected override void Created()
    {
        threeItemButton1.Clicked = () => ShowTeamHero(1);
        threeItemButton2.Clicked = () => ShowTeamHero(2);
        threeItemButton3.Clicked = () => ShowTeamHero(3);
    }

    public void ShowTeamHero(int index) => Lay(index == curShowItemIndex ? 0 : index);

    public void RestoreTeamHero() => Lay(0);

    void Lay(int spread)
    {
        curShowItemIndex = spread;
        foreach (var (place, button) in new[] { threeItemButton1, threeItemButton2, threeItemButton3 }.Index())
        {
            button.Node.Active = spread == 0 || spread == place + 1;
            button.Node.Rect!.Width = spread == 0 ? Folded : Spread;
        }
    }
}
