/*
 * Holds one object per area of player data, reached through the singleton's Instance. Event
 * processors write into these objects and screens read them, so both must go through the same
 * properties.
 */
using Shared.Util;

namespace Client.Modules;

/// <summary>What the client knows of the player, filled by server events and read by screens. Empty again after a logout.</summary>
public sealed class DataManager : Singleton<DataManager>
{
    public PlayerData platerData { get; private set; } = new();

    public HeroTeamData heroTeamData { get; private set; } = new();

    public ForMationData formationData { get; private set; } = new();

    /// <summary>
    /// Has no setter and is not among the objects that CleraAllData replaces.
    /// </summary>
    public PlayerResourceData resourceData { get; } = new();

    public BackPakageData bagData { get; private set; } = new();

    public PveStageData pveStageData { get; private set; } = new();

    public BuildingData buildData { get; private set; } = new();

    public FriendsData friendsData { get; private set; } = new();

    public ExpeditionData expeditionData { get; private set; } = new();

    public DuelData duelData { get; private set; } = new();

    /// <summary>
    /// Puts new objects in place instead of emptying the old ones. A reference kept from before
    /// still shows the former player's data, so fetch it through Instance again.
    /// </summary>
    public void CleraAllData() =>
        (platerData, heroTeamData, formationData, bagData, pveStageData, buildData, friendsData, expeditionData, duelData) = (new(), new(), new(), new(), new(), new(), new(), new(), new());
}
