using Engine.Sound;

namespace Tools.Sounds;

/// <summary>Plays scores into samples, left and right in turn.</summary>
public sealed class Synthesizer(SoundBank bank, int rate)
{
    readonly Sampler sampler = new(bank, rate);

    const int TableSize = 2048;
    const double VibratoRate = 5.5, VibratoStart = 0.25;

    /// <summary>How long things ring on after the last note.</summary>
    const double Tail = 3;

    public short[] Play(Score score)
    {
        // Whole frames, as packed music has them.
        var length = (int)Math.Round(score.Length * rate / MusicFile.Frame) * MusicFile.Frame;
        var sound = new float[(length + (int)(Tail * rate)) * 2];
        var number = score.Take * score.Notes.Count;
        foreach (var note in score.Notes)
        {
            if (note.Syllable is not null)
                Speech.Add(sound, note, rate, new Noise(number, note.Instrument.Width));
            else if (note.Instrument.Preset is null)
                Add(sound, note, number);
            else
                sampler.Add(sound, note, number);
            number++;
        }

        Effects.AddEcho(sound, rate, score.Echo);
        Effects.AddRoom(sound, rate, score.Room.Share, score.Room.Time);
        return Mastering.Finish(score.Loop ? Fold(sound, length * 2) : Mastering.TrimSilence(sound, rate), rate, score.Loudness);
    }

    static ReadOnlySpan<float> Fold(float[] sound, int length)
    {
        for (var i = length; i < sound.Length; i++)
            sound[i % length] += sound[i];
        return sound.AsSpan(0, length);
    }

    void Add(float[] sound, Note note, int number)
    {
        var instrument = note.Instrument;
        var highest = Frequency(Math.Max(note.Pitch, note.EndPitch) + Math.Max(0, instrument.Drop));
        var (soft, bright) = (Wave([1]), Wave([.. instrument.Tones.TakeWhile((_, i) => (i + 1) * highest < rate * 0.45)]));
        var noise = new Noise(number, instrument.Width);
        var start = (int)(note.Start * rate);
        var count = Math.Min((int)((note.Length + instrument.Release) * rate), sound.Length / 2 - start);
        var (left, right) = (Math.Cos((note.Pan + 1) * Math.PI / 4), Math.Sin((note.Pan + 1) * Math.PI / 4));
        double phase = 0, second = 0.37, bell = 0;
        for (var i = 0; i < count; i++)
        {
            var time = (double)i / rate;
            var pitch = double.Lerp(note.Pitch, note.EndPitch, Math.Min(1, time / note.Length))
                + instrument.Drop * Math.Exp(-instrument.DropRate * time)
                + (time > VibratoStart ? instrument.Vibrato * Math.Sin(Math.Tau * VibratoRate * (time - VibratoStart)) : 0);
            var frequency = Frequency(pitch);
            phase += frequency / rate;
            second += frequency * Math.Pow(2, instrument.Chorus / 1200) / rate;
            bell += frequency * instrument.BellRatio / rate;

            var bend = instrument.BellDepth * Math.Exp(-instrument.BellFade * time) * Math.Sin(Math.Tau * bell);
            var tone = Tone(phase + bend);
            if (instrument.Chorus != 0)
                tone = (tone + Tone(second)) * 0.6;
            var value = tone * (1 - instrument.Noise) + (instrument.Noise > 0 ? noise.Next(frequency / rate) * instrument.Noise : 0);
            value *= note.Volume * note.Force / 0.7 * Envelope(instrument, time, note.Length);
            sound[(start + i) * 2] += (float)(value * left);
            sound[(start + i) * 2 + 1] += (float)(value * right);

            double Tone(double at)
            {
                var full = Read(bright, at);
                return instrument.Dull > 0 ? double.Lerp(Read(soft, at) * instrument.Tones[0], full, Math.Exp(-instrument.Dull * time)) : full;
            }
        }
    }

    static double Envelope(Instrument instrument, double time, double length)
    {
        var level = Math.Min(1, time / instrument.Attack) * Math.Exp(-instrument.Fade * time);
        return time <= length ? level : level * Math.Pow(1 - Math.Min(1, (time - length) / instrument.Release), 2);
    }

    static double Frequency(double pitch) => 440 * Math.Pow(2, (pitch - 69) / 12);

    static float[] Wave(double[] tones)
    {
        var table = new float[TableSize + 1];
        for (var i = 0; i <= TableSize; i++)
            for (var k = 0; k < tones.Length; k++)
                table[i] += (float)(tones[k] * Math.Sin(Math.Tau * (k + 1) * i / TableSize));
        return table;
    }

    static double Read(float[] table, double phase)
    {
        var place = (phase - Math.Floor(phase)) * TableSize;
        var i = (int)place;
        return table[i] + (table[i + 1] - table[i]) * (place - i);
    }
}
