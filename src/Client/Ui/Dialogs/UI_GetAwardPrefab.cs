using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.Ui.Dialogs;

/// <summary>One reward with its count and name.</summary>
public sealed partial class UI_GetAwardPrefab : LayoutScript
{
    const int FirstUnknownId = 399999;
    const int CellsPerRow = 7;
    const float CellWidth = 130;
    const float CellHeight = 146;

    /// <summary>Where rewards stand around a middle: in rows of at most seven, each of them centred.</summary>
    public static Vector3 PlaceOf(int index, int count)
    {
        var (row, column) = (index / CellsPerRow, index % CellsPerRow);
        var rows = (count - 1) / CellsPerRow + 1;
        var inRow = Math.Min(count - row * CellsPerRow, CellsPerRow);
        return new((column - (inRow - 1) / 2f) * CellWidth, ((rows - 1) / 2f - row) * CellHeight, 0);
    }

    /// <param name="count">Not written when it is 1.</param>
    public void SetItemInfo(int id, long count)
    {
        item.Node.Active = id < FirstUnknownId;
        if (!item.Node.Active)
        {
            AOutput.LogError($"No item {id}");
            itemName.Text = $"道具ID：{id}";
            return;
        }

        item.SetData(id);
        item.itemNumBk.Active = count > 1;
        item.itemNumText.Text = GameCommon.Count(count);
        itemName.Text = item.itemNameText.Text;
    }
}
