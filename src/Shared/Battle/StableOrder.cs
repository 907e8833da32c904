namespace Shared.Battle;

static class StableOrder
{
    /// <summary>Keeps equal items in their order, so that a battle runs alike everywhere. For the few units of a battle.</summary>
    public static void StableSort<T, TOrder>(this List<T> items, TOrder order) where TOrder : IComparer<T>
    {
        for (var i = 1; i < items.Count; i++)
        {
            var item = items[i];
            var place = i;
            for (; place > 0 && order.Compare(item, items[place - 1]) < 0; place--)
                items[place] = items[place - 1];
            items[place] = item;
        }
    }
}
