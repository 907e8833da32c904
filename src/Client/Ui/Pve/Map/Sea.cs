using Engine.Scene;

namespace Client.Ui.Pve.Map;

/// <summary>A part of the map with the stages below it. One sea is shown at a time, so that only its pictures are in memory.</summary>
public sealed class Sea : Component
{
    public SceneryData Picture { get; set; } = null!;

    /// <summary>A text key.</summary>
    public string Title { get; set; } = "";
}
