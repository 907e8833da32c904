using Engine.Scene;

namespace Engine.Drawing;

/// <summary>Fades, greys or switches off hits for everything below.</summary>
public sealed class Group : Behaviour
{
    public float Alpha { get; set; } = 1;
    public Look Look { get; set; }
    public bool TakesHits { get; set; } = true;

    internal override void LiveChanged() => Node.Restructured();
}
