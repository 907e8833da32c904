namespace Engine.Assets;

/// <summary>Scenery in depth. Sprites stand by their own origin; places count from the upper left corner of the canvas, y down.</summary>
public sealed record SceneFile
{
    /// <summary>Another scene that this one shows again, at another hour or in other weather.</summary>
    public string? Of { get; init; }

    /// <summary>Sprites and effects of that scene that are missing here.</summary>
    public string[] Without { get; init; } = [];

    /// <summary>Its hour or weather. Without it the scene stands in full light, or in that of the game's clock.</summary>
    public SceneLight? Light { get; init; }

    /// <summary>From back to front. Those of the other scene, where it names none.</summary>
    public SceneLayer[] Layers { get; init; } = [];

    /// <summary>Things that can be tapped, each in front of its layer.</summary>
    public ScenePlace[] Places { get; init; } = [];

    /// <summary>What lives between the places.</summary>
    public SceneProp[] Props { get; init; } = [];

    /// <summary>With everything that it takes from the scene that it shows again.</summary>
    public SceneFile On(SceneFile other) => this with
    {
        Layers = Layers is [] ? other.Layers : Layers,
        Props = [.. other.Props.Where(prop => !Without.Contains(prop.Sprite ?? prop.Effect)), .. Props],
    };
}

/// <summary>What colours the farthest layer and all others, as "#rrggbb", and how brightly lamps burn, from 0 by day to 1 at night.</summary>
public sealed record SceneLight(string Sky, string Land, float Lamps = 0);

/// <summary>
/// Pan: the share of the camera's movement that the layer follows, 0 for the far sky. Tint: "#rrggbb" that colours the
/// sprite, so that one drawing serves for morning and night.
/// </summary>
public sealed record SceneLayer(string Sprite, float Pan, string? Tint = null);

/// <param name="Id">What the game knows the place by.</param>
/// <param name="Touch">Width and height of what answers to a touch, above the place's origin.</param>
/// <param name="Label">How far below its origin the place's name stands.</param>
public sealed record ScenePlace(
    string Name, string Sprite, int Layer, float X, float Y, float Scale = 1, int Id = 0, float[]? Touch = null, float Label = 0, SceneMotion? Motion = null);

/// <summary>A sprite, a figure or an effect; exactly one of them is given.</summary>
public sealed record SceneProp
{
    public string? Sprite { get; init; }
    public string? Figure { get; init; }
    public string? Effect { get; init; }

    /// <summary>Stands on this place and moves along with it; X and Y then count from the place's origin.</summary>
    public string? On { get; init; }
    public int Layer { get; init; }
    public float X { get; init; }
    public float Y { get; init; }
    public float Scale { get; init; } = 1;
    public float Turn { get; init; }
    public bool Mirrored { get; init; }

    /// <summary>Behind the places of its layer instead of in front of them.</summary>
    public bool Behind { get; init; }

    /// <summary>Shines in this colour, faintly by day and brightly in the evening.</summary>
    public string? Light { get; init; }

    /// <summary>Comes out with the dark, as stars do.</summary>
    public bool Nightly { get; init; }

    /// <summary>Keeps its colours at night, as fire does.</summary>
    public bool Glows { get; init; }

    /// <summary>Water that falls this deep; its sprite repeats and runs downward.</summary>
    public float Fall { get; init; }

    /// <summary>How far a figure walks to its right and back.</summary>
    public float Walk { get; init; }
    public SceneMotion? Motion { get; init; }
}

/// <summary>How something moves for ever. Swings go to both sides of where it stands.</summary>
public sealed record SceneMotion
{
    /// <summary>Seconds for a swing there and back.</summary>
    public float Period { get; init; } = 3;

    /// <summary>Degrees a second.</summary>
    public float Spin { get; init; }

    /// <summary>Degrees.</summary>
    public float Swing { get; init; }

    /// <summary>Units to the right and up.</summary>
    public float[] Float { get; init; } = [0, 0];

    /// <summary>Shares of width and height.</summary>
    public float[] Stretch { get; init; } = [0, 0];

    /// <summary>Units a second to the right. What leaves the scene at one side comes back at the other.</summary>
    public float Drift { get; init; }

    /// <summary>Share of its light that comes and goes.</summary>
    public float Flicker { get; init; }
}
