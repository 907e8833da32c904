using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;

namespace Client.Ui.Pvp;

/// <summary>Three teams as their faces. A tap spreads one out over the place of all.</summary>
public sealed partial class ThreeTeams : LayoutScript
{
    /// <summary>Number and five faces in one line.</summary>
    const int Places = 6;

    Vector2 face;
    float folded;

    /// <summary>The team that is spread out, from 1; 0 for none.</summary>
    public int curShowItemIndex { get; private set; }

    internal IReadOnlyList<IReadOnlyList<HeroItem>> Cards => [threeHeroItem1, threeHeroItem2, threeHeroItem3];

    protected override void Created()
    {
        (face, folded) = (hands[0].CellSize, threeItemButton1.Node.Rect!.Width);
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
            var isSpread = spread == place + 1;
            var width = isSpread ? 3 * folded + 10 : folded;
            button.Node.Rect!.Width = width;
            hands[place].Columns = isSpread ? Places : Places / 2;
            hands[place].CellSize = isSpread ? new((width - 20) / Places, 2 * face.Y) : face;
            foreach (var card in Cards[place])
                card.levelPlate.Active = isSpread;
        }
    }
}
