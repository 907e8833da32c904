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
        [SceneType.PVPBattle] = NotYet,
        [SceneType.NewPlayerGuideBattle] = NotYet,
        [SceneType.FriendsBattle] = NotYet,
        [SceneType.GuildLevel] = NotYet,
        [SceneType.GuildBattle] = NotYet,
        [SceneType.ExploreGrid] = NotYet,
        [SceneType.RealTimeBattle] = NotYet,
        [SceneType.MapEvent] = NotYet,
        [SceneType.PveFarm] = NotYet,
        [SceneType.PveTrainingGround] = NotYet,
        [SceneType.PveTrain] = NotYet,
        [SceneType.ExploreGridPvp] = NotYet,
        [SceneType.ExpeditionPvp] = NotYet,
        [SceneType.SoulMine] = NotYet,
        [SceneType.PveReplica] = NotYet,
        [SceneType.PVPManualBattle] = NotYet,
        [SceneType.RealTimeLog] = NotYet,
    };

    static BattlePlan? NotYet(SceneManager scenes) => null;
}
