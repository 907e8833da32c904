namespace Shared.Tables;

/// <summary>Finds the class levels of heroes, whose ids are hero id × 100 + class level.</summary>
public sealed class AHeroUpgradeDataManager(GameTables tables)
{
    public ZOR_Data_HeroUpgrade? OnGetOneData(int heroID, int quality) => tables.HeroUpgrade.GetElement(heroID * 100 + quality);

    /// <param name="slot">0 to 5</param>
    public int OnGetEquipID(ZOR_Data_HeroUpgrade upgrade, int slot) => upgrade.Equip[slot];
}
