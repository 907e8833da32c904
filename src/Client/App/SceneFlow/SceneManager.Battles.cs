using Client.Api;
using Client.Battle.Flow;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.App.SceneFlow;

/// <summary>
/// How battles begin: the inputs are recorded, and the functions in <see cref="BattleScenes"/> make a plan of them. Where the server has
/// to agree first, a request goes out, and whoever gets the answer starts the battle.
/// </summary>
public sealed partial class SceneManager
{
    const int GuideStage = 9999998;
    const int TrainStage = 9999997;

    /// <summary>Floor of the tower, or a voyage.</summary>
    public int id { get; private set; } = -1;

    /// <summary>Stage, event, farm, cell or mine, by the mode.</summary>
    public int stageId { get; set; } = -1;

    /// <summary>One result for each fight that was decided elsewhere.</summary>
    public IReadOnlyList<GCPVPBattleResult> lastAutoDatas { get; private set; } = [];
    public PvpAutoFightType pvpType { get; private set; }

    /// <summary>Where the player's guild stands in a duel that others have fought.</summary>
    public BATTLE_SIDE GuildSide { get; private set; }

    /// <summary>Shown when the battle is won.</summary>
    public IReadOnlyList<ItemInfo> clearanceReward { get; private set; } = [];
    public bool hasExtraRewards { get; private set; }

    /// <summary>Whom the player has chosen for this battle alone; in training the second team is the opponent.</summary>
    public IReadOnlyList<ChosenTeam> Teams { get; private set; } = [];

    public IReadOnlyList<int> monsters { get; private set; } = [];
    public int randomDuffId { get; private set; } = -1;

    /// <summary>The heroes of another player whom this machine lets fight.</summary>
    public Reserve Opponent { get; private set; } = new([], [], false);
    public int friendsSuperSkillId { get; private set; }
    public int friendLevel { get; set; } = 1;
    public string friendAvatarid { get; set; } = "";
    public List<HeroInfo> beChallengedHeroList { get; set; } = [];

    public string targetName { get; set; } = "";
    public int targetlevel { get; set; } = 1;
    public string targetheadImage { get; set; } = "";
    public string targetheadImageBorder { get; set; } = "";

    /// <summary>The opponent of the present live match.</summary>
    public RealtimeAvatarInfo? matchavatarInfo { get; set; }
    public List<AvatarInfo> realTimeLogAvatarInfo { get; set; } = [];

    public void RecordPveStageId(int stageid) => stageId = stageid;

    public void RecordReplicaStageId(int id, int stageid) => (this.id, stageId) = (id, stageid);

    public void StartBattle(int bonusCount) => AClientApis.OnEnterLevel(stageId, bonusCount);

    public void StartMapEventBattleRequest() => AClientApis.OnEnterWorldEvent(stageId);

    public void StartSoulMineRequest(List<int> heroes, List<HeroSkillQueue> skills, bool enableSkillQueue, int teamSkillid)
    {
        Teams = [new(heroes, skills, enableSkillQueue, teamSkillid)];
        AClientApis.OnEnterSoulMineLevel(stageId, heroes);
    }

    public void StartReplicaStageRequest(List<int> heroes, List<HeroSkillQueue> skills, bool enableSkillQueue, int teamSkillid)
    {
        Teams = [new(heroes, skills, enableSkillQueue, teamSkillid)];
        if (GameTables.Current.EndlessDoungon.Contains(id))
            AClientApis.OnEnterDungeon(id, stageId);
        else
            AClientApis.OnEnterTower(stageId);
    }

    public void StartPveFarmRequest(List<int> heroes, List<HeroSkillQueue> skills, bool enableSkillQueue, int teamSkillid)
    {
        Teams = [new(heroes, skills, enableSkillQueue, teamSkillid)];
        AClientApis.OnEnterFarm(stageId, heroes);
    }

    /// <summary>For several teams, by their number.</summary>
    public void StartPveFarmRequest(OrderedDictionary<int, List<int>> heroes, OrderedDictionary<int, List<HeroSkillQueue>> skills, List<bool> enableSkillQueues, int teamSkillid)
    {
        Teams = TeamsOf(heroes, skills, enableSkillQueues, teamSkillid);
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
        var teams = TeamsOf(heroes, skills, enableSkillQueues, teamSkillid);
        (Teams, stageId) = ([teams[0], teams[1] with { TeamSkill = teamSKillidB }], TrainStage);
        Change(SceneType.PveTrain);
    }

    public void StartFriendsBattle(List<HeroInfo> heroinfo, List<HeroSkillQueue> queue, bool enabled, int superSkillID)
    {
        (Opponent, friendsSuperSkillId) = (new(heroinfo, queue, enabled), superSkillID);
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
        (lastAutoDatas, this.pvpType) = (ResultsOf(result), pvpType);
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
        lastAutoDatas = ResultsOf(result);
        Start(SceneType.RealTimeLog, items);
    }

    public void StartPvpManualBattle(List<int> heroes, List<HeroSkillQueue> skills, bool enableSkillQueue, int teamSkillid, List<ItemInfo>? items)
    {
        Teams = [new(heroes, skills, enableSkillQueue, teamSkillid)];
        Start(SceneType.PVPManualBattle, items);
    }

    public void StartExploreGridPvp(object? result, PvpAutoFightType pvpType, List<ItemInfo>? items)
    {
        (lastAutoDatas, this.pvpType) = (ResultsOf(result), pvpType);
        Start(SceneType.ExploreGridPvp, items);
    }

    public void StartExpeditionPvp(object? result, List<ItemInfo>? items)
    {
        lastAutoDatas = ResultsOf(result);
        Start(SceneType.ExpeditionPvp, items);
    }

    public void StartGuildLevelBattle(object? result) => Replay(SceneType.GuildLevel, result);

    public void StartGuildBattle(GCPVPBattleResult result, BATTLE_SIDE own)
    {
        GuildSide = own;
        Replay(SceneType.GuildBattle, result);
    }

    public void StartRealTimeBattle(GCPVPBattleResult result) => Replay(SceneType.RealTimeBattle, result);

    static List<ChosenTeam> TeamsOf(OrderedDictionary<int, List<int>> heroes, OrderedDictionary<int, List<HeroSkillQueue>> skills, List<bool> enableSkillQueues, int teamSkill) =>
        [.. heroes.Select((team, i) => new ChosenTeam(team.Value, skills.GetValueOrDefault(team.Key) ?? [], enableSkillQueues.ElementAtOrDefault(i), teamSkill))];

    static GCPVPBattleResult[] ResultsOf(object? result) => result is GCPVPBattleResult known ? [known] : [];

    void Replay(SceneType type, object? result)
    {
        lastAutoDatas = ResultsOf(result);
        Change(type);
    }

    void Start(SceneType type, List<ItemInfo>? items)
    {
        clearanceReward = items ?? [];
        Change(type);
    }
}

/// <summary>A team as the player has put it together.</summary>
/// <param name="Heroes">By their places; 0 for an empty one.</param>
public sealed record ChosenTeam(List<int> Heroes, List<HeroSkillQueue> Skills, bool UsesQueue, int TeamSkill);
