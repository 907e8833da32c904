/*
 * Builds node tweens as closures: a method reads the node's present value once, then hands Animate
 * a callback that writes an absolute value for the progress it is given. Animate registers it with
 * the stage's Tweens, which drive it from then on. Two tweens on the same property do not add up;
 * the one started later writes last in a frame and wins.
 */
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Motion;

/// <summary>The everyday tweens of nodes; all start from where the node is now.</summary>
public static class NodeTweens
{
    public static Tween MoveTo(this Node node, Vector3 end, float seconds)
    {
        // Read at the call, not when a delay ends, so a delayed tween still sets out from here
        // even if the node has moved meanwhile.
        var start = node.Position;
        return node.Animate(seconds, t => node.Position = Vector3.Lerp(start, end, t));
    }

    public static Tween MoveWorldTo(this Node node, Vector3 end, float seconds)
    {
        var start = node.WorldPosition;
        return node.Animate(seconds, t => node.WorldPosition = Vector3.Lerp(start, end, t));
    }

    public static Tween ScaleTo(this Node node, Vector3 end, float seconds)
    {
        var start = node.Scale;
        return node.Animate(seconds, t => node.Scale = Vector3.Lerp(start, end, t));
    }

    public static Tween ScaleTo(this Node node, float end, float seconds) => node.ScaleTo(new Vector3(end), seconds);

    public static Tween RotateTo(this Node node, Vector3 end, float seconds)
    {
        // The components are not wrapped: going from 350 to 10 passes through 180.
        var start = node.Rotation;
        return node.Animate(seconds, t => node.Rotation = Vector3.Lerp(start, end, t));
    }

    /// <summary>Trembles around the present place, fading out, and returns there exactly.</summary>
    public static Tween Shake(this Node node, float seconds, float strength, float vibrato = 10, bool fade = true)
    {
        var home = node.Position;
        var seed = Random.Shared.NextSingle() * 100;
        return node.Animate(seconds, t =>
        {
            var reach = t >= 1 ? 0 : strength * (fade ? 1 - t : 1);
            // t * seconds is the time elapsed, so the trembling keeps its pace whatever the
            // duration; this needs the linear ease set below in place of the default.
            var turn = (seed + t * seconds * vibrato) * 2.4f;
            node.Position = home + new Vector3(MathF.Sin(turn * 2.7f), MathF.Cos(turn * 3.9f), 0) * reach;
        }).Eased(Ease.Linear);
    }

    /// <summary>Bumps the scale and lets it swing back.</summary>
    public static Tween Punch(this Node node, float strength, float seconds)
    {
        var home = node.Scale;
        // With strength 0.2 the scale jumps to 1.2 times home at once, is 0.84 times home at t =
        // 0.2, and is exactly home at the end.
        return node.Animate(seconds, t => node.Scale = home * (1 + strength * (1 - t) * MathF.Cos(t * MathF.PI * 5) * (t < 1 ? 1 : 0))).Eased(Ease.Linear);
    }

    public static Tween Animate(this Node node, float seconds, Action<float> apply) =>
        (node.Stage ?? throw new InvalidOperationException($"{node.Path} is not on a stage")).Tweens.Start(node, seconds, apply);
}
