using Engine.Ui.Layouts;

namespace Client.Ui.Shop.Draw;

/// <summary>Somebody who stands in the lamp room because they may come.</summary>
public sealed partial class CallGuest : LayoutScript
{
    public void Show(int hero) => figure.Show(hero, drawing: true);
}
