using Engine.Ui.Layouts;
using Shared.Net.Packets;

namespace Client.Ui.Pve;

/// <summary>One round of a sweep.</summary>
public sealed partial class SweepPrefab : LayoutScript
{
    const float BetweenItems = 0.08f, PopSeconds = 0.2f;

    public void SetItem(string title, IReadOnlyList<ItemInfo> items, bool atOnce)
    {
        titleText.Text = title;
        var found = items.Where(static item => item.num > 0).ToList();
        noGoods.Node.Active = found.Count == 0;
        var count = 0;
        good.Fill(found, (cell, item) =>
        {
            cell.SetData(item.contentID, item.num);
            if (atOnce)
                return;
            var icon = cell.item.Node;
            icon.Active = false;
            After(BetweenItems * count++, () =>
            {
                icon.Active = true;
                icon.Spring(0.3f, PopSeconds);
            });
        });
    }
}
