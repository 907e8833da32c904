/*
 * Holds string keys whose text equals the constant's own name, because each is built with nameof.
 * Renaming a constant therefore changes its key too, and whatever spells the old text as a literal
 * stops matching. ModuleEvent.key falls back to the full class name, namespace included, so a
 * short key from here has to be set on the event explicitly. ModuleEventManager takes no part in
 * this: it finds handlers by the event's type, not by a string.
 */
namespace Client.App.Events;

/// <summary>The keys of module events; an avatar parameter that changed is raised under its own name as well.</summary>
public static class CommonEvent
{
    public const string LoginSuccess = nameof(LoginSuccess);
    public const string LoginFailed = nameof(LoginFailed);
    public const string InitialSystemUI = nameof(InitialSystemUI);
    public const string BattleForMation = nameof(BattleForMation);
    public const string HeroDetailsEvent = nameof(HeroDetailsEvent);
    public const string InitBattleForMation = nameof(InitBattleForMation);
    public const string ShowHeroInfo = nameof(ShowHeroInfo);
    public const string EnterPveStage = nameof(EnterPveStage);
    public const string SelectionStage = nameof(SelectionStage);
    public const string SelectionReplicaStage = nameof(SelectionReplicaStage);
    public const string SetResourcesType = nameof(SetResourcesType);
    public const string SetUiBackType = nameof(SetUiBackType);
    public const string SellItemEvent = nameof(SellItemEvent);
    /// <summary>
    /// A record struct in this namespace has the same name, as with UpdateHeroEvent and some others
    /// here. Within this class the plain name means the string; elsewhere in the namespace it means
    /// the struct, and the string needs the CommonEvent prefix.
    /// </summary>
    public const string UpdateItemEvent = nameof(UpdateItemEvent);
    public const string UpdateHeroEvent = nameof(UpdateHeroEvent);
    public const string OpenStoryEvent = nameof(OpenStoryEvent);
    public const string OpenStoryTellingEvent = nameof(OpenStoryTellingEvent);
    public const string OpenAnimaStoryEvent = nameof(OpenAnimaStoryEvent);
    public const string ClickScreenEvent = nameof(ClickScreenEvent);
    public const string SetForMationEvent = nameof(SetForMationEvent);
    public const string SetItemDeatilsEvent = nameof(SetItemDeatilsEvent);
    public const string PlayerUpgradeEvent = nameof(PlayerUpgradeEvent);
    public const string RefreshDailyTaskEvent = nameof(RefreshDailyTaskEvent);
    public const string SelectExploreGridEvent = nameof(SelectExploreGridEvent);
    public const string MoveExploreGridEvent = nameof(MoveExploreGridEvent);
    public const string NetReconnectEvent = nameof(NetReconnectEvent);
    public const string PveFarmCoroorateSelection = nameof(PveFarmCoroorateSelection);
    public const string ForMationSelectionTeamEvent = nameof(ForMationSelectionTeamEvent);
    public const string LuckyDrawManualSelectItemEvent = nameof(LuckyDrawManualSelectItemEvent);
    public const string SelectServerEvent = nameof(SelectServerEvent);
    public const string SelectServerGroupEvent = nameof(SelectServerGroupEvent);
    public const string SelectHeroEvent = nameof(SelectHeroEvent);
    public const string ChannelLoginSuccess = nameof(ChannelLoginSuccess);
    public const string ShowHeroSkinEvent = nameof(ShowHeroSkinEvent);
    public const string DuelBracketEvent = nameof(DuelBracketEvent);
    public const string RefreshSkinEvent = nameof(RefreshSkinEvent);
    public const string BuyShowHeroSkinEvent = nameof(BuyShowHeroSkinEvent);
    public const string TowerSelectDeBuff = nameof(TowerSelectDeBuff);
    public const string ForMationConditionEvent = nameof(ForMationConditionEvent);
    /// <summary>
    /// The struct of this name reaches its listeners through ModuleEventManager by type, so using
    /// this string there would not compile.
    /// </summary>
    public const string ForMationConditionRefreshEvent = nameof(ForMationConditionRefreshEvent);
}
