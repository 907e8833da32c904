using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;

namespace Client.Ui.Widgets;

/// <summary>On the content of a <see cref="Scroll"/>: what stands aside is smaller, as on a carousel.</summary>
public sealed class ScrollRectEffect : Behaviour
{
    const string Card = "HeroHeadItem";

    int adjustedAt = -1;

    public float left_scale { get; set; } = 0.7f;
    public float right_scale { get; set; } = 0.7f;
    public float middle_scale { get; set; } = 1;

    /// <summary>To be called when children came or changed places; it follows the list by itself.</summary>
    public void Restore() => adjustedAt = -1;

    protected override void Activated() => Restore();

    protected override void LateUpdate(Time time)
    {
        if (adjustedAt == Node.MoveCount || Node.GetAbove<Scroll>() is not { Node: { Rect: { } view } above } scroll)
            return;
        adjustedAt = Node.MoveCount;
        var toView = Matrix.Invert(above.World);
        var middle = (view.Min + view.Max) / 2;
        for (var i = 0; i < Node.Children.Count; i++)
        {
            // A list may place its children and leave only the cards in them to change their size.
            var item = Node.Children[i].Find(Card) ?? Node.Children[i];
            var place = Vector3.Transform(item.WorldPosition, toView);
            var aside = new Vector2(scroll.Horizontal ? place.X - middle.X : 0, scroll.Vertical ? place.Y - middle.Y : 0);
            item.Scale = new(MathHelper.Lerp(middle_scale, aside.X < 0 ? left_scale : right_scale, Math.Min(aside.Length() / (view.Size.Y / 2), 1)));
        }
    }
}
