namespace Tools.Sounds;

/// <summary>
/// Talks in syllables such as "ha" or "no": a vowel is what the throat leaves of a buzz, a consonant how it begins. It is no
/// language, so everybody understands it equally well.
/// </summary>
static class Speech
{
    const int Block = 48;
    const double Highest = 6000, Glide = 0.05, Attack = 0.012, Release = 0.045;

    /// <summary>Where a grown man's throat resounds, in hertz.</summary>
    static readonly Dictionary<char, double[]> Vowels = new()
    {
        ['a'] = [730, 1090, 2440], ['e'] = [530, 1840, 2480], ['i'] = [290, 2250, 3000], ['o'] = [570, 840, 2410], ['u'] = [320, 870, 2240],
    };

    /// <summary>Hiss at the start (pitch, seconds, level), and from where the throat glides into the vowel.</summary>
    static readonly Dictionary<char, (double Hiss, double For, double Level, double[]? From)> Consonants = new()
    {
        ['p'] = (900, 0.015, 0.6, null), ['t'] = (4200, 0.018, 0.3, null), ['k'] = (2000, 0.022, 0.45, null),
        ['b'] = (600, 0.008, 0.5, [200, 800, 2200]), ['d'] = (3000, 0.008, 0.4, [200, 1700, 2600]), ['g'] = (1800, 0.01, 0.4, [200, 2000, 2300]),
        ['s'] = (6500, 0.07, 0.35, null), ['f'] = (5000, 0.055, 0.2, null), ['h'] = (1500, 0.045, 0.25, null), ['c'] = (3000, 0.06, 0.45, null),
        ['m'] = (0, 0, 0, [250, 1100, 2200]), ['n'] = (0, 0, 0, [250, 1600, 2500]), ['l'] = (0, 0, 0, [360, 1100, 2600]),
        ['r'] = (0, 0, 0, [400, 1100, 1600]), ['v'] = (4000, 0.03, 0.12, [220, 1000, 2200]), ['w'] = (0, 0, 0, [300, 650, 2200]), ['y'] = (0, 0, 0, [280, 2300, 3000]),
    };

    public static bool IsSyllable(string text) => text is [.., var vowel] && Vowels.ContainsKey(vowel) && text[..^1].All(Consonants.ContainsKey) && text.Length <= 2;

    public static void Add(float[] sound, Note note, int rate, Noise noise)
    {
        var throat = note.Instrument.Throat;
        var vowel = Vowels[note.Syllable![^1]];
        var onset = note.Syllable.Length > 1 ? Consonants[note.Syllable[0]] : default;
        var start = (int)(note.Start * rate);
        var count = Math.Min((int)((note.Length + Release) * rate), sound.Length / 2 - start);
        var voices = (int)(Highest / Frequency(Math.Min(note.Pitch, note.EndPitch)));
        var (levels, steps) = (new double[voices], new double[voices]);
        var (left, right) = (Math.Cos((note.Pan + 1) * Math.PI / 4), Math.Sin((note.Pan + 1) * Math.PI / 4));
        var phase = 0d;
        for (var i = 0; i < count; i++)
        {
            var time = (double)i / rate;
            var voiced = time - onset.For;
            var frequency = Frequency(double.Lerp(note.Pitch, note.EndPitch, Math.Min(1, time / note.Length))
                + note.Instrument.Vibrato * Math.Sin(Math.Tau * 5.5 * time));
            phase += frequency / rate;
            if (i % Block == 0)
                for (var k = 0; k < voices; k++)
                {
                    // The higher parts of a buzz are weaker.
                    var at = (k + 1) * frequency;
                    steps[k] = ((at < Highest ? Resound(at, Math.Clamp(voiced / Glide, 0, 1)) / Math.Sqrt(k + 1) : 0) - levels[k]) / Block;
                }

            var value = 0d;
            for (var k = 0; k < voices; k++)
            {
                levels[k] += steps[k];
                value += levels[k] * Math.Sin(Math.Tau * (k + 1) * phase);
            }

            value *= voiced <= 0 ? 0 : Math.Min(1, voiced / Attack) * (onset.From is null ? 1 : 0.4 + 0.6 * Math.Min(1, voiced / Glide));
            value += noise.Next(vowel[1] * throat / rate) * note.Instrument.Noise * Math.Min(1, time / Attack);
            if (time < onset.For)
                value += noise.Next(onset.Hiss * throat / rate) * onset.Level * Math.Sin(Math.PI * time / onset.For);
            value *= note.Volume * note.Force * (time <= note.Length ? 1 : Math.Pow(Math.Max(0, 1 - (time - note.Length) / Release), 2));
            sound[(start + i) * 2] += (float)(value * left);
            sound[(start + i) * 2 + 1] += (float)(value * right);
        }

        double Resound(double frequency, double way)
        {
            var sum = 0.01;
            for (var f = 0; f < 3; f++)
            {
                var middle = (onset.From is { } from ? double.Lerp(from[f], vowel[f], way) : vowel[f]) * throat;
                sum += (1 - 0.4 * f) / (1 + Math.Pow((frequency - middle) / (90 + 40 * f), 2));
            }

            return sum;
        }
    }

    static double Frequency(double pitch) => 440 * Math.Pow(2, (pitch - 69) / 12);
}
