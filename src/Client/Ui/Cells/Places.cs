using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Ui.Cells;

/// <summary>A hero card in a list, at another size than its own.</summary>
public sealed partial class HeroPlace : LayoutScript;

/// <summary>An item cell in a list, at another size than its own.</summary>
public sealed partial class ItemPlace : LayoutScript
{
    public void SetData(int id, int count) => item.SetData(new Modules.ItemBase(id) { size = count });
}

public static class RewardStrip
{
    /// <summary>Shows rewards side by side.</summary>
    public static void Fill(this Template<ItemPlace> cells, IReadOnlyList<Int2> rewards) =>
        cells.Fill(rewards, static (cell, reward) => cell.SetData(reward.field1, reward.field2));

    public static void Fill(this Template<ItemPlace> cells, IReadOnlyList<ItemInfo> rewards) =>
        cells.Fill(rewards, static (cell, reward) => cell.SetData(reward.contentID, reward.num));
}
