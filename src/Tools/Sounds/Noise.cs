namespace Tools.Sounds;

/// <summary>White noise through a band around the pitch. Numbers of its own, so that every build sounds the same.</summary>
sealed class Noise(int seed, double width)
{
    uint state = (uint)seed * 2654435761 + 12345;
    double low, band;

    public double Next(double frequency)
    {
        state = state * 1664525 + 1013904223;
        var white = state / (double)uint.MaxValue * 2 - 1;
        var step = 2 * Math.Sin(Math.PI * Math.Min(frequency, 0.16));
        low += step * band;
        band += step * (white - low - width * band);
        return band * Math.Sqrt(width) * 2;
    }
}
