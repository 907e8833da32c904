using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Game.Tests;

/// <summary>Finds things on a screen as somebody who looks at it.</summary>
static class NodeSearch
{
    /// <summary>The first node of that name, itself or anywhere below.</summary>
    public static Node? Search(this Node node, string name, bool isVisible = false)
    {
        if (isVisible && !node.Active)
            return null;
        if (node.Name == name)
            return node;
        foreach (var child in node.Children)
            if (child.Search(name, isVisible) is { } found)
                return found;
        return null;
    }

    /// <summary>Where its middle is seen, in canvas units.</summary>
    public static Vector2 Middle(this Node node, Screen screen)
    {
        var rect = node.Rect!;
        return screen.CameraOf(node).WorldToScreen(Vector3.Transform(new((rect.Min + rect.Max) / 2, 0), node.World));
    }
}
