using Engine.Scene;

namespace Engine.Drawing;

/// <summary>Cuts everything below off at this node's rectangle.</summary>
public sealed class Mask : Behaviour
{
    internal override void LiveChanged() => Node.Restructured();
}
