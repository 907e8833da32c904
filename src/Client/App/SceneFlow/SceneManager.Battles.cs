using Client.Api;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.App.SceneFlow;

/// <summary>
/// How battles begin: the inputs are recorded, and the switch hands them to the battle's controller. Where the server has
/// to agree first, a request goes out, and whoever gets the answer starts the battle.
/// </summary>
public sealed partial class SceneManager
{
    const int GuideStage = 9999998;
    const int TrainStage = 9999997;

    /// <summary>Entry of the tower.</summary>
    public int id { get; set; } = -1;

    /// <summary>Stage, event, farm, cell or mine, by the mode.</summary>
    public int stageId { get; set; } = -1;

    public GCPVPBattleResult? lastAutoData { get; set; }

    /// <summary>One result for each fight.</summary>
    public List<GCPVPBattleResult?> lastAutoDatas { get; set; } = [];
    public PvpAutoFightType pvpType { get; set; }

    /// <summary>Shown when the battle is won.</summary>
    public List<ItemInfo> clearanceReward { get; set; } = [];
    public bool hasExtraRewards { get; set; }

    public List<int> lHeroes { get; set; } = [];
    public List<HeroSkillQueue> lHeroSkills { get; set; } = [];
    public bool enableTeamSkillQueue { get; set; }
    public int teamSkillId { get; set; } = -1;

    /// <summary>By the team's number, from 1.</summary>
    public OrderedDictionary<int, List<int>> doubleHeros { get; set; } = [];
    public OrderedDictionary<int, List<HeroSkillQueue>> doubleHeroSKill { get; set; } = [];
    public List<bool> enableTeamSkillQueues { get; set; } = [];
    public int teamBSkillId { get; set; } = -1;

    public List<int> monsters { get; set; } = [];
    public int randomDuffId { get; set; } = -1;

    public List<HeroInfo> friendsHeroList { get; set; } = [];
    public List<HeroSkillQueue> friendsSkillQueue { get; set; } = [];
    public bool friendsSkillQueueEnabled { get; set; }
    public int friendsSuperSkillId { get; set; }
    public int friendLevel { get; set; } = 1;
    public string friendAvatarid { get; set; } = "";

    public List<HeroInfo> beChallengedHeroList { get; set; } = [];

    public string targetName { get; set; } = "";
    public int targetlevel { get; set; } = 1;
    public string targetheadImage { get; set; } = "";
    public string targetheadImageBorder { get; set; } = "";

    public RealtimeAvatarInfo? matchavatarInfo { get; set; }
    public List<AvatarInfo> realTimeLogAvatarInfo { get; set; } = [];
    public int battleSceneIndex { get; set; }
    public int sideAWinCount { get; set; }
    public int sideBWinCount { get; set; }

    public void RecordPveStageId(int stageid) => stageId = stageid;

    public void RecordReplicaStageId(int id, int stageid) => (this.id, stageId) = (id, stageid);

    public void StartBattle(int bonusCount) => AClientApis.OnEnterLevel(stageId, bonusCount);

    public void StartMapEventBattleRequest() => AClientApis.OnEnterWorldEvent(stageId);

    public void StartSoulMineRequest(List<int> heroes, List<HeroSkillQueue> skills, bool enableSkillQueue, int teamSkillid)
    {
        RecordTeam(heroes, skills, enableSkillQueue, teamSkillid);
        AClientApis.OnEnterSoulMineLevel(stageId, heroes);
    }

    public void StartReplicaStageRequest(List<int> heroes, List<HeroSkillQueue> skills, bool enableSkillQueue, int teamSkillid)
    {
        RecordTeam(heroes, skills, enableSkillQueue, teamSkillid);
        AClientApis.OnEnterTower(stageId);
    }

    public void StartPveFarmRequest(List<int> heroes, List<HeroSkillQueue> skills, bool enableSkillQueue, int teamSkillid)
    {
        RecordTeam(heroes, skills, enableSkillQueue, teamSkillid);
        AClientApis.OnEnterFarm(stageId, heroes);
    }

    /// <summary>For several teams, by their number.</summary>
    public void StartPveFarmRequest(OrderedDictionary<int, List<int>> heroes, OrderedDictionary<int, List<HeroSkillQueue>> skills, List<bool> enableSkillQueues, int teamSkillid)
    {
        (doubleHeros, doubleHeroSKill, enableTeamSkillQueues, teamSkillId) = (heroes, skills, enableSkillQueues, teamSkillid);
        AClientApis.OnEnterFarm(stageId, [.. heroes.Values.SelectMany(static team => team)]);
    }

    public void StartPveBattle(List<ItemInfo>? items) => Start(SceneType.PVEBattle, items);

    public void StartMapEventBattle(List<ItemInfo>? items) => Start(SceneType.MapEvent, items);

    public void StartPveFarmBattle(List<ItemInfo>? items, bool ishasExtra)
    {
        hasExtraRewards = ishasExtra;
        Start(SceneType.PveFarm, items);
    }

    public void StartPveFarmTrainingGroundBattle(List<ItemInfo>? items, bool ishasExtra)
    {
        hasExtraRewards = ishasExtra;
        Start(SceneType.PveTrainingGround, items);
    }

    public void StartSoulMineBattle() => Change(SceneType.SoulMine);

    public void StartPveReplicaBattle(List<int> monsters, List<ItemInfo>? items, int randomDuffid)
    {
        (this.monsters, randomDuffId) = (monsters, randomDuffid);
        Start(SceneType.PveReplica, items);
    }

    public void StartGuideBattle()
    {
        stageId = GuideStage;
        Change(SceneType.NewPlayerGuideBattle);
    }

    public void StartPveTrainRequest(OrderedDictionary<int, List<int>> heroes, OrderedDictionary<int, List<HeroSkillQueue>> skills, List<bool> enableSkillQueues, int teamSkillid, int teamSKillidB)
    {
        (doubleHeros, doubleHeroSKill, enableTeamSkillQueues) = (heroes, skills, enableSkillQueues);
        (teamSkillId, teamBSkillId, stageId) = (teamSkillid, teamSKillidB, TrainStage);
        Change(SceneType.PveTrain);
    }

    public void StartFriendsBattle(List<HeroInfo> heroinfo, List<HeroSkillQueue> queue, bool enabled, int superSkillID)
    {
        (friendsHeroList, friendsSkillQueue, friendsSkillQueueEnabled, friendsSuperSkillId) = (heroinfo, queue, enabled, superSkillID);
        Change(SceneType.FriendsBattle);
    }

    public void StartExploreGridBattle(int stageid)
    {
        stageId = stageid;
        Start(SceneType.ExploreGrid, GameTables.Current.ExploreData.GetElement(stageid) is { } cell
            ? [.. cell.dropItem.Select(drop => new ItemInfo { contentID = drop.field1, num = drop.field2 })]
            : []);
    }

    /// <param name="result">A <see cref="GCPVPBattleResult"/>; anything else counts as no result.</param>
    public void StartPVPBattle(object? result, PvpAutoFightType pvpType, List<ItemInfo>? items)
    {
        // New lists throughout: a running battle may still hold the old ones.
        (lastAutoDatas, this.pvpType) = ([result as GCPVPBattleResult], pvpType);
        Start(SceneType.PVPBattle, items);
    }

    public void StartPVPBattle(List<GCPVPBattleResult> results, PvpAutoFightType pvpType, List<ItemInfo>? items, string targetName, int targetlevel, string targetheadImage, string targetheadImageBorder)
    {
        (lastAutoDatas, this.pvpType) = ([.. results], pvpType);
        (this.targetName, this.targetlevel, this.targetheadImage, this.targetheadImageBorder) = (targetName, targetlevel, targetheadImage, targetheadImageBorder);
        Start(SceneType.PVPBattle, items);
    }

    public void StartRealTimeBattleLog(object? result, List<ItemInfo>? items)
    {
        lastAutoDatas = [result as GCPVPBattleResult];
        Start(SceneType.RealTimeLog, items);
    }

    public void StartPvpManualBattle(List<int> heroes, List<HeroSkillQueue> skills, bool enableSkillQueue, int teamSkillid, List<ItemInfo>? items)
    {
        RecordTeam(heroes, skills, enableSkillQueue, teamSkillid);
        Start(SceneType.PVPManualBattle, items);
    }

    public void StartExploreGridPvp(object? result, PvpAutoFightType pvpType, List<ItemInfo>? items)
    {
        (lastAutoData, this.pvpType) = (result as GCPVPBattleResult, pvpType);
        Start(SceneType.ExploreGridPvp, items);
    }

    public void StartExpeditionPvp(object? result, List<ItemInfo>? items)
    {
        lastAutoData = result as GCPVPBattleResult;
        Start(SceneType.ExpeditionPvp, items);
    }

    public void StartGuildLevelBattle(object? result) => Replay(SceneType.GuildLevel, result);

    public void StartGuildBattle(GCPVPBattleResult result) => Replay(SceneType.GuildBattle, result);

    public void StartRealTimeBattle(GCPVPBattleResult result) => Replay(SceneType.RealTimeBattle, result);

    void RecordTeam(List<int> heroes, List<HeroSkillQueue> skills, bool enableSkillQueue, int teamSkillid) =>
        (lHeroes, lHeroSkills, enableTeamSkillQueue, teamSkillId) = (heroes, skills, enableSkillQueue, teamSkillid);

    void Replay(SceneType type, object? result)
    {
        lastAutoData = result as GCPVPBattleResult;
        Change(type);
    }

    void Start(SceneType type, List<ItemInfo>? items)
    {
        clearanceReward = items ?? [];
        Change(type);
    }
}
