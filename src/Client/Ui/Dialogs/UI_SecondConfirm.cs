using Client.Modules;

namespace Client.Ui.Dialogs;

/// <summary>A question to the player with one or several answers. Opened through <see cref="GameCommon.OpenSecondUI"/>.</summary>
public sealed partial class UI_SecondConfirm : UIBase
{
    public override void OnInit() => closeButton.Clicked = CloseUI;

    /// <param name="content">Null leaves the message that was shown last.</param>
    /// <param name="resourceId">Shows how much of this item the player holds; below 1 for none.</param>
    public void SetData(string? content, string? title, IReadOnlyList<DataSecondButton?>? buttons, bool showClose, int resourceId)
    {
        if (content is not null)
            Content.Text = content;
        this.title.Text = title ?? "";
        this.title.Node.Active = !string.IsNullOrEmpty(title);
        SetCloseActive(showClose);
        holding.Node.Active = resourceId > 0;
        if (resourceId > 0)
        {
            var item = new ItemBase(resourceId);
            GameCommon.SetSprite(resourceImage, item.atlasPath, item.iconName);
            resourcesText.Text = GameCommon.Count(DataManager.Instance.bagData.GetItemCount(resourceId));
        }

        grid.Node.DestroyChildren();
        for (var i = 0; i < buttons?.Count; i++)
            if (buttons[i] is { } button)
            {
                var answer = (i == 0 ? yellowbuttonObj : buttonObj).New(grid.Node);
                answer.callback = CloseUI;
                answer.SetData(button);
            }
    }

    public void SetCloseActive(bool shown) => closeButton.Node.Active = shown;
}
