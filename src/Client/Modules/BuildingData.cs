using Client.Api;
using Shared.Tables;

namespace Client.Modules;

/// <summary>Which buildings of the city the player's level has opened.</summary>
public sealed class BuildingData
{
    public bool BuildActive(int building) =>
        GameTables.Current.Building.GetElement(building) is { MinPlayerLevel: not -1 and var needed } && (AClientApis.myAvatar?.Level ?? 1) >= needed;
}
