namespace Shared.Tables;

/// <summary>Finds the class levels of heroes, whose ids are hero id × 100 + class level.</summary>
public sealed class AHeroUpgradeDataManager(GameTables tables)
{
    public ZOR_Data_HeroUpgrade? OnGetOneData(int heroID, int quality) => tables.HeroUpgrade.GetElement(heroID * 100 + quality);

    /// <param name="slot">0 to 5</param>
    public int OnGetEquipID(ZOR_Data_HeroUpgrade upgrade, int slot) => upgrade.Equip[slot];

    /// <summary>The gold for the step to the next class, a share of what the equipment would sell for.</summary>
    public long GetClassUpCost(ZOR_Data_HeroUpgrade upgrade)
    {
        long worth = 0;
        for (var slot = 0; slot < Util.Int6.Length; slot++)
            worth += tables.ItemEquipment.GetElement(upgrade.Equip[slot])?._SellPrice ?? 0;
        return (worth * upgrade.Multiple + 99) / 100;
    }
}
