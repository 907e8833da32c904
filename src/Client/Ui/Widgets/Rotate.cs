using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Widgets;

/// <summary>Turns its node about the upright axis, like a coin on its rim.</summary>
public sealed class Rotate : Behaviour
{
    const float DegreesPerSecond = 100;

    protected override void Update(Time time) => Node.Rotation += new Vector3(0, DegreesPerSecond * time.Delta, 0);
}
