using Client.Modules;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Common;

public static partial class GameCommon
{
    /// <summary>Explains something in a bubble beside it.</summary>
    /// <param name="position">Middle of what is explained, in world units.</param>
    public static void PushTips(string title, string description, Vector3 position, Vector2 size, string? description2 = null, ResourceType type = ResourceType.None) =>
        UIManager.Instance.Open<UI_CommonTip>(bubble => bubble.SetData(title, description, position, size, description2, type));

    /// <summary>Explains an item beside its icon.</summary>
    public static void PushItemTips(int id, Node icon)
    {
        var item = new ItemBase(id);
        PushTips(LanguageManager.GetValue(item.itemName), LanguageManager.GetValue(item.descripe), icon.WorldPosition, icon.Rect?.Size ?? Vector2.Zero);
    }
}
