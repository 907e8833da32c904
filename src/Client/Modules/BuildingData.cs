using Client.Api;
using Client.Ui.Pve;
using Engine.Scene;
using Shared.Model;
using Shared.Tables;

namespace Client.Modules;

/// <summary>The buildings of the city, and which of them the player's level has opened.</summary>
public sealed class BuildingData
{
    readonly Dictionary<int, UI_BuildingItem> buildings = [];

    /// <summary>Replaces that of an earlier city.</summary>
    public void AddBuildingItem(UI_BuildingItem building)
    {
        if (building.BuildingId != -1)
            buildings[building.BuildingId] = building;
    }

    /// <summary>Null while the player is not in the city.</summary>
    public UI_BuildingItem? GetBuildingScript(int building) => buildings.TryGetValue(building, out var item) && item.Exists() ? item : null;

    /// <summary>The player's level changed.</summary>
    public void UpdateBuildingInfo()
    {
        foreach (var building in buildings.Values)
            if (building.Exists())
                building.UpdateBuildingData();
    }

    public bool BuildActive(int building) => AClientApis.myAvatar?.IsBuilt((BuildingType)building) == true;
}
