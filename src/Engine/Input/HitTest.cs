using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Input;

/// <summary>Finds what lies under a point of the screen, in the order opposite to drawing.</summary>
public sealed class HitTest(Screen screen)
{
    /// <summary>The topmost node there that takes hits. In the bars beside the canvas may lie what has slid out of sight.</summary>
    public Node? At(Vector2 point)
    {
        if (point is not { X: >= 0 and <= Screen.Width, Y: >= 0 and <= Screen.Height })
            return null;
        Camera? camera = null;
        var ray = default(Ray);
        for (var c = screen.Shown.Count - 1; c >= 0; c--)
        {
            var shown = screen.Shown[c];
            if (shown.Camera != camera)
            {
                camera = shown.Camera;
                ray = camera.ScreenRay(point);
            }

            var graphics = shown.Canvas.Graphics;
            for (var g = graphics.Count - 1; g >= 0; g--)
            {
                var graphic = graphics[g];
                if (graphic.TakesHits && camera.RayToNode(ray, graphic.Node) is { } place && graphic.Contains(place) && !IsCutOff(graphic.Node, camera, ray))
                    return graphic.Node;
            }
        }

        return null;
    }

    /// <summary>A mask above hides the point, or a group above takes no hits.</summary>
    static bool IsCutOff(Node? node, Camera camera, in Ray ray)
    {
        for (; node is not null; node = node.Parent)
            for (var i = 0; i < node.Components.Count; i++)
                switch (node.Components[i])
                {
                    case Group { Live: true, TakesHits: false }:
                    case Mask { Live: true } when node.Rect is { } rect && !(camera.RayToNode(ray, node) is { } place && rect.Holds(place)):
                        return true;
                }

        return false;
    }
}
