using Client.Battle.Flow;
using Client.Battle.Modes;

namespace Client.App.SceneFlow;

/// <summary>All kinds of battles. They share one scene and one controller and differ in their plan, made from what was recorded before the switch.</summary>
public static class BattleScenes
{
    /// <summary>A function that returns null says that the battle cannot be held.</summary>
    public static Dictionary<SceneType, Func<SceneManager, BattlePlan?>> All { get; } = new()
    {
        [SceneType.PVEBattle] = StageBattle.Plan,
        [SceneType.PVPBattle] = Replays.Arena,
        [SceneType.NewPlayerGuideBattle] = Training.Guide,
        [SceneType.FriendsBattle] = Encounters.Friend,
        [SceneType.GuildLevel] = Replays.GuildLevel,
        [SceneType.GuildBattle] = Replays.Guild,
        [SceneType.ExploreGrid] = Encounters.ExploreCell,
        [SceneType.RealTimeBattle] = LiveDuel.Plan,
        [SceneType.MapEvent] = Encounters.MapEvent,
        [SceneType.PveFarm] = Farms.Farm,
        [SceneType.PveTrainingGround] = Farms.TrainingGround,
        [SceneType.PveTrain] = Training.Duel,
        [SceneType.ExploreGridPvp] = Replays.ExploreDuel,
        [SceneType.ExpeditionPvp] = Replays.Expedition,
        [SceneType.SoulMine] = TowerAndMine.SoulMine,
        [SceneType.PveReplica] = static scenes => Voyages.Leg(scenes) ?? TowerAndMine.Tower(scenes),
        [SceneType.PVPManualBattle] = ManualArena.Plan,
        [SceneType.RealTimeLog] = Replays.RealTimeLog,
    };
}
