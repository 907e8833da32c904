namespace Tools.Sounds;

/// <summary>Brings all sounds of the game to levels that fit together.</summary>
static class Mastering
{
    /// <summary>Above the first, peaks are rounded off, and none gets over the second: what lies between two samples may still be higher.</summary>
    const double Knee = 0.7, Highest = 0.86;

    /// <summary>Share of the loudest peak that nobody hears under music, and the seconds in which what is left fades.</summary>
    const float Silence = 0.004f, Fade = 0.1f;

    public static ReadOnlySpan<float> TrimSilence(float[] sound, int rate)
    {
        var least = sound.Max(Math.Abs) * Silence;
        var end = (Array.FindLastIndex(sound, value => Math.Abs(value) > least) | 1) + 1;
        var fade = Math.Min((int)(Fade * rate) * 2, end);
        for (var i = 1; i <= fade; i++)
            sound[end - i] *= (float)i / fade;
        return sound.AsSpan(0, end);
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
        return size <= Knee ? value : Math.Sign(value) * (Knee + (Highest - Knee) * Math.Tanh((size - Knee) / (Highest - Knee)));
    }
}
