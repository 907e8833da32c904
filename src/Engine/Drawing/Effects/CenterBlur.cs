using Engine.Scene;

namespace Engine.Drawing.Effects;

/// <summary>
/// On a camera: softens its finished picture except around the middle, to draw the eye there.
/// All lengths are shares of the picture's height.
/// </summary>
public sealed class CenterBlur : Component
{
    /// <summary>For whoever tunes it: paints white what is softened.</summary>
    public bool ShowFactor { get; set; }

    /// <summary>How far colours run, a tenth of it in each pass.</summary>
    public float BlurRadius { get; set; } = 0.1f;

    /// <summary>What stays sharp around the middle.</summary>
    public float CenterRadius { get; set; } = 0.1f;

    /// <summary>How many times the softened picture is halved; small ones are soft and cheap.</summary>
    public int downSample { get; set; } = 1;

    /// <summary>Pairs of further passes.</summary>
    public int iteration { get; set; } = 1;
}
