namespace Client.App.Features;

/// <summary>All features of the game. They are set up, run every frame and removed in this order.</summary>
public sealed class ModuleList : Frame
{
    /// <summary>Sets up the features and then the windows, whose panels are built ahead while the player reads the news.</summary>
    public ModuleList()
    {
        uiManager = UIManager.Instance;
        uiManager.Initialize();
        CoroutineManagerMonoBehaviour.DoCoroutine(uiManager.PreloadingUI());
    }

    protected override IReadOnlyList<Module> ListModules() =>
    [
        new Modules.Login.LoginModule(),
        new Modules.SystemFunction.SystemFunctionModule(),
        new Modules.Hero.HeroModule(),
        new Modules.Chat.ChatModule(),
        new Modules.ForMation.ForMationModule(),
        new Modules.BackPack.BackPackModule(),
        new Modules.Building.BuildingModule(),
        new Modules.SystemPrompt.SystemPromptModule(),
        new Modules.Pve.PveModule(),
        new Modules.Pvp.PvpModule(),
        new Modules.Recharge.RechargeModule(),
        new Modules.DailyTask.DailyTaskModule(),
        new Modules.ExploreGrid.ExploreGridModule(),
        new Modules.RealTimeBattle.RealTimeBattleModule(),
        new Modules.PVEFarm.PVEFarmModule(),
        new Modules.TradeUnion.TradeUnionModule(),
        new Modules.Expedition.ExpeditionModule(),
        new Modules.Qualifications.QualificationsModule(),
    ];
}
