namespace Shared.Tables;

public partial class ZOR_Data_EquipEnhance
{
    /// <summary>The level that so many points give; each entry says how many it takes in all.</summary>
    public int LevelOf(int points) => lMaxExps.Count(total => total <= points);
}
