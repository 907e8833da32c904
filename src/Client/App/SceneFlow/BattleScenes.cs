using Client.Battle.Flow;

namespace Client.App.SceneFlow;

/// <summary>How a battle mode is started.</summary>
/// <param name="Arguments">What its controller is handed, from the inputs recorded before the switch.</param>
/// <param name="Controller">Null while the mode cannot be played yet.</param>
public sealed record BattleScene(Func<SceneManager, object?[]> Arguments, Func<SceneAI_BattleAuto>? Controller = null);

/// <summary>All battle modes. They share one scene and differ in their controller.</summary>
public static class BattleScenes
{
    public static Dictionary<SceneType, BattleScene> All { get; } = new()
    {
        [SceneType.PVEBattle] = new(s => [s.stageId, s.clearanceReward]),
        [SceneType.PVPBattle] = new(s => [s.lastAutoDatas, s.pvpType, s.clearanceReward]),
        [SceneType.NewPlayerGuideBattle] = new(s => [s.stageId, s.clearanceReward]),
        [SceneType.FriendsBattle] = new(s => [s.friendsHeroList, s.friendLevel, s.friendsSkillQueue, s.friendsSkillQueueEnabled, s.friendsSuperSkillId, s.friendAvatarid]),
        [SceneType.GuildLevel] = new(s => [s.lastAutoData, PvpAutoFightType.Normal]),
        [SceneType.GuildBattle] = new(s => [s.lastAutoData, PvpAutoFightType.Normal]),
        [SceneType.ExploreGrid] = new(s => [s.stageId, s.clearanceReward]),
        [SceneType.RealTimeBattle] = new(s => [s.lastAutoData]),
        [SceneType.MapEvent] = new(s => [s.stageId, s.clearanceReward]),
        [SceneType.PveFarm] = new(s => [s.stageId, s.clearanceReward, s.lHeroes, s.lHeroSkills, s.enableTeamSkillQueue, s.teamSkillId, s.hasExtraRewards]),
        [SceneType.PveTrainingGround] = new(s => [s.stageId, s.clearanceReward, s.doubleHeros, s.doubleHeroSKill, s.enableTeamSkillQueues, s.teamSkillId, s.hasExtraRewards]),
        [SceneType.PveTrain] = new(s =>
        [
            s.stageId, s.clearanceReward,
            s.doubleHeros[1], s.doubleHeroSKill[1], s.enableTeamSkillQueues[1], s.teamSkillId,
            s.doubleHeros[2], s.doubleHeroSKill[2], s.enableTeamSkillQueues[2], s.teamBSkillId,
        ]),
        [SceneType.ExploreGridPvp] = new(s => [s.lastAutoData, s.pvpType, s.clearanceReward]),
        [SceneType.ExpeditionPvp] = new(s => [s.lastAutoData, s.clearanceReward]),
        [SceneType.SoulMine] = new(s => [s.stageId, s.clearanceReward, s.lHeroes, s.lHeroSkills, s.enableTeamSkillQueue, s.teamSkillId]),

        // The tower counts by its own entries, not by stages.
        [SceneType.PveReplica] = new(s => [s.id, s.clearanceReward, s.lHeroes, s.lHeroSkills, s.enableTeamSkillQueue, s.teamSkillId, s.monsters, s.randomDuffId]),
        [SceneType.PVPManualBattle] = new(s => [s.stageId, s.clearanceReward, s.lHeroes, s.lHeroSkills, s.enableTeamSkillQueue, s.teamSkillId, s.beChallengedHeroList]),
        [SceneType.RealTimeLog] = new(s => [s.lastAutoDatas, s.pvpType, s.clearanceReward]),
    };
}
