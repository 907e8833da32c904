using Shared.Util;

namespace Shared.Battle.Field;

/// <summary>The sizes of the battlefield and of a formation, in cells.</summary>
/// <param name="worldGridSize">Columns and rows of the field.</param>
/// <param name="teamGridSize">Cells for each formation row and for each lane.</param>
/// <param name="StartOffset">Cells from the centre line to the front rows.</param>
public sealed record BEXScript_TableConfig(Int2 worldGridSize, Int2 teamGridSize, int StartOffset)
{
    public static BEXScript_TableConfig Read(BattleTables tables) => new(tables.Pair(11), tables.Pair(12), tables.Int(17));

    /// <summary>Slots 0 to 8 count three lanes a row, front row first; side A stands left of the centre line.</summary>
    public Int2 FormationCell(int slot, BATTLE_SIDE side) => new(
        worldGridSize.field1 / 2 + (StartOffset + teamGridSize.field1 * (slot / 3)) * (side == BATTLE_SIDE.A ? -1 : 1),
        (2 - slot % 3) * teamGridSize.field2 + teamGridSize.field2 / 2);
}
