using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Guides;

/// <summary>Over the whole screen: lets touches through to what the guide points at, and stops all others.</summary>
public sealed class Guide : Graphic
{
    /// <summary>Without one, nothing can be touched.</summary>
    public Node? Target { get; set; }

    public override bool Contains(Vector2 point)
    {
        if (!Target.Exists())
            return true;
        var screen = Stage.Screen;
        var place = screen.CameraOf(Node).WorldToScreen(Vector3.Transform(new(point, 0), Node.World));
        return screen.CameraOf(Target).ScreenToNode(place, Target) is not { } inTarget || Target.Rect?.Holds(inTarget) != true;
    }

    protected override void Build(Mesh mesh) { }
}
