using Shared.Tables;
using Shared.Util;

namespace Shared.Battle.Field;

/// <summary>Turns the cells of the battle on screen into world positions and back. Belongs to the main thread.</summary>
public static class BEXScript_TableHelper
{
    /// <summary>How far each wave of a battle lies behind the one before.</summary>
    const float WaveDistance = 39.5f;

    static Int2 _worldGridSize;
    static Float2 rootCenterPosition = new(0, 120);

    public static Float2 worldGrid3DSize { get; private set; }

    public static Float2 table3DSize =>
        new(worldGrid3DSize.field1 * _worldGridSize.field1, worldGrid3DSize.field2 * _worldGridSize.field2);

    /// <summary>The outer corner of cell 0:0.</summary>
    public static Float2 rootPosition => rootCenterPosition - table3DSize * 0.5f;

    /// <param name="pvp">The local player is side B of a real-time battle and sees the field from there.</param>
    public static void Initialize(GameTables tables, bool pvp)
    {
        var settings = BattleTables.Of(tables);
        _worldGridSize = settings.Pair(11);
        worldGrid3DSize = settings.FloatPair(13);
        rootCenterPosition = settings.FloatPair(pvp ? 16 : 14);
    }

    /// <summary>Side lanes stand a little further along, and front rows and side A a little closer to the viewer.</summary>
    public static Float3 GetWorldGridPosition(Int2 worldgridid, int loc, BATTLE_SIDE side, int sceneIndex)
    {
        var root = rootPosition;
        return new(
            root.field1 + worldGrid3DSize.field1 * (worldgridid.field1 + 0.5f) + WaveDistance * sceneIndex + (loc % 3 == 1 ? 0 : 2),
            0,
            root.field2 + worldGrid3DSize.field2 * (worldgridid.field2 + 0.5f) + (loc < 3 ? 0.1f : 0) - (side == BATTLE_SIDE.A ? 0.1f : 0));
    }

    /// <summary>The smallest possible cell for a place outside the field's near corner.</summary>
    public static Int2 GetWorldGridFromPosition(Float3 position)
    {
        var (x, z) = (position.field1 - rootPosition.field1, position.field3 - rootPosition.field2);
        return x >= 0 && z >= 0 ? new((int)(x / worldGrid3DSize.field1), (int)(z / worldGrid3DSize.field2)) : Int2.MinValue;
    }
}
