namespace Client.Startup.Updates;

/// <summary>A bar for whoever fetches something while the player waits.</summary>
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
