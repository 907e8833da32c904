namespace Tools.Sounds;

/// <summary>Brings all sounds of the game to levels that fit together.</summary>
static class Mastering
{
    /// <summary>Above this, peaks are rounded off.</summary>
    const double Knee = 0.7;

    const float Silence = 0.0006f;

    public static ReadOnlySpan<float> TrimSilence(float[] sound)
    {
        var loudest = sound.Max(Math.Abs);
        var end = Array.FindLastIndex(sound, value => Math.Abs(value) > loudest * Silence * 2);
        return sound.AsSpan(0, (end | 1) + 1);
    }

    public static short[] Finish(ReadOnlySpan<float> sound, int rate, double loudness)
    {
        var factor = Math.Pow(10, loudness / 20) / LoudestMoment(sound, rate);
        var result = new short[sound.Length];
        for (var i = 0; i < result.Length; i++)
            result[i] = (short)Math.Round(Limit(sound[i] * factor) * short.MaxValue);
        return result;
    }

    /// <summary>The ear judges by about a third of a second, and little by the bass.</summary>
    static double LoudestMoment(ReadOnlySpan<float> sound, int rate)
    {
        var window = (int)(0.3 * rate) * 2;
        var share = 1 - Math.Exp(-Math.Tau * 200 / rate);
        var heard = new double[window];
        Span<double> bass = stackalloc double[2];
        double sum = 0, most = 0;
        for (var i = 0; i < sound.Length; i++)
        {
            bass[i % 2] += (sound[i] - bass[i % 2]) * share;
            var power = Math.Pow(sound[i] - bass[i % 2], 2);
            sum += power - heard[i % window];
            heard[i % window] = power;
            most = Math.Max(most, sum);
        }

        return Math.Sqrt(most / window);
    }

    static double Limit(double value)
    {
        var size = Math.Abs(value);
        return size <= Knee ? value : Math.Sign(value) * (Knee + (1 - Knee) * Math.Tanh((size - Knee) / (1 - Knee)));
    }
}
