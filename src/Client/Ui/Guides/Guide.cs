using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Guides;

/// <summary>Over the whole screen: lets touches through to what the guide points at, and stops all others.</summary>
public sealed class Guide : Graphic
{
    /// <summary>Without one, nothing can be touched.</summary>
    public Node? Target { get; set; }

    /// <summary>What the target is called by; a touch there counts as well.</summary>
    public Node? Label { get; set; }

    public override bool Contains(Vector2 point)
    {
        var place = Stage.Screen.CameraOf(Node).WorldToScreen(Vector3.Transform(new(point, 0), Node.World));
        return !Holds(Target, place) && !Holds(Label, place);
    }

    bool Holds(Node? part, Vector2 place) =>
        part.Exists() && Stage.Screen.CameraOf(part).ScreenToNode(place, part) is { } inside && part.Rect?.Holds(inside) == true;

    protected override void Build(Mesh mesh) { }
}
