/*
 * Shows the progress and outcome of the background download and lets the player stop or resume it.
 * OnShow starts Follow, which polls the download manager once a second until it is idle and then
 * swaps the bar for the result. The hide button only closes the panel; the close button goes
 * through Stop, whose prompt can lead back to Begin.
 */
using Engine.Motion;

namespace Client.Startup.Updates;

/// <summary>How far the files are that come while the game goes on.</summary>
[Panel(UITYPE.UI_BackGroundDownLoad, "Game/UI/SecondConfirm/UI_BackGroundDownLoad", Back = 2)]
public sealed partial class UI_BackGroundDownLoad : UIBase
{
    static BackgroundDownloaManager Downloads => BackgroundDownloaManager.Instance;

    public override void OnInit()
    {
        hideButton.Clicked = confirmButton.Clicked = CloseUI;
        closeButton.Clicked = Stop;
    }

    public override void OnShow()
    {
        base.OnShow();
        Run(Follow());
    }

    IEnumerator<Wait> Follow()
    {
        textTipsContent.Text = LanguageManager.GetValue("DownLoad_Tips01");
        while (Downloads.isDownLoading)
        {
            textContent.Text = GameCommon.GetFileSize(Downloads.downloadMaxSize, Downloads.curDownLoadSize);
            // The divisor is at least 1, so a total of 0 does not divide by zero.
            loadslider.Value = Downloads.curDownLoadSize / Math.Max(Downloads.downloadMaxSize, 1);
            yield return Wait.RealSeconds(1);
        }

        // Idle with something still needed means that it broke off.
        textTipsContent.Text = LanguageManager.GetValue(Downloads.needDownLoadSize > 0 ? "DownLoad_Failed" : "DownLoad_Complete");
        progress.Active = hideButton.Node.Active = closeButton.Node.Active = false;
        confirmButton.Node.Active = true;
    }

    void Stop()
    {
        Downloads.StopDownLoad();
        CloseUI();
        GameCommon.OpenSecondUI(GameCommon.Format("DownLoad_Tips02", GameCommon.GetFileSize(Downloads.needDownLoadSize)), "", [new("DownLoad_ButtonTips03", Begin), new("CommonCancel")]);
    }

    /// <summary>Fetches everything that is missing and shows how it comes along.</summary>
    public static void Begin()
    {
        // Comes before the panel opens, because Follow takes an idle manager for the end.
        Downloads.DownLoadAllAssets();
        UIManager.Instance.OpenUIWindow(UITYPE.UI_BackGroundDownLoad);
    }
}
