using Engine.Ui.Layouts;

namespace Client.Startup.Updates;

/// <summary>The loading screen of the start, which works before any table is loaded.</summary>
public sealed partial class ResourcesUpdateUI : LayoutScript
{
    protected override void Created()
    {
        confirmationObject.Active = false;
        SetLoadSliderPro(0);
    }

    /// <param name="fraction">From 0 to 1.</param>
    public void SetLoadSliderPro(float fraction)
    {
        loadslider.Value = fraction;
        loadProgress.Text = $"{(int)(loadslider.Value * 100)}%";
    }

    public void SetLoadTipContent(string text) => loadTipcontent.Text = text;

    public void SetDownLoadText(string text) => downLoadProgressText.Text = text;

    public void SetVersion(string text) => versionText.Text = text;

    /// <summary>Tells what went wrong and how to go on.</summary>
    public void SetConfirmation(string text, string title, string button, Action chosen)
    {
        (confirmationTontent.Text, confirmationTip.Text, conBtnText.Text) = (text, title, button);
        confirmationObject.Active = true;
        confirmButton.Clicked = () =>
        {
            confirmationObject.Active = false;
            chosen();
        };
    }
}
