/*
 * Adds DegreesPerSecond times the update's delta to the node's Z rotation, so frame rate does not
 * matter.
 */
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Turns its node evenly.</summary>
public sealed class Spin : Behaviour
{
    public float DegreesPerSecond { get; set; } = 90;

    protected override void Update(Time time) => Node.Rotation += new Microsoft.Xna.Framework.Vector3(0, 0, DegreesPerSecond * time.Delta);
}
