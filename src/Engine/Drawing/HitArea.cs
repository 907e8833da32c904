namespace Engine.Drawing;

/// <summary>Stops the pointer without being seen.</summary>
public sealed class HitArea : Graphic
{
    protected override void Build(Mesh mesh) { }
}
