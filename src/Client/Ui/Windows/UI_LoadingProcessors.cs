using Client.Battle.Flow;
using Client.Battle.View;
using Client.Ui.Hero;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Windows;

/// <summary>Covers a change of scene with the place that the way leads to. A hero runs along the bar, and a line below tells something worth knowing.</summary>
[Panel(UITYPE.UI_Loading, "Game/UI/Loading/UI_Loading", Layer = UI_PRIORITY.SYSTEMPROMPT, Back = 2)]
public sealed partial class UI_LoadingProcessors : UIBase
{
    const int TipsRow = 2;

    /// <summary>Shares of what is left, in a second: of the way to what is done, and of the rest, which takes nobody knows how long.</summary>
    const float CatchUp = 8, Creep = 0.3f;

    float reached;
    int percent = -1;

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

    public override void OnHide() => UI_HeroUpgradeProcessors.Await();

    /// <param name="plan">The battle that begins; null for the city.</param>
    public void LeadTo(BattlePlan? plan)
    {
        var assets = UIManager.Instance.Assets;
        var file = plan is null ? null : assets.GetScenery(BattleComponent.PlaceOf(plan.Places, wave: 0));
        (city.Active, place.Node.Active) = (file is null, file is not null);
        if (file is not null)
            place.Data = new(file, assets);
        destination.Node.Parent!.Active = plan is { Title: not "" };
        destination.Text = plan?.Title ?? "";
    }

    /// <param name="value">What is done, from 0 to 1. The bar runs there, and on a little while it waits for more.</param>
    public void SetSliderVlaue(float value)
    {
        reached = value;
        if (value is 0 or 1)
            Show(value);
    }

    protected override void Update(Time time)
    {
        if (!loadingObject.Active)
            return;
        var shown = slider.Value;
        Show(shown + Math.Max(reached - shown, 0) * Math.Min(time.Unscaled * CatchUp, 1) + (1 - shown) * time.Unscaled * Creep);
    }

    void Show(float value)
    {
        slider.Value = value;
        if (percent != (percent = (int)(slider.Value * 100)))
            progressText.Text = $"{percent}%";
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
