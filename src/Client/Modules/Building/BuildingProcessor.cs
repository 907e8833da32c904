namespace Client.Modules.Building;

/// <summary>Opens buildings as soon as the player's level allows it. After a battle the city is built anew anyway.</summary>
public sealed class BuildingProcessor(Module module) : BaseProcessor(module)
{
    protected override void OnInit() => Listen<PlayerUpgradeEvent>(static _ =>
    {
        if (!SceneManager.Instance.IsBattleScene())
            DataManager.Instance.buildData.UpdateBuildingInfo();
    });
}
