using Shared.Net.Packets;
using Shared.Tables;

namespace Shared.Model;

// What the hero wears and how far it is enhanced.
public partial class AHeroCommon
{
    public int OnGetEquip(int slot) => GetIntParamValue($"{ParamNameDefs.WeaponPre}{slot}");

    public int OnGetEquipPoint(int slot) => GetIntParamValue($"{ParamNameDefs.EquipMultiPointPre}{slot}");

    public int OnGetEquipPlusLevel(int slot) =>
        Equipment(slot) is { } item ? rules.Items.OnGetMultiPlusLevel(item._Quality, OnGetEquipPoint(slot), out _) : 0;

    /// <summary>What it costs to bring the item of a slot to its highest level at once.</summary>
    public int GetToMaxMultiPlusCost(int slot) => GetToMaxMultiPlusCost(rules.Items, OnGetEquip(slot), OnGetEquipPoint(slot));

    public static int GetToMaxMultiPlusCost(AItemDataManager items, int equip, int points) =>
        5 * Math.Max(items.OnGetMultiPlusMaxPoint(equip) - points, 0);

    public bool IsMultiPlusMaxLevel(int slot) => OnGetEquipPoint(slot) >= rules.Items.OnGetMultiPlusMaxPoint(OnGetEquip(slot));

    /// <summary>Tries out what feeding items to the equipment of a slot would bring.</summary>
    /// <returns>Whether that is the highest level.</returns>
    public bool OnTestMultiPlus(int slot, IEnumerable<ItemInfo> items, out int plusLevel, out int plusPoint, out int cost)
    {
        plusLevel = plusPoint = cost = 0;
        if (Equipment(slot) is not { } item)
            return false;

        var added = items.Sum(fed => rules.Items.OnGetEquipEnhancePoint(fed.contentID) * fed.num);
        plusLevel = rules.Items.OnGetMultiPlusLevel(item._Quality, OnGetEquipPoint(slot) + added, out plusPoint);
        cost = added * item.EnhanceConsume;
        return plusLevel == rules.Items.OnGetMultiPlusMaxLevel(item.ID);
    }

    ZOR_Data_ItemEquipment? Equipment(int slot) => rules.Items.OnGetItemData(OnGetEquip(slot)) as ZOR_Data_ItemEquipment;
}
