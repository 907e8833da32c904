using Client.Modules;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.Ui.Core;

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
        itemNum.Text = count > 1 ? GameCommon.Count(count) : "";
        if (id >= FirstUnknownId)
        {
            AOutput.LogError($"道具ID段查找失败，道具ID为：{id}");
            itemName.Text = $"道具ID：{id}";
            itemIcon.Node.Active = false;
            return;
        }

        var item = new ItemBase(id);
        itemName.Text = LanguageManager.GetValue(item.itemName);
        GameCommon.SetSprite(itemIconBK, GameCommon.GetItemClassLevelSprite(item.quality));
        GameCommon.SetSprite(itemIcon, item.atlasPath, item.iconName);
    }
}
