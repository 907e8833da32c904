namespace Client.Ui.Hero;

public sealed partial class UI_HeroUpgradeProcessors : UIBase
{
    const int PlayerLevel = 4;

    /// <summary>What is celebrated, and whose it is; handed over before the panel is shown.</summary>
    public int upgradeType { get; private set; }
    public int heroId { get; private set; } = -1;

    /// <summary>Celebrates the player's own level.</summary>
    public void ShowPlayerLevelUpPanel() => ShowPanel(PlayerLevel, -1);

    public void ShowPanel(int type, int hero) => (upgradeType, heroId) = (type, hero);
}
