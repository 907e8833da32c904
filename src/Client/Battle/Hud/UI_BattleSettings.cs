/*
 * Holds the battle clock while the settings are open and offers sound, help and the way out.
 * OnShow picks up the present battle and takes the hold, and OnHide gives it back under the same
 * key. Without a battle the window still works, since each use of it allows for null.
 */
using Client.Battle.Flow;
using Engine.Ui;

namespace Client.Battle.Hud;

/// <summary>The fight waits while this is open.</summary>
[Panel(UITYPE.UI_BattleSetting, "Game/UI/BattleUI/UI_BattleSettings")]
public sealed partial class UI_BattleSettings : UIBase
{
    /// <summary>
    /// Kept from OnShow so that OnHide releases the very clock that was held, even if the scene has
    /// changed meanwhile.
    /// </summary>
    SceneAI_BattleAuto? battle;

    public override void OnInit()
    {
        base.OnInit();
        continueButotn.Clicked = CloseUI;
        exitButton.Clicked = OnExitBattle;
        buffdesButton.Clicked = () => UIManager.Instance.OpenUIWindow(UITYPE.UI_BuffDescribe);
        soundButton.Node.Add(new Button { Once = true }).Clicked = OnChangeSound;
        guideButton.Clicked = () =>
        {
            // Push is called only when the battle display exists and Explain returns true.
            if (UIManager.Instance.GetUIScript<UI_BattleMain>() is { } display && UI_FunctionIntroduceGuide.Explain(display.Node))
                Push();
        };
    }

    public override void OnShow()
    {
        base.OnShow();
        battle = SceneManager.Instance.mSceneAI as SceneAI_BattleAuto;
        battle?.Clock.Hold(this);
    }

    public override void Refresh()
    {
        var isOn = SoundManager.Instance.isSoundOn;
        soundLabel.Text = LanguageManager.GetValue(isOn ? "CommonShowSound" : "CommonHideSound");
        GameCommon.SetSprite(soundButton, "Game/UIAtlas/BattleAtlas", isOn ? "Sound-on-01" : "Sound-off-01");

        // What was decided elsewhere, or for nothing, costs nobody a reward.
        leaveHint.Text = battle?.Plan is not { Report: not null } plan ? "" : LanguageManager.GetValue(plan.PaysWaves && battle.Fight.Wave > 0 ? "Battle_LeavePaid" : plan.LeaveHint);
    }

    public override void OnHide()
    {
        base.OnHide();
        battle?.Clock.Release(this);
    }

    void OnChangeSound()
    {
        SoundManager.Instance.isSoundOn = !SoundManager.Instance.isSoundOn;
        // Label, picture and hint are set only in Refresh, so the new state has to be shown from
        // here.
        Refresh();
    }

    void OnExitBattle()
    {
        // The first lessons have an ending for all, also for those who have had enough of them.
        if (battle is { Plan.Hud.Lessons: Lessons.FirstSteps, BattlePhash: BattlePhase.Battle })
        {
            // Closes first, so that the hold on the clock is not kept over the skipped ending.
            CloseUI();
            battle.SkipBattle();
            return;
        }

        battle?.Leave();
        SceneManager.Instance.EnterCityMain();
    }
}
