namespace Engine.Ui;

/// <summary>
/// Something with a size of its own, such as a text. Whoever implements it calls
/// <see cref="Rect.ContentChanged"/> when that size changes.
/// </summary>
public interface IMeasured
{
    float NaturalWidth { get; }

    /// <summary>At the width that the rectangle has now.</summary>
    float NaturalHeight { get; }
}
