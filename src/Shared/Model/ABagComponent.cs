using Shared.Net.Packets;

namespace Shared.Model;

/// <summary>So many of one item. Counts are never below 1: an item that is used up leaves no cell.</summary>
/// <param name="receivingTime">When the item was last received.</param>
public sealed record ABagCell(string ItemID, int ItemCount, long receivingTime)
{
    public int ContentID { get; } = PackedText.Int(ItemID);
}

/// <summary>
/// What the avatar carries, in the order of arrival. A server adds and removes items, a client takes over what the server
/// sends; other threads may read meanwhile.
/// </summary>
public sealed class ABagComponent(AAvatarCommon avatar) : ABaseComponent(avatar)
{
    readonly Lock gate = new();
    readonly OrderedDictionary<string, ABagCell> m_vDictCells = [];
    readonly HashSet<string> unsent = [];
    readonly HashSet<string> unsaved = [];

    public List<ABagCell> AllCells()
    {
        lock (gate)
            return [.. m_vDictCells.Values];
    }

    public ABagCell? LookupCellByItemID(string id)
    {
        lock (gate)
            return m_vDictCells.GetValueOrDefault(id);
    }

    public int GetItemCountsByItemID(string id) => LookupCellByItemID(id)?.ItemCount ?? 0;

    public int GetItemCountsByContentID(int id) => GetItemCountsByItemID(PackedText.Format(id));

    public bool CheckIfHaveItem(string id, int count) => LookupCellByItemID(id) is { } cell && cell.ItemCount >= count;

    /// <summary>Puts items into the bag; refuses a negative number. What no longer fits into a count is lost.</summary>
    public bool AddItemByNum(int id, int count)
    {
        if (count < 0)
            return false;

        lock (gate)
            Change(id, (int)Math.Min((long)Count(id) + count, int.MaxValue), owner.Rules.Now);
        return true;
    }

    /// <summary>Takes items out of the bag, all or none.</summary>
    public bool RemoveItemByNum(int id, int count)
    {
        lock (gate)
        {
            if (count < 0 || Count(id) < count)
                return false;
            Change(id, Count(id) - count, null);
            return true;
        }
    }

    /// <summary>Takes over what a server sends or a database holds. Counts are absolute; below 1 the item is gone.</summary>
    public void OnReceiveBagUpdateNotify(GCBagUpdateNotify notify)
    {
        lock (gate)
            foreach (var item in notify.bags)
                Store(item.itemID, item.itemCount, item.receivingTime);
    }

    /// <summary>What has changed for the client since the last call.</summary>
    public GCBagUpdateNotify TakeClientUpdates() => new() { bags = Take(unsent) };

    /// <summary>What has changed for the database since the last call.</summary>
    public List<BagItemInfo> TakeUnsaved() => Take(unsaved);

    int Count(int id) => m_vDictCells.GetValueOrDefault(PackedText.Format(id))?.ItemCount ?? 0;

    void Change(int id, int count, long? receivingTime)
    {
        var itemID = PackedText.Format(id);
        var old = m_vDictCells.GetValueOrDefault(itemID);
        if (count == (old?.ItemCount ?? 0))
            return;

        Store(itemID, count, receivingTime ?? old?.receivingTime ?? 0);
        unsent.Add(itemID);
        unsaved.Add(itemID);
    }

    void Store(string itemID, int count, long receivingTime)
    {
        if (count < 1)
            m_vDictCells.Remove(itemID);
        else
            m_vDictCells[itemID] = new(itemID, count, receivingTime);
    }

    List<BagItemInfo> Take(HashSet<string> changed)
    {
        lock (gate)
        {
            var items = changed.Select(id => m_vDictCells.GetValueOrDefault(id) is { } cell
                ? new BagItemInfo { itemID = id, itemCount = cell.ItemCount, receivingTime = cell.receivingTime }
                : new BagItemInfo { itemID = id }).ToList();
            changed.Clear();
            return items;
        }
    }
}
