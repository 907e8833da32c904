using Client.Battle.Flow;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Battle.Hud;

/// <summary>All signs that may stand over a fighter, and what they mean. A fight waits while people read, but a live one cannot.</summary>
[Panel(UITYPE.UI_BuffDescribe, "Game/UI/BattleUI/UI_BuffDescribe")]
public sealed partial class UI_BuffDescribe : UIBase
{
    SceneAI_BattleAuto? battle;

    public override void OnInit()
    {
        base.OnInit();
        closeButton.Clicked = CloseUI;
    }

    public override void OnShow()
    {
        base.OnShow();
        battle = SceneManager.Instance.mSceneAI as SceneAI_BattleAuto;
        if (battle is { Plan.IsLive: false })
            battle.Clock.Hold(this);
    }

    public override void Refresh()
    {
        var rows = GameTables.Current.BuffDescribe.ToList();
        buffDesTemplate.Fill(rows, (line, row) => line.SetData(row, rows.IndexOf(row)));
    }

    public override void OnHide()
    {
        base.OnHide();
        battle?.Clock.Release(this);
    }
}

public sealed partial class UI_BuffDescribeItem : LayoutScript
{
    /// <param name="index">Every other line stands on a stripe.</param>
    public void SetData(ZOR_Data_BuffDescribe row, int index)
    {
        backImage.Node.Active = index % 2 == 0;
        GameCommon.SetSprite(iconImage, "Game/UIAtlas/BuffIcon", row.Icon);
        statusText.Text = LanguageManager.GetValue(row.Status);
        descriptionText.Text = LanguageManager.GetValue(row.Description);
    }
}
