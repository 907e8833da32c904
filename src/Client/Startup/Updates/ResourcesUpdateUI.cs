using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;

namespace Client.Startup.Updates;

/// <summary>The loading screen of the start, which works before any table is loaded.</summary>
public sealed partial class ResourcesUpdateUI : LayoutScript
{
    Tween? filling;

    protected override void Created()
    {
        confirmationObject.Active = false;
        ShowProgress(0);
    }

    /// <param name="fraction">From 0 to 1. The bar slides there.</param>
    public void SetLoadSliderPro(float fraction)
    {
        filling?.Kill();
        var from = loadslider.Value;
        filling = Node.Animate(0.4f, progress => ShowProgress(MathHelper.Lerp(from, fraction, progress))).InRealTime();
    }

    /// <summary>Stays until the login stands in its place, so that the start is one picture.</summary>
    public void LeaveToLogin()
    {
        SetLoadSliderPro(1);
        Run(Leave());

        IEnumerator<Wait> Leave()
        {
            while (!UIManager.Instance.IsOpen(UITYPE.UI_Login))
                yield return Wait.NextFrame;
            Node.Parent!.Destroy();
        }
    }

    void ShowProgress(float fraction)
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
