namespace Client.Startup.Updates;

/// <summary>A bar for whoever fetches something while the player waits.</summary>
[Panel(UITYPE.UI_DownLoadLoading, "Game/UI/Loading/UI_DownLoadLoading", Layer = UI_PRIORITY.SYSTEMPROMPT, Back = 2)]
public sealed partial class UI_DownLoadProcessors : UIBase
{
    public override void OnShow()
    {
        base.OnShow();
        SetSliderVlaue(0);
    }

    /// <param name="value">From 0 to 1.</param>
    public void SetSliderVlaue(float value) => slider.Value = value;
}
