namespace Client.Ui.Hero;

/// <summary>A hero has become rarer. The new star is celebrated next.</summary>
[Panel(UITYPE.UI_HeroUpgradeRarity, "Game/UI/HeroUpgrade/UI_HeroUpgradeRarity")]
public sealed partial class UI_HeroUpgradeRarity : UIBase
{
    public int heroId { get; private set; } = -1;
    public HeroGrade grade { get; private set; }

    public void SetData(int hero, HeroGrade reached) => (heroId, grade) = (hero, reached);

    public override void OnInit() => closeButton.Clicked = () =>
    {
        CloseUI();
        GameCommon.OpenHeroUpgradePanel(UpgradeOccasion.Star, heroId);
    };

    public override void Refresh()
    {
        GameCommon.SetImageHeroRarityIcon(rarityImage, grade);
        rarityText.Text = LanguageManager.GetValue(grade == HeroGrade.ssr ? "ObjLanguageKey_-625698" : "HeroUpgradeRarity_SR");
        heroDrawObject.Show(heroId, Modules.DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(heroId)?.skinId ?? 0);
    }
}
