/*
 * Switches between three pages, each filled with the same number of sample rows, and opens the
 * UI_Friend window from the add button. OnInit and the three page buttons go through Show.
 */
using Engine.Scene;
using Engine.Ui.Layouts;

namespace Client.Ui.Social;

/// <summary>The small address book: three pages of samples, and the way to the real friends.</summary>
[Panel(UITYPE.UI_Friends, "Game/UI/Friend/UI_Friends", Back = 2, Bar = PanelBar.Standard)]
public sealed partial class UI_FriendProcessors : UIBase
{
    const int Samples = 5;

    public override void OnInit()
    {
        exitButton.Clicked = CloseUI;
        activityButton.Clicked = () => Show(activityPanel, activityItem);
        messagesButton.Clicked = () => Show(messagesPanel, messagesItem);
        friendsButton.Clicked = () => Show(friendsPanel, friendsItem);
        addButton.Clicked = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_Friend);
        Show(activityPanel, activityItem);
    }

    void Show(Node page, Template<Node> sample)
    {
        (activityPanel.Active, messagesPanel.Active, friendsPanel.Active) = (page == activityPanel, page == messagesPanel, page == friendsPanel);
        (activityTab.IsOn, messagesTab.IsOn, friendsTab.IsOn) = (page == activityPanel, page == messagesPanel, page == friendsPanel);
        // The array only gives the count, here 5 rows. The callback is empty, so each row keeps
        // what its template shows.
        sample.Fill(new int[Samples], static (_, _) => { });
    }
}
