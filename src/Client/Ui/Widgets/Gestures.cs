using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Widgets;

/// <summary>Small movements with which things answer. Each ends where it began, also when the next one comes early.</summary>
static class Gestures
{
    /// <summary>Jumps up and lands.</summary>
    public static Tween Hop(this Node node, float height, float seconds)
    {
        var home = Rest(node).Position;
        return node.Animate(seconds, t => node.Position = home + new Vector3(0, height * MathF.Sin(t * MathF.PI), 0)).Eased(Ease.Linear);
    }

    /// <summary>Comes from another size to its own.</summary>
    public static Tween Spring(this Node node, float from, float seconds)
    {
        var size = Rest(node).Scale;
        node.Scale = size * from;
        return node.Animate(seconds, t => node.Scale = size * MathHelper.Lerp(from, 1, t)).Eased(Ease.OutBack);
    }

    static Node Rest(Node node)
    {
        node.Stage?.Tweens.Complete(node);
        return node;
    }
}
