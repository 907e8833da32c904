using Engine.Scene;

namespace Engine.Drawing;

/// <summary>Fades, greys or switches off hits for everything below.</summary>
public sealed class Group : Behaviour
{
    public float Alpha { get; set; } = 1;
    public Look Look { get; set; }

    /// <summary>Fades what is below like a single picture, so that nothing shines through from behind what lies on it.</summary>
    public bool AsOne { get; set; }

    public bool TakesHits { get; set; } = true;

    internal override void LiveChanged() => Node.Restructured();
}
