using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Windows;

/// <summary>Covers a change of scene. A hero runs along the bar, and a line below tells something worth knowing.</summary>
public sealed partial class UI_LoadingProcessors : UIBase
{
    const int TipsRow = 2;

    /// <summary>Who may run along the bar.</summary>
    public IReadOnlyList<string> loadingName { get; set; } = [];

    public override void OnInit()
    {
        if (loadingName.Count > 0)
            runner.Data = UIManager.Instance.Assets.GetFigure($"Game/Model/{Pick(loadingName)}");
        gameTipsText.Text = GameTables.Current.GameConfig.GetElement(TipsRow) is { } row ? LanguageManager.GetValue(Pick(row.Value.Split(','))) : "";
    }

    public override void OnShow()
    {
        base.OnShow();
        SetSliderVlaue(0);
    }

    /// <param name="value">From 0 to 1.</param>
    public void SetSliderVlaue(float value)
    {
        slider.Value = value;
        progressText.Text = $"{(int)(slider.Value * 100)}%";
        var track = slider.Node.Rect!;
        loadingObject.Position = new Vector3(track.Min.X + track.Width * slider.Value, loadingObject.Position.Y, 0);
    }

    public void SetProgressValue(string text) => progressText.Text = text;

    /// <summary>Shows the text of a key in place of the tip.</summary>
    public void SetTipContent(string key) => SetDownLoadContent(LanguageManager.GetValue(key));

    public void SetDownLoadContent(string text) => gameTipsText.Text = text;

    /// <summary>Leaves the bar and the tip alone.</summary>
    public void HideLoadingUI()
    {
        loadingObject.Active = false;
        progressText.Text = "";
    }

    static string Pick(IReadOnlyList<string> from) => from[Random.Shared.Next(from.Count)];
}
