using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing;

/// <summary>
/// Shows the canvases on its layers, looking along its node's negative z axis.
/// Screen points are canvas units from the lower left corner, viewport points shares from 0 to 1.
/// </summary>
public sealed class Camera : Component
{
    /// <summary>Bit mask of node layers; what no camera shows appears on the fixed view of the user interface.</summary>
    public uint Layers
    {
        get;
        set
        {
            field = value;
            Node?.Stage?.Screen.Reorder();
        }
    }

    /// <summary>Cameras with a higher order draw later.</summary>
    public int Order
    {
        get;
        set
        {
            field = value;
            Node?.Stage?.Screen.Reorder();
        }
    }

    /// <summary>Half of the visible height in the units of the nodes, for parallel projection.</summary>
    public float HalfHeight { get; set; } = Screen.Height / 2;

    /// <summary>Opening angle from top to bottom in degrees; 0 for parallel projection.</summary>
    public float FieldOfView { get; set; }

    public float Near { get; set; } = 0.3f;
    public float Far { get; set; } = 10000;

    public float Aspect => Screen.Width / Screen.Height;

    public bool Shows(Canvas canvas) => (Layers >> canvas.Node.Layer & 1) != 0;

    /// <summary>From world to clip coordinates.</summary>
    public Matrix ViewProjection
    {
        get
        {
            var world = Node.World;
            world.Decompose(out _, out var turn, out var place);
            var view = Matrix.Invert(Matrix.CreateFromQuaternion(turn) * Matrix.CreateTranslation(place));
            return view * (FieldOfView > 0
                ? Matrix.CreatePerspectiveFieldOfView(MathHelper.ToRadians(FieldOfView), Aspect, Near, Far)
                : Matrix.CreateOrthographic(HalfHeight * 2 * Aspect, HalfHeight * 2, -Far, Far));
        }
    }

    /// <summary>Size on a screen of this height of a length of 1 at that place.</summary>
    internal float PixelsPerUnit(Vector3 place, float height)
    {
        if (FieldOfView <= 0)
            return height / (HalfHeight * 2);
        var distance = Vector3.Dot(place - Node.WorldPosition, Vector3.Normalize(Node.World.Forward));
        return height / (2 * Math.Max(distance, Near) * MathF.Tan(MathHelper.ToRadians(FieldOfView / 2)));
    }

    /// <summary>Z is the distance along the view, in clip coordinates.</summary>
    public Vector3 WorldToViewport(Vector3 world)
    {
        var clip = Vector4.Transform(new Vector4(world, 1), ViewProjection);
        return new((clip.X / clip.W + 1) / 2, (clip.Y / clip.W + 1) / 2, clip.Z / clip.W);
    }

    public Vector2 WorldToScreen(Vector3 world)
    {
        var point = WorldToViewport(world);
        return new(point.X * Screen.Width, point.Y * Screen.Height);
    }

    public Ray ScreenRay(Vector2 screen)
    {
        var inverse = Matrix.Invert(ViewProjection);
        Vector2 point = new(screen.X / Screen.Width * 2 - 1, screen.Y / Screen.Height * 2 - 1);
        Vector3 near = Unproject(0), far = Unproject(1);
        return new(near, Vector3.Normalize(far - near));

        Vector3 Unproject(float depth)
        {
            var world = Vector4.Transform(new Vector4(point, depth, 1), inverse);
            return new Vector3(world.X, world.Y, world.Z) / world.W;
        }
    }

    /// <summary>Where a screen point meets the plane in which a node lies, in that node's own coordinates.</summary>
    public Vector2? ScreenToNode(Vector2 screen, Node node) => RayToNode(ScreenRay(screen), node);

    /// <summary>The same for many nodes under one point.</summary>
    internal Vector2? RayToNode(in Ray ray, Node node)
    {
        ref readonly var world = ref node.World;
        if (world is { M13: 0, M23: 0, M31: 0, M32: 0 })
        {
            // Upright, as nearly everything is: hit tests ask this of each graphic in each frame.
            var way = (world.M43 - ray.Position.Z) / ray.Direction.Z;
            float x = ray.Position.X + ray.Direction.X * way - world.M41, y = ray.Position.Y + ray.Direction.Y * way - world.M42;
            var area = world.M11 * world.M22 - world.M12 * world.M21;
            return area == 0 || way < 0 && FieldOfView > 0 ? null : new((x * world.M22 - y * world.M21) / area, (y * world.M11 - x * world.M12) / area);
        }

        var inverse = Matrix.Invert(world);
        var from = Vector3.Transform(ray.Position, inverse);
        var direction = Vector3.TransformNormal(ray.Direction, inverse);
        if (Math.Abs(direction.Z) < 1e-9f || float.IsNaN(direction.Z))
            return null;
        var steps = -from.Z / direction.Z;
        return steps < 0 && FieldOfView > 0 ? null : new(from.X + direction.X * steps, from.Y + direction.Y * steps);
    }

    internal override void LiveChanged()
    {
        if (Live)
            Stage.Screen.Add(this);
        else
            Stage.Screen.Remove(this);
    }
}
