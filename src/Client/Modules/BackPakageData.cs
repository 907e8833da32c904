using System.Globalization;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules;

/// <summary>The items that the player holds or has held.</summary>
public sealed class BackPakageData
{
    /// <summary>The red dot of tapes that were not looked at yet, and the name under which the device knows how new the last one was that was.</summary>
    const string NewTape = "10000", SeenTape = "SeenTape";

    ILookup<int, int>? recipes;

    public Dictionary<int, ItemBase> normalItemList { get; } = [];

    /// <summary>Applies an update from the server; what it does not name stays as it is.</summary>
    public void InitNormlItemList(IEnumerable<BagItemInfo> bags)
    {
        foreach (var update in bags)
        {
            var id = int.Parse(update.itemID!, CultureInfo.InvariantCulture);
            if (!normalItemList.TryGetValue(id, out var item))
                normalItemList.Add(id, item = new ItemBase(update));
            (item.size, item.receivingTime) = (update.itemCount, update.receivingTime);
            if (item is { materialType: MaterialType.Tape, size: > 0 } && item.receivingTime > PlayerPrefsManager.GetAvatarInt(SeenTape, 0))
                RedTipsManager.Instance.AddTipsTypeState(NewTape, true);
        }
    }

    /// <summary>The player looks at their tapes.</summary>
    public void SeeTapes()
    {
        RedTipsManager.Instance.AddTipsTypeState(NewTape, false);
        PlayerPrefsManager.SetAvatarInt(SeenTape, (int)GetMaterialItemList(MaterialType.Tape).Select(static tape => tape.receivingTime).DefaultIfEmpty().Max());
    }

    public int GetItemCount(int id) => normalItemList.GetValueOrDefault(id)?.size ?? 0;

    public bool GetHasItem(int id) => GetItemCount(id) > 0;

    public List<ItemBase> GetMaterialItemList(MaterialType type) => [.. normalItemList.Values.Where(i => i.materialType == type && i.size > 0)];

    /// <summary>The first recipe that makes an item; -1 when none does.</summary>
    public int GetItemCompositeFunction(int item)
    {
        recipes ??= GameTables.Current.Composite.ToLookup(r => r.targetID, r => r.ID);
        return recipes[item].FirstOrDefault(-1);
    }
}
