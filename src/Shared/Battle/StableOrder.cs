namespace Shared.Battle;

static class StableOrder
{
    /// <summary>Keeps equal items in their order, so that a battle runs alike everywhere. For the few units of a battle.</summary>
    public static void StableSort<T>(this List<T> items, Comparison<T> compare)
    {
        for (var i = 1; i < items.Count; i++)
        {
            var item = items[i];
            var place = i;
            for (; place > 0 && compare(item, items[place - 1]) < 0; place--)
                items[place] = items[place - 1];
            items[place] = item;
        }
    }
}
