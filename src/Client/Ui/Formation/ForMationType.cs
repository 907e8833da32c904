/*
 * Fixes a number for each purpose of a team, written out so that a member added in between does
 * not shift the others.
 */
namespace Client.Ui.Formation;

/// <summary>What a team is set up for.</summary>
public enum ForMationType
{
    Pve = 0,
    Pvp = 1,
    Guild = 2,
    GuildBattle = 3,
    ExploreGridBattle = 4,
    RealTimeBattle = 5,
    ExplorerPVP = 6,
    ReplicaStage = 16,
    ExploreGrid = 100,
    MapEvent = 101,
    PveFarm = 102,
    PveTrainingGround = 103,
    PveTrain = 104,
    Expedition = 105,
    RealTimeBattleChooseHero = 106,
    SoulMine = 107,
    Pvp3V3 = 109,
    PvpManual = 110,
}
