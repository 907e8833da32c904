using Engine.Scene;
using Engine.Ui;

namespace Client.Ui.Widgets;

/// <summary>Keeps one list exactly as wide and as far to the side as another, like a heading above a table.</summary>
public sealed class ScrollRectFollow : Behaviour
{
    /// <summary>What follows; the list on its own node by default.</summary>
    public Scroll? myScrollRect { get; set; }

    public Scroll? targetScrollRect { get; set; }

    protected override void LateUpdate(Time time)
    {
        if ((myScrollRect ??= Node.Get<Scroll>())?.Content is not { Rect: { } own } content || targetScrollRect?.Content is not { Rect: { } leader } leading)
            return;
        if (own.SizeDelta.X != leader.SizeDelta.X)
            own.SizeDelta = new(leader.SizeDelta.X, own.SizeDelta.Y);
        if (content.Position.X != leading.Position.X)
            content.Position = content.Position with { X = leading.Position.X };
    }
}
