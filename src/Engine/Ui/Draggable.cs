using Engine.Input;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Ui;

/// <summary>
/// Lets a picture be dragged out of its place, above everything and past masks. Let go, it returns there;
/// whatever takes it listens for the drop and looks at <see cref="Pointer.Dragged"/>.
/// </summary>
public sealed class Draggable : Behaviour, IPointerHandler
{
    const int AboveAll = 10000;

    Node? ghost;
    Node? moving;
    Node? home;
    int place;
    Vector3 homePosition;
    Vector3 grip;

    /// <summary>What moves; the node itself by default, which then leaves its layout for the time.</summary>
    public Node? Picture { get; set; }

    /// <summary>Drags along this axis are left to the list around it.</summary>
    public Axis? LeavesToList { get; set; }

    public Action? Begun { get; set; }
    public Action? Ended { get; set; }

    public PointerEvents Handles => PointerEvents.AnyDrag | PointerEvents.Held;

    public void Handle(PointerEvents what, Pointer pointer)
    {
        switch (what)
        {
            case PointerEvents.BeginDrag:
                var way = pointer.Position - pointer.PressPosition;
                if (LeavesToList is { } axis && MathF.Abs(way.Along(axis)) > MathF.Abs(way.Along(axis.Other)) && pointer.PassOn())
                    return;
                Begin(Picture ?? Node, pointer);
                break;
            case PointerEvents.Drag when ghost is not null:
                ghost.WorldPosition = PointOf(pointer) + grip;
                break;
            case PointerEvents.Held when ghost is not null && !home!.ActiveInTree:
            case PointerEvents.EndDrag when ghost is not null:
                End();
                break;
        }
    }

    protected override void Deactivated()
    {
        if (ghost is not null)
            End();
    }

    void Begin(Node picture, Pointer pointer)
    {
        (moving, home, place, homePosition) = (picture, picture.Parent, picture.SiblingIndex, picture.Position);
        var world = picture.WorldPosition;
        ghost = new Node("Dragged", Stage.Root) { Layer = picture.Layer };
        ghost.AddRect();
        ghost.Add(new Canvas { Order = AboveAll });
        ghost.Add(new Group { TakesHits = false });
        ghost.WorldPosition = world;
        picture.Parent = ghost;
        picture.Position = Vector3.Zero;
        grip = world - PointOf(pointer);
        Begun?.Invoke();
    }

    void End()
    {
        var (layer, picture) = (ghost!, moving!);
        ghost = moving = null;
        if (home.Exists() && picture.Exists())
        {
            picture.Parent = home;
            picture.SiblingIndex = place;
            picture.Position = homePosition;
        }

        // Takes the picture along when its panel was closed meanwhile.
        layer.Destroy();
        Ended?.Invoke();
    }

    Vector3 PointOf(Pointer pointer) => new(pointer.In(Stage.Root), 0);
}
