/*
 * Fills the window after a defeat and wires its buttons, leaving the strongest enemy and the
 * advice to LostBattle. The plan of the current battle decides whether another try is offered.
 */
using Client.Modules;

namespace Client.Battle.Results;

/// <summary>After a lost fight: who was strongest over there, and what helps against it.</summary>
[Panel(UITYPE.UI_BattleFail, "Game/UI/BattleUI/UI_BattleFail")]
public sealed partial class UI_BattleFail : UIBase
{
    public override void OnShow()
    {
        base.OnShow();
        buttonClose.Clicked = SceneManager.Instance.EnterCityMain;
        var again = SceneManager.Instance.mSceneAI?.Plan.Again;
        againButton.Node.Active = again is not null;
        againButton.Clicked = () =>
        {
            if (!Stage.Pointer.GoesOn)
                again?.Invoke();
        };
        battleDataButton.Clicked = LostBattle.ShowStatistics;
        // Add answers false for a stage that is already in the set, so the first loss gives plain
        // advice and the second the stubborn kind. Asking also records the stage; do it once for
        // each showing. Without a battle nothing is recorded.
        var isStubborn = SceneManager.Instance.mSceneAI is { Plan.StageId: var stage } && !DataManager.Instance.heroTeamData.LostStages.Add(stage);
        (adviceText.Node.Active, bestAdviceText.Node.Active) = (!isStubborn, isStubborn);
        LostBattle.Show(enemyHeroMvp, heroType, hurtText, heroGrowUpItem, isStubborn);
        if (NewPlayerGuideManager.Instance.isGuideOpen && !GameMain.Instance.isShowPlayerPanel)
            NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnTrigerNerPlayerEvent, PlayerGuideType.ExitPveBattleFail);
    }
}
