namespace Engine.Assets;

/// <summary>Scenery in depth. Sprites stand by their own origin; places count from the upper left corner of the canvas, y down.</summary>
public sealed record SceneFile
{
    /// <summary>From back to front.</summary>
    public required SceneLayer[] Layers { get; init; }

    /// <summary>Things that can be tapped, each in front of its layer.</summary>
    public ScenePlace[] Places { get; init; } = [];
}

/// <summary>
/// Pan: the share of the camera's movement that the layer follows, 0 for the far sky. Tint: "#rrggbb" that colours the
/// sprite, so that one drawing serves for morning and night.
/// </summary>
public sealed record SceneLayer(string Sprite, float Pan, string? Tint = null);

public sealed record ScenePlace(string Name, string Sprite, int Layer, float X, float Y, float Scale = 1);
