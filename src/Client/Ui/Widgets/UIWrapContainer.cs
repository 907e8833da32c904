using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.Ui.Widgets;

/// <summary>
/// On a <see cref="Scroll"/> whose rows all stay built, each with a <see cref="UIWrapItem"/>: only those near the view are drawn.
/// Lists that need not keep their rows use a <see cref="LongList"/>.
/// </summary>
public sealed class UIWrapContainer : Behaviour
{
    readonly List<UIWrapItem> wrapItemList = [];

    /// <summary>Top and bottom of the view, from the middle of the screen.</summary>
    public Float2 rangeSize => new(Vector2.Transform(Node.Rect!.Max, Node.World).Y, Vector2.Transform(Node.Rect.Min, Node.World).Y);

    public void AddItem(UIWrapItem item) => wrapItemList.Add(item);

    public void RemoveItem(UIWrapItem item) => wrapItemList.Remove(item);

    /// <summary>Shows and hides the rows now instead of in the next frame.</summary>
    public void OnRollScroll()
    {
        var range = rangeSize;
        for (var i = 0; i < wrapItemList.Count; i++)
            wrapItemList[i].OnRollScroll(range);
    }

    // Rows also change their places when others are added or filtered away.
    protected override void LateUpdate(Time time) => OnRollScroll();
}

/// <summary>A row whose content is hidden while it is far from the view of its <see cref="UIWrapContainer"/>.</summary>
public sealed class UIWrapItem : Behaviour
{
    UIWrapContainer? warpContainer;

    /// <summary>The row's first child by default.</summary>
    public Node? activeObject { get; set; }

    /// <summary>Counts as part of the row's height.</summary>
    public float addHight { get; set; }

    /// <summary>Shows or hides the content by where the row is now.</summary>
    public void OnRollScroll()
    {
        if (warpContainer is not null)
            OnRollScroll(warpContainer.rangeSize);
    }

    internal void OnRollScroll(Float2 range)
    {
        if ((activeObject ??= Node.Children is [var first, ..] ? first : null) is not { } content || !content.Exists())
            return;

        // It stays for one and a half of its heights, to be there before it can be seen.
        var (place, height) = (Node.WorldPosition.Y, Node.Rect!.Size.Y + addHight);
        content.Active = place - height < range.field1 + height / 2 && place + height > range.field2 - height / 2;
    }

    protected override void Activated()
    {
        warpContainer = Node.GetAbove<UIWrapContainer>();
        warpContainer?.AddItem(this);
    }

    protected override void Deactivated() => warpContainer?.RemoveItem(this);
}
