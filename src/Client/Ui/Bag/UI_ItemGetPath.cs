using Engine.Ui.Layouts;

namespace Client.Ui.Bag;

/// <summary>One way to an item in the list of them.</summary>
public sealed partial class UI_ItemGetPath : LayoutScript
{
    internal void SetData(ItemWay way)
    {
        tiptext.Text = way.Title;
        contentText.Text = way.Note;
        contentText.Node.Active = way.Note != "";
        notopenTip.Node.Active = !way.IsOpen;
        notopenTipText.Text = way.Closed ?? "";
        enterButton.Node.Active = way is { IsOpen: true, HasButton: true, IsShop: false };
        shopEnterButton.Node.Active = way is { IsOpen: true, HasButton: true, IsShop: true };
        enterButton.Clicked = shopEnterButton.Clicked = way.Go;
    }
}
