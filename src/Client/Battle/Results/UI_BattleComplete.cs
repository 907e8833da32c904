namespace Client.Battle.Results;

/// <summary>After a fight that was only watched, or a lost guild level.</summary>
[Panel(UITYPE.UI_BattleCpmplete, "Game/UI/BattleUI/UI_BattleComplete")]
public sealed partial class UI_BattleComplete : UIBase
{
    public override void OnShow()
    {
        base.OnShow();
        buttonClose.Clicked = SceneManager.Instance.EnterCityMain;
        battleDataButton.Clicked = LostBattle.ShowStatistics;
        LostBattle.Show(enemyHeroMvp, heroType, hurtText, heroGrowUpItem);
    }
}
