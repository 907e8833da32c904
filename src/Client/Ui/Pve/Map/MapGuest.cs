using Engine.Ui.Layouts;

namespace Client.Ui.Pve.Map;

/// <summary>Somebody who has turned up on the map for a while: trouble, or a ship that takes passengers.</summary>
public sealed partial class MapGuest : LayoutScript
{
    protected override void Created() => Clear();

    /// <param name="energy">What going there costs.</param>
    public void Show(int hero, int energy, Action tapped)
    {
        Node.Active = true;
        consumeText.Text = GameCommon.Count(energy);
        challengeButton.Clicked = tapped;
        heroObejct.Node.GetOrAdd<FigurePlace>().Show(hero);
    }

    public void Clear()
    {
        Node.Active = false;
        heroObejct.Node.Get<FigurePlace>()?.Clear();
    }
}
