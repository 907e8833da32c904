namespace Client.Ui.Hero;

public sealed partial class UI_HeroUpgradeRarity : UIBase
{
    public int heroId { get; private set; } = -1;
    public HeroGrade grade { get; private set; }

    public void SetData(int hero, HeroGrade reached) => (heroId, grade) = (hero, reached);
}
