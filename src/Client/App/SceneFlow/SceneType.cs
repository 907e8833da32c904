namespace Client.App.SceneFlow;

public enum SceneType
{
    None = 0,
    CityMain = 1,
    PVEBattle = 2,
    PVPBattle = 3,

    /// <summary>The start scene, where players sign in.</summary>
    GameMain = 4,
    NewPlayerGuideBattle = 5,
    FriendsBattle = 6,
    GuildLevel = 7,
    GuildBattle = 8,
    ExploreGrid = 9,
    RealTimeBattle = 10,
    MapEvent = 11,
    PveFarm = 12,
    PveTrainingGround = 13,
    PveTrain = 14,
    ExploreGridPvp = 15,
    ExpeditionPvp = 16,
    SoulMine = 17,
    PveReplica = 18,
    PVPManualBattle = 19,
    RealTimeLog = 20,
}
