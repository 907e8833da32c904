namespace Tools.Sounds;

/// <summary>Plays recorded instruments. What changes slowly is worked out once for each block.</summary>
sealed class Sampler(SoundBank bank, int rate)
{
    const int Block = 128;

    /// <summary>Decibels by which envelopes fall in the time that they name, and the level at which nobody hears them any more.</summary>
    const double Silence = 96, Inaudible = 0.001;

    public void Add(float[] sound, Note note, int number)
    {
        // Nobody plays like a clock.
        var chance = new Random(number);
        var start = Math.Max(0, note.Start + (chance.NextDouble() - 0.5) * 0.012);
        var force = Math.Clamp((int)(note.Force * 127 + (chance.NextDouble() - 0.5) * 9), 1, 127);
        var pitch = note.Instrument.Key > 0 ? note.Instrument.Key : note.Pitch;
        foreach (var region in bank.Press(note.Instrument.Preset!, (int)Math.Round(pitch), force))
            Add(sound, note, region, start, pitch);
    }

    void Add(float[] sound, Note note, Region region, double start, double pitch)
    {
        var sample = region.Sample;
        var tuning = (pitch - (region[58] >= 0 ? region[58] : sample.Key)) * region[56] / 100 + region[51] + (region[52] + sample.Cents) / 100;
        var pan = Math.Clamp(region[17] / 500 + note.Pan, -1, 1);
        var level = note.Volume * Math.Pow(10, -region[48] / 200);
        var (left, right) = ((float)(Math.Cos((pan + 1) * Math.PI / 4) * level), (float)(Math.Sin((pan + 1) * Math.PI / 4) * level));
        var loops = (int)region[54] is 1 or 3 && sample.LoopEnd > sample.LoopStart + 8;
        var filter = new Filter(region[9] / 10);
        var (data, place, volume) = (sample.Data, Math.Max(0, region[0] + region[4] * 32768), 0d);

        for (int at = (int)(start * rate), done = 0; at + Block < sound.Length / 2; at += Block, done += Block)
        {
            var time = (double)(done + Block) / rate;
            var gain = Level(region, 33, time, note.Length);
            if (gain < Inaudible && gain < volume)
                break;

            var vibrato = Swing(region, 23, time);
            var swell = Swing(region, 21, time);
            var bend = Level(region, 25, time, note.Length);
            var step = Math.Pow(2, (tuning + (note.EndPitch - note.Pitch) * Math.Min(1, time / note.Length)
                + (vibrato * region[6] + swell * region[5] + bend * region[7]) / 100) / 12) * sample.Rate / rate;
            gain *= Math.Pow(10, swell * region[13] / -200);
            filter.Tune(region[8] + bend * region[11] + swell * region[10], rate);

            var change = (gain - volume) / Block;
            for (var i = 0; i < Block; i++, place += step)
            {
                if (loops && place >= sample.LoopEnd)
                    place -= sample.LoopEnd - sample.LoopStart;
                var k = (int)place;
                if (k + 3 >= data.Length)
                    return;
                volume += change;
                var value = (float)volume * filter.Next(Between(data[Math.Max(k - 1, 0)], data[k], data[k + 1], data[k + 2], (float)(place - k)));
                sound[(at + i) * 2] += value * left;
                sound[(at + i) * 2 + 1] += value * right;
            }
        }
    }

    /// <summary>An envelope of delay, attack, hold, decay, rest and release, whose settings begin at a number.</summary>
    static double Level(Region region, int first, double time, double length)
    {
        if (time > length)
        {
            var fall = (time - length) / region[first + 5];
            return first == 33 ? Heard(Level(region, first, length, length), fall * Silence) : Math.Max(0, Level(region, first, length, length) - fall);
        }

        time -= region[first];
        var attack = region[first + 1];
        if (time < attack)
            return Math.Max(0, time / attack);
        var decayed = Math.Max(0, time - attack - region[first + 2]) / region[first + 3];
        return first == 33
            ? Heard(1, Math.Min(decayed * Silence, region[first + 4] / 10))
            : Math.Max(1 - decayed, 1 - region[first + 4] / 1000);
    }

    static double Heard(double level, double decibels) => decibels >= Silence ? 0 : level * Math.Pow(10, -decibels / 20);

    /// <summary>A slow wave with its delay and the rate behind it.</summary>
    static double Swing(Region region, int delay, double time) =>
        time < region[delay] ? 0 : Math.Sin(Math.Tau * 8.176 * Math.Pow(2, region[delay + 1] / 1200) * (time - region[delay]));

    static float Between(float a, float b, float c, float d, float part) =>
        b + 0.5f * part * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));

    /// <summary>Takes away what lies above a pitch.</summary>
    struct Filter(double resonance)
    {
        readonly float damping = (float)(Math.Pow(10, -resonance / 20) * Math.Sqrt(2));
        float low, band, tune, share;

        public void Tune(double cents, int rate)
        {
            tune = cents >= 13500 ? 0 : (float)Math.Tan(Math.PI * Math.Min(0.45, 8.176 * Math.Pow(2, cents / 1200) / rate));
            share = 1 / (1 + tune * (damping + tune));
        }

        public float Next(float value)
        {
            if (tune == 0)
                return value;
            var high = (value - (damping + tune) * band - low) * share;
            var middle = tune * high + band;
            band = tune * high + middle;
            var bottom = tune * middle + low;
            low = tune * middle + bottom;
            return bottom;
        }
    }
}
